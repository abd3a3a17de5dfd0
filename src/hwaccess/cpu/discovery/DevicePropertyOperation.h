// Finds the value of one property of one device.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include <utility>

#include "model/Property.h"

/// What the hardware or firmware doesn't provide is Property::NOT_AVAILABLE, without an event. An exception
/// makes the property invalid.
class DevicePropertyOperation : boost::noncopyable {
public:
    virtual ~DevicePropertyOperation() {}
    virtual Property getProperty() = 0;
};

typedef boost::shared_ptr<DevicePropertyOperation> DevicePropertyOperationPtr;

/// For operations that differ in a few constants: `Operation` with one row of their table, which its
/// constructor takes first.
template <typename Operation, const auto& ROW>
class PropertyOperationOf : public Operation {
public:
    template <typename... Arguments>
    explicit PropertyOperationOf(Arguments&&... arguments)
        : Operation(ROW, std::forward<Arguments>(arguments)...) {}
};
