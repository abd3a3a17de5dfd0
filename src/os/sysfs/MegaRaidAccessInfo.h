// Where a MegaRAID controller is found.
#pragma once

#include <string>

#include "foundation/Types.h"

namespace storage {

struct MegaRaidAccessInfo {
    UINT8 bus = 0;
    UINT8 device = 0;
    UINT8 function = 0;
    UINT16 domain = 0;
    /// Of the SCSI host.
    UINT32 hostNumber = 0;
    std::string text;
};

}  // namespace storage
