// What the numbers of the IPMI mean, in words. A number without a text gets one that names it.
#pragma once

#include <string>

#include "foundation/Types.h"

namespace IPMI {

class StringValues {
public:
    static std::string getEntityId(UINT8 code);
    static std::string getSensorType(UINT8 code);
    static std::string getSensorUnit(UINT8 code);
    static std::string getCompletionCode(UINT8 code);
    /// The entities below this number have a text.
    static UINT8 sensorEntityCount();
};

}  // namespace IPMI
