// Which processors a test is about, as its parameters say.
//
// A saved file may have lost some of its text: what can't be read whole is refused, since the processors
// behind the damage would pass untested.
#pragma once

#include "hwaccess/cpu/discovery/ProcessorPackageHandles.h"
#include "model/TestParameters.h"

namespace cpu {

// Both throw std::invalid_argument, also when there is no processor.
LogicalProcessorSet readLogicalProcessorSet(const TestParameters& parameters);
ProcessorPackageHandles readProcessorPackageHandles(const TestParameters& parameters);

}  // namespace cpu
