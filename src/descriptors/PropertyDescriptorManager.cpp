#include "descriptors/PropertyDescriptorManager.h"

#include "events/Msg.h"
#include "events/UserMessageStringifier.h"
#include "foundation/Lasting.h"
#include "model/DevicePropertyNames.h"

const PresentationFlagSet& PresentationFlagSet::DEFAULT = *lasting(PresentationFlagSet());

PresentationFlagSet operator|(const PresentationFlagSet& left, const PresentationFlagSet& right) {
    PresentationFlagSet both = left;
    both.flags.insert(right.flags.begin(), right.flags.end());
    return both;
}

PresentationFlagSet operator|(const PresentationFlag& left, const PresentationFlag& right) {
    return PresentationFlagSet(left) | PresentationFlagSet(right);
}

PropertyDescriptorManagerImpl::PropertyDescriptorManagerImpl(const UserMessageStringifier& stringifier)
    : stringifier(stringifier) {
    const PresentationFlagSet& PLAIN = PresentationFlagSet::DEFAULT;
    const PresentationFlagSet TECHNICAL_DETAIL(TECHNICAL);
    const PresentationFlagSet HEX_DUMP = TECHNICAL | HEX_DATA;
#define CAPTION(property, message, flags)                                   \
    descriptors.emplace(DevicePropertyNames::property.getUnformattedName(), \
                        PropertyDescriptor(Msg::message, flags));
#include "descriptors/PropertyCaptions.def"
#undef CAPTION
}

const PropertyDescriptor* PropertyDescriptorManagerImpl::find(const PropertyName& name) const {
    const auto entry = descriptors.find(name.getUnformattedName());
    return entry == descriptors.end() ? nullptr : &entry->second;
}

std::string PropertyDescriptorManagerImpl::getFriendlyName(const PropertyName& name) const {
    const Optional<unsigned int> index = name.getIndexNumber();
    const bool indexed = index.valid();
    const PropertyDescriptor* descriptor = find(name);
    if (!descriptor) return indexed ? name.getFormattedName() : name.getUnformattedName();
    const UserMessage caption = descriptor->getFriendlyName();
    return stringifier.getString(indexed ? caption % index.get() : caption);
}

std::string PropertyDescriptorManagerImpl::getDescription(const PropertyName& name) const {
    const PropertyDescriptor* descriptor = find(name);
    const boost::shared_ptr<UserMessage> description =
        descriptor ? descriptor->getDescription() : boost::shared_ptr<UserMessage>();
    return description ? stringifier.getString(*description) : "";
}

bool PropertyDescriptorManagerImpl::hasFlag(const PropertyName& name, PresentationFlag flag) const {
    const PropertyDescriptor* descriptor = find(name);
    return descriptor && descriptor->getPresentationFlagSet().hasFlag(flag);
}
