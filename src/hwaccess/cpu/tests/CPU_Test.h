// A processor test as the controller runs it.
#pragma once

#include "hwaccess/cpu/tests/Test.h"

namespace cpu {

class CPU_Test : public Test {
public:
    explicit CPU_Test(const TestAlgorithmPtr& algorithm) : algorithm(algorithm) {}
    TestAlgorithm& getTestAlgorithm() override { return *algorithm; }

private:
    TestAlgorithmPtr algorithm;
};

}  // namespace cpu
