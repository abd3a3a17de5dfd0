#include "model/DevicePropertyNames.h"

namespace DevicePropertyNames {

#define PROPERTY_NAME(constant, text) const PropertyName constant(text);
#include "model/DevicePropertyNames.def"
#undef PROPERTY_NAME

}  // namespace DevicePropertyNames
