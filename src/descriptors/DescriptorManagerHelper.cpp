#include "descriptors/DescriptorManagerHelper.h"

#include "events/UserMessageStringifier.h"

std::string DescriptorManagerHelper::getFriendlyName(const std::string& name) const {
    return render(friendlyNames, name, name);
}

std::string DescriptorManagerHelper::getDescription(const std::string& name) const {
    return render(descriptions, name, "");
}

std::string DescriptorManagerHelper::render(const Messages& messages, const std::string& name,
                                            const std::string& fallback) const {
    const auto entry = messages.find(name);
    return entry == messages.end() ? fallback : stringifier.getString(entry->second);
}

void DescriptorManagerHelper::insert(const std::string& name, const UserMessage& friendlyName) {
    friendlyNames.emplace(name, friendlyName);
}

void DescriptorManagerHelper::insert(const std::string& name, const UserMessage& friendlyName,
                                     const UserMessage& description) {
    insert(name, friendlyName);
    descriptions.emplace(name, description);
}
