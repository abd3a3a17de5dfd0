// Whether a device can be diagnosed as a whole; shown with every device that a reply lists.
#pragma once

#include <boost/noncopyable.hpp>

#include "model/DiscoveredDevice.h"

class DeviceDiagnosabilityEvaluator : boost::noncopyable {
public:
    virtual ~DeviceDiagnosabilityEvaluator() {}
    virtual bool isDeviceDiagnosable(const DiscoveredDevice& device) const = 0;
};

class DefaultDeviceDiagnosabilityEvaluator : public DeviceDiagnosabilityEvaluator {
public:
    bool isDeviceDiagnosable(const DiscoveredDevice&) const override { return false; }
};
