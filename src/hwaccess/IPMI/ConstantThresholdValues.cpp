#include "hwaccess/IPMI/ConstantThresholdValues.h"

#include "hwaccess/IPMI/CallConventions.h"
#include "hwaccess/IPMI/StringValues.h"

namespace IPMI {

namespace {

constexpr UINT8 POWER_SUPPLY = 0x0A;
constexpr UINT8 LOWER_THRESHOLD = 10;

}  // namespace

Optional<UINT8> ConstantThresholdValues::getLowerThresholdsByEntityID(UINT8 entityID) {
    return logCall("singleton -> ConstantThresholdValues::getLowerThresholdsByEntityID", [&] {
        Optional<UINT8> threshold;
        if (entityID < StringValues::sensorEntityCount())
            threshold = entityID == POWER_SUPPLY ? UINT8(0) : LOWER_THRESHOLD;
        return threshold;
    });
}

Optional<UINT8> ConstantThresholdValues::getUpperThresholdsByEntityID(UINT8) {
    return logCall("singleton -> ConstantThresholdValues::getUpperThresholdsByEntityID",
                   [] { return Optional<UINT8>(); });
}

}  // namespace IPMI
