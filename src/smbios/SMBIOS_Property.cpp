#include "smbios/SMBIOS_Property.h"

#include <boost/regex.hpp>

#include <stdexcept>

#include "foundation/Lasting.h"
#include "foundation/Utility.h"

std::ostream& operator<<(std::ostream& out, const SMBIOS_StructureHandle& handle) {
    return out << Utility::hexify(handle.getValue(), false);
}

SMBIOS_Property::SMBIOS_Property(const std::string& name, const SMBIOS_PropertyValue& value)
    : name(name), value(value) {
    static const auto& rule = *lasting(boost::regex("[[:alpha:]][[:word:]]*"));
    if (!boost::regex_match(name, rule))
        throw std::invalid_argument("SMBIOS::Property::validateName(): invalid property name, \"" + name +
                                    "\"");
}

std::string SMBIOS_Property::getType() const {
    // In the order of the variant's types.
    static const char* const TYPES[] = {"uint8", "uint16", "uint32", "uint64", "bool", "string", "handle"};
    return TYPES[value.which()];
}
