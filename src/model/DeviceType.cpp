/*
 * Translates between type ids and names through one map, filled from DeviceType.def, and throws
 * for an id or name that the map lacks.
 */
#include "model/DeviceType.h"

#include <stdexcept>

#include "foundation/Lasting.h"

const std::map<DeviceType::DeviceTypeID, std::string>& getDeviceTypeMap() {
    // Built on the first call. The row's number is dropped here because the enumerator already
    // carries it.
    static const auto& names = *lasting(std::map<DeviceType::DeviceTypeID, std::string>{
#define DEVICE_TYPE(id, enumerator, name) {DeviceType::enumerator, name},
#include "model/DeviceType.def"
#undef DEVICE_TYPE
    });
    return names;
}

std::string DeviceType::toString(DeviceTypeID id) {
    const auto row = getDeviceTypeMap().find(id);
    if (row == getDeviceTypeMap().end())
        throw std::invalid_argument(
            "DeviceType::toString(): deviceTypeID not found in map of known TypeNames");
    return row->second;
}

DeviceType DeviceType::fromString(const std::string& typeName) {
    // The map is ordered by id, so a name needs a linear search; the comparison is exact,
    // including case.
    for (const auto& [id, name] : getDeviceTypeMap())
        if (name == typeName) return id;
    throw std::invalid_argument("DeviceType::fromString(): typeName not found in list of known TypeNames");
}

std::ostream& operator<<(std::ostream& out, const DeviceType& type) {
    return out << DeviceType::toString(type);
}
