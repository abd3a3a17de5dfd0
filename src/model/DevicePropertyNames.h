// Every property that a device of the suite can report, by name.
#pragma once

#include "model/PropertyName.h"

/// Built when the library loads: don't read them in initialisers of static data.
namespace DevicePropertyNames {

#define PROPERTY_NAME(constant, text) extern const PropertyName& constant;
#include "model/DevicePropertyNames.def"
#undef PROPERTY_NAME

}  // namespace DevicePropertyNames
