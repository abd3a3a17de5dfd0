#include "hwaccess/cpu/tests/TestedProcessors.h"

#include <algorithm>
#include <locale>
#include <sstream>
#include <stdexcept>

#include "foundation/Utility.h"
#include "model/TestParameterNames.h"

namespace cpu {

namespace {

namespace Names = TestParameterNames;

/// Reading ends at the first thing that doesn't belong to the text form.
template <typename Value>
Value readWhole(const TestParameters& parameters, const std::string& space, const std::string& name) {
    const std::string text = parameters.getParameterValue(space, name);
    std::istringstream input(text);
    input.imbue(std::locale::classic());
    Value value;
    input >> value;
    if (value.empty() || Utility::stringify(value) != text)
        throw std::invalid_argument(name + " of " + text + " is invalid");
    return value;
}

}  // namespace

LogicalProcessorSet readLogicalProcessorSet(const TestParameters& parameters) {
    return readWhole<LogicalProcessorSet>(parameters, Names::DEVICE_OPERATIONS,
                                          Names::DeviceOperations::LOGICAL_PROCESSOR_SET);
}

ProcessorPackageHandles readProcessorPackageHandles(const TestParameters& parameters) {
    const std::string name = Names::TestAlgorithm::PROCESSOR_PACKAGE_HANDLES;
    const auto packages = readWhole<ProcessorPackageHandles>(parameters, Names::TEST_ALGORITHM, name);
    if (std::any_of(packages.begin(), packages.end(), [](const ProcessorPackageHandle& package) {
            return package.getLogicalProcessors().empty();
        }))
        throw std::invalid_argument(name + " has a package without processors");
    return packages;
}

}  // namespace cpu
