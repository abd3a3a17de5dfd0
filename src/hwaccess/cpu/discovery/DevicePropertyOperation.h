// Finds the value of one property of one device.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include "model/Property.h"

/// What the hardware or firmware doesn't provide is Property::NOT_AVAILABLE, without an event. An exception
/// makes the property invalid.
class DevicePropertyOperation : boost::noncopyable {
public:
    virtual ~DevicePropertyOperation() {}
    virtual Property getProperty() = 0;
};

typedef boost::shared_ptr<DevicePropertyOperation> DevicePropertyOperationPtr;
