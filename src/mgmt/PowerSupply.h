#pragma once

#include <string>
#include <utility>
#include <vector>

#include "foundation/Optional.h"
#include "foundation/Types.h"

namespace powercooling {

/// Each road to the management processor fills what it knows; the rest keeps these values.
struct PowerSupply {
    PowerSupply() = default;
    PowerSupply(std::string label, bool present, std::string status, std::string capacity,
                std::string highEfficiencyMode)
        : label(std::move(label)),
          present(present),
          status(std::move(status)),
          capacity(std::move(capacity)),
          highEfficiencyMode(std::move(highEfficiencyMode)) {}

    std::string label;
    bool present = false;
    std::string status;
    std::string capacity;  // watts, as text
    UINT8 positionFlag = 0;
    UINT8 listPosition = 0;  // counted from 1
    std::string displayName;
    std::string serialNumber;
    std::string firmwareVersion;
    std::string sparePartNumber;
    std::string hardwarePath;
    Optional<bool> redundancySupported;
    std::string highEfficiencyMode;
    bool isPowerSupplyAC = false;
    std::string accessMethod;  // "i2cBlock", or empty
    UINT8 i2cBus = 0xFF;
    UINT8 i2cAddress = 0xFF;
};

typedef std::vector<PowerSupply> PowerSupplies;

}  // namespace powercooling
