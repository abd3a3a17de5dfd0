// The kind of a discovered device. Its name is what files and replies show.
#pragma once

#include <map>
#include <ostream>
#include <string>

// A small value around the enum. The implicit constructor lets a bare enumerator stand wherever a
// DeviceType is expected, as in fromString(), which returns an id.
class DeviceType {
public:
    // The enumerators come from the same table as the names in DeviceType.cpp, so one new row
    // there extends both.
    enum DeviceTypeID : int {
#define DEVICE_TYPE(id, enumerator, name) enumerator = id,
#include "model/DeviceType.def"
#undef DEVICE_TYPE
    };

    DeviceType() = default;
    DeviceType(DeviceTypeID id) : id(id) {}

    bool isEqual(DeviceTypeID other) const {
        return id == other;
    }
    DeviceTypeID getID() const {
        return id;
    }

    // Both throw std::invalid_argument for what the table doesn't hold.
    static std::string toString(const DeviceType& type) {
        // Passing the id selects the other overload; passing the object itself would recurse
        // without end.
        return toString(type.id);
    }
    static std::string toString(DeviceTypeID id);
    static DeviceType fromString(const std::string& typeName);

private:
    DeviceTypeID id = UNSUPPORTED;
};

const std::map<DeviceType::DeviceTypeID, std::string>& getDeviceTypeMap();

inline bool operator==(const DeviceType& left, const DeviceType& right) {
    return left.isEqual(right.getID());
}
inline bool operator==(const DeviceType& left, DeviceType::DeviceTypeID right) {
    return left.isEqual(right);
}
// Orders by number, not by name. This is what lets a DeviceType be the key of a std::map.
inline bool operator<(const DeviceType& left, const DeviceType& right) {
    return left.getID() < right.getID();
}
std::ostream& operator<<(std::ostream& out, const DeviceType& type);
