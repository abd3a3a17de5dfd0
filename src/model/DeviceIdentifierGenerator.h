// Names devices: the type's name and a number, such as "processorPackage1".
#pragma once

#include <boost/noncopyable.hpp>

#include <map>
#include <string>

#include "foundation/Types.h"
#include "model/DeviceType.h"

/// Both operations throw std::invalid_argument for the unsupported type.
class DeviceIdentifierGenerator : boost::noncopyable {
public:
    virtual ~DeviceIdentifierGenerator() {}
    /// Counts from 1 for each type.
    virtual std::string generateIdentifier(const DeviceType& type);
    virtual std::string generateIdentifierFromIndex(const DeviceType& type, UINT8 index);

private:
    std::map<DeviceType, UINT32> counters;
};
