#include "smbios/UnknownSMBIOS_Structure.h"

#include "foundation/Utility.h"

UnknownSMBIOS_Structure::UnknownSMBIOS_Structure(const ByteVector& formattedArea,
                                                 const std::vector<std::string>& strings) {
    checkForValidArguments(formattedArea, strings);
    type = formattedArea[0];
    handle = UINT16(formattedArea[2] | formattedArea[3] << 8);
    properties.emplace_back("formattedArea", Utility::simpleHexdump(formattedArea, " "));
    for (std::size_t ii = 0; ii < strings.size(); ++ii)
        properties.emplace_back("string" + std::to_string(ii + 1), strings[ii]);
}
