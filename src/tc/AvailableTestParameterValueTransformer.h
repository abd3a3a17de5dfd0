// Turns the texts of a test template into values: "=5" is 5, "$model" the tested device's model.
#pragma once

#include <string>

#include "model/DiscoveredDevice.h"
#include "model/TestParameters.h"

/// The device must outlive it. Throws std::invalid_argument for other texts and for a property that the
/// device lacks.
class AvailableTestParameterValueTransformer {
public:
    explicit AvailableTestParameterValueTransformer(const DiscoveredDevice& device) : device(device) {}
    std::string operator()(std::string value) const;

private:
    const DiscoveredDevice& device;
};

/// The parameters of a template with all their texts resolved for a device.
TestParameters resolveTestParameters(const TestParameters& parameters, const DiscoveredDevice& device);
