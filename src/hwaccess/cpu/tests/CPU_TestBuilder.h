// Makes a processor test: one algorithm for the system, or one for each logical processor, run side by side.
#pragma once

#include "hwaccess/cpu/DeviceOperations/DeviceOperationsFactory.h"
#include "hwaccess/cpu/tests/TestAlgorithmFactory.h"
#include "hwaccess/cpu/tests/TestBuilder.h"

namespace cpu {

class CPU_TestBuilder : public TestBuilder {
public:
    CPU_TestBuilder(DeviceOperationsFactory& deviceOperationsFactory, TestAlgorithmFactory& algorithmFactory,
                    ThreadOperations& threadOperations)
        : deviceOperationsFactory(deviceOperationsFactory),
          algorithmFactory(algorithmFactory),
          threadOperations(threadOperations) {}
    TestPtr build(const TestParameters& parameters) override;

private:
    TestPtr buildMultipleTestInstances(const TestParameters& parameters);

    DeviceOperationsFactory& deviceOperationsFactory;
    TestAlgorithmFactory& algorithmFactory;
    ThreadOperations& threadOperations;
};

}  // namespace cpu
