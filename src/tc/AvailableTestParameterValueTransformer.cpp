#include "tc/AvailableTestParameterValueTransformer.h"

#include <stdexcept>

#include "model/ValueTransformingTestParametersVisitor.h"

std::string AvailableTestParameterValueTransformer::operator()(std::string value) const {
    const std::string quoted = "AvailableTestParameterValueTransformer::operator(): value <" + value + ">";
    if (value.empty()) throw std::invalid_argument(quoted + " is empty");
    const std::string rest = value.substr(1);
    if (value.front() == '$') return device.getPropertyValue(rest);
    if (value.front() == '=') return rest;
    throw std::invalid_argument(quoted + " does not begin with '$' or '='");
}

TestParameters resolveTestParameters(const TestParameters& parameters, const DiscoveredDevice& device) {
    ValueTransformingTestParametersVisitor visitor{AvailableTestParameterValueTransformer(device)};
    parameters.acceptVisitor(visitor);
    return visitor.getResult();
}
