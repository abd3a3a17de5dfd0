#include "smbios/SMBIOS_Structure.h"

#include <algorithm>
#include <stdexcept>

void SMBIOS_Structure::checkForValidArguments(const ByteVector& formattedArea,
                                              const std::vector<std::string>& strings) {
    const auto require = [](bool condition, const std::string& fault) {
        if (!condition) throw std::invalid_argument("SMBIOS_Structure::checkForValidArguments(): " + fault);
    };
    require(formattedArea.size() >= 4, "formatted area insufficient size to contain header");
    require(formattedArea[1] == formattedArea.size(), "incorrect length specified in header");
    require(std::find(strings.begin(), strings.end(), "") == strings.end(),
            "one or more empty strings found in string list");
}
