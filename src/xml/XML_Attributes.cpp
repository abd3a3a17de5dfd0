#include "xml/XML_Attributes.h"

#include <algorithm>

#include "xml/XML_TextNormalizer.h"

std::ostream& operator<<(std::ostream& out, const XML_Attribute& attribute) {
    return out << attribute.getName() << "=\""
               << XML_TextNormalizer::normalizeOutputText(attribute.getValue(),
                                                          XML_TextNormalizer::ATTRIBUTE_VALUE)
               << '"';
}

std::pair<XML_Attributes::iterator, bool> XML_Attributes::insert(XML_Attribute attribute) {
    const iterator existing = find(attribute.getName());
    if (existing == end()) return {attributes.insert(end(), std::move(attribute)), true};
    *existing = std::move(attribute);
    return {existing, false};
}

std::string XML_Attributes::operator[](const std::string& name) const {
    const const_iterator found = find(name);
    return found == end() ? std::string() : found->getValue();
}

XML_Attributes::iterator XML_Attributes::find(const std::string& name) {
    return std::find_if(begin(), end(),
                        [&](const XML_Attribute& attribute) { return attribute.getName() == name; });
}

XML_Attributes::const_iterator XML_Attributes::find(const std::string& name) const {
    return const_cast<XML_Attributes*>(this)->find(name);
}
