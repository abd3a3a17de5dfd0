// Tests of a processor's arithmetic: each instruction computes a table of operands, every result must be
// exact.
#pragma once

#include <span>

#include "hwaccess/cpu/DeviceOperations.h"
#include "hwaccess/cpu/tests/SeenFaults.h"
#include "hwaccess/cpu/tests/TestAlgorithm.h"

/// Two operands with their correct results.
template <typename T>
struct ArithmeticSumAndProduct {
    T firstOperand;
    T secondOperand;
    T sum;
    T product;
};

/// A sound processor gets the same results from its SSE and x87 units.
extern const std::span<const ArithmeticSumAndProduct<double>> FLOATING_POINT_SUM_AND_PRODUCTS;
/// Results are modulo 2^64.
extern const std::span<const ArithmeticSumAndProduct<UINT64>> INTEGER64_SUM_AND_PRODUCTS;

namespace cpu {

// Both run on the thread's processor, keep a reference to the table, and report each wrong result as an
// event.

class FloatingPointALU_TestAlgorithm : public TestAlgorithm {
public:
    FloatingPointALU_TestAlgorithm(DeviceOperationsPtr operations,
                                   std::span<const ArithmeticSumAndProduct<double>> table)
        : operations(operations), table(table) {}
    void run(UI_Facade& facade) override;

private:
    DeviceOperationsPtr operations;
    std::span<const ArithmeticSumAndProduct<double>> table;
    SeenFaults faults;
};

class Integer64_BitTestAlgorithm : public TestAlgorithm {
public:
    Integer64_BitTestAlgorithm(DeviceOperationsPtr operations,
                               std::span<const ArithmeticSumAndProduct<UINT64>> table)
        : operations(operations), table(table) {}
    void run(UI_Facade& facade) override;

private:
    DeviceOperationsPtr operations;
    std::span<const ArithmeticSumAndProduct<UINT64>> table;
    SeenFaults faults;
};

}  // namespace cpu
