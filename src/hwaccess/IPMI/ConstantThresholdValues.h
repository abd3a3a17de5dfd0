// Thresholds that hold for a kind of entity whatever its sensors report.
#pragma once

#include "foundation/Optional.h"
#include "foundation/Types.h"

namespace IPMI {

class ConstantThresholdValues {
public:
    static Optional<UINT8> getLowerThresholdsByEntityID(UINT8 entityID);
    static Optional<UINT8> getUpperThresholdsByEntityID(UINT8 entityID);
};

}  // namespace IPMI
