#pragma once

#include <string>

namespace powercooling {

/// The management processor's add-in card.
struct AuxiliaryPLUNA_CardRecord {
    std::string name;
    std::string product_part_number;
    std::string product_version;
    std::string serial_number;
};

}  // namespace powercooling
