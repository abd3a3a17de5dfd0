// Whether a processor is cooler than it may at most be.
#pragma once

#include "hwaccess/cpu/DeviceOperations.h"
#include "hwaccess/cpu/tests/TestAlgorithm.h"

namespace cpu {

class TemperatureCheckTestAlgorithm : public TestAlgorithm {
public:
    explicit TemperatureCheckTestAlgorithm(const DeviceOperationsPtr& operations) : operations(operations) {}
    void run(UI_Facade& facade) override;

private:
    DeviceOperationsPtr operations;
};

}  // namespace cpu
