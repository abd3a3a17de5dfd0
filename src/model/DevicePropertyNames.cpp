#include "model/DevicePropertyNames.h"

namespace DevicePropertyNames {

namespace {

struct Names {
#define PROPERTY_NAME(constant, text) const PropertyName constant{text};
#include "model/DevicePropertyNames.def"
#undef PROPERTY_NAME
};

/// Never destroyed, since commands look them up. Other than `lasting` data, the names have their addresses
/// before they are built: static tables refer to them.
const union Storage {
    Storage() : names() {}
    ~Storage() {}
    Names names;
} storage;

}  // namespace

#define PROPERTY_NAME(constant, text) constinit const PropertyName& constant = storage.names.constant;
#include "model/DevicePropertyNames.def"
#undef PROPERTY_NAME

}  // namespace DevicePropertyNames
