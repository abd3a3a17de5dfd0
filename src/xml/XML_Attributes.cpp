#include "xml/XML_Attributes.h"

#include <algorithm>

#include "xml/XML_TextNormalizer.h"

namespace {

/// In an element with few attributes an index costs more than it saves.
constexpr std::size_t MANY = 32;

}  // namespace

std::ostream& operator<<(std::ostream& out, const XML_Attribute& attribute) {
    return out << attribute.getName() << "=\""
               << XML_TextNormalizer::normalizeOutputText(attribute.getValue(),
                                                          XML_TextNormalizer::ATTRIBUTE_VALUE)
               << '"';
}

std::pair<XML_Attributes::iterator, bool> XML_Attributes::insert(XML_Attribute attribute) {
    const iterator existing = find(attribute.getName());
    if (existing != end()) {
        attributes[existing - begin()] = std::move(attribute);
        return {existing, false};
    }
    attributes.push_back(std::move(attribute));
    if (attributes.size() >= MANY)
        for (std::size_t i = positions.size(); i < attributes.size(); ++i)
            positions.emplace(attributes[i].getName(), i);
    return {end() - 1, true};
}

std::string XML_Attributes::operator[](const std::string& name) const {
    const const_iterator found = find(name);
    return found == end() ? std::string() : found->getValue();
}

XML_Attributes::const_iterator XML_Attributes::find(const std::string& name) const {
    if (positions.size() == attributes.size()) {
        const auto position = positions.find(name);
        return position == positions.end() ? end() : begin() + position->second;
    }
    return std::find_if(begin(), end(),
                        [&](const XML_Attribute& attribute) { return attribute.getName() == name; });
}

XML_Attributes::iterator XML_Attributes::erase(iterator position) {
    positions.clear();
    return attributes.erase(position);
}
