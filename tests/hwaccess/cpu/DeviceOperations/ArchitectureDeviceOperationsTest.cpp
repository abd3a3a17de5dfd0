/*
 * Checks the arithmetic that X86_DeviceOperations does itself and the exceptions it throws for
 * queries it doesn't support. The floating-point operands are chosen so that SSE and x87 must give
 * different last bits, which shows that each operation really uses its own unit.
 */
#include "hwaccess/cpu/DeviceOperations/ArchitectureDeviceOperations.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "support/MessageOf.h"

namespace {

template <typename T>
T resultOf(EventStatus (cpu::DeviceOperations::*operation)(T, T, T&), T a, T b) {
    cpu::X86_DeviceOperations operations;
    // Differs from the results expected below, so an operation that leaves its output alone is
    // noticed.
    T result = 5;
    EXPECT_EQ((operations.*operation)(a, b, result).getEventCount(), 0u);
    return result;
}

TEST(ArchitectureDeviceOperationsTest, EachUnitComputesInItsOwnWay) {
    using Operations = cpu::DeviceOperations;
    EXPECT_EQ(resultOf(&Operations::performAdditionSSE, 1.5, 2.25), 3.75);
    EXPECT_EQ(resultOf(&Operations::performAdditionX87, 1.5, 2.25), 3.75);
    EXPECT_EQ(resultOf(&Operations::performMultiplicationSSE, 1.5, 2.25), 3.375);
    EXPECT_EQ(resultOf(&Operations::performMultiplicationX87, 1.5, 2.25), 3.375);

    // The x87 unit rounds twice, first to 64 bits.
    const double slightlyMoreThanHalf = 0x1.002p-53;
    // The addend is 2^-53 + 2^-64. SSE rounds once, and just over half a step goes up to 1 +
    // 2^-52. The x87 unit first drops the 2^-64, a tie at 64 bits, and is left with exactly half a
    // step, which goes to the even neighbour, 1.0.
    EXPECT_EQ(resultOf(&Operations::performAdditionSSE, 1.0, slightlyMoreThanHalf), 0x1.0000000000001p0);
    EXPECT_EQ(resultOf(&Operations::performAdditionX87, 1.0, slightlyMoreThanHalf), 1.0);
    // a is 1 + 2^-32 + 2^-52 and b is 1 + 2^-21 + 2^-52. Their product ends in 2 * 2^-52 + 2^-53 +
    // 2^-73 and less. The 2^-73 makes SSE round up to 3, but is lost in the 64 bits of x87, where
    // the tie goes to the even 2.
    const double a = 0x1.0000000100001p0;
    const double b = 0x1.0000080000001p0;
    EXPECT_EQ(resultOf(&Operations::performMultiplicationSSE, a, b), 0x1.0000080100003p0);
    EXPECT_EQ(resultOf(&Operations::performMultiplicationX87, a, b), 0x1.0000080100002p0);

    const double largest = std::numeric_limits<double>::max();
    EXPECT_TRUE(std::isinf(resultOf(&Operations::performAdditionSSE, largest, largest)));
    EXPECT_TRUE(std::isnan(resultOf(&Operations::performMultiplicationX87, std::nan(""), 1.0)));
}

TEST(ArchitectureDeviceOperationsTest, IntegersKeepTheirLow64Bits) {
    using Operations = cpu::DeviceOperations;
    // Results are taken modulo 2^64: 2^32 * 2^32 leaves 0, and ~0 acts as -1, whose square is 1.
    EXPECT_EQ(resultOf(&Operations::performAdditionUINT64, ~0ull, 1ull), 0u);
    EXPECT_EQ(resultOf(&Operations::performMultiplicationUINT64, 1ull << 32, 1ull << 32), 0u);
    EXPECT_EQ(resultOf(&Operations::performMultiplicationUINT64, ~0ull, ~0ull), 1u);
    EXPECT_EQ(resultOf(&Operations::performMultiplicationUINT64, 3ull, 1ull << 62), 3ull << 62);
}

TEST(ArchitectureDeviceOperationsTest, WhatAProductLacksThrows) {
    cpu::X86_DeviceOperations architecture;
    bool flag = false;
    UINT16 degrees = 77;
    EXPECT_EQ(messageOf<std::domain_error>([&] { architecture.getCurrentTemperature(degrees); }),
              "not supported5");
    EXPECT_EQ(messageOf<std::domain_error>([&] { architecture.hasProcessorThrottled(flag); }),
              "This Is BORKED!!!");
    EXPECT_EQ(messageOf<std::domain_error>([&] { architecture.isPackageThermalAvailable(); }),
              "not supported2");

    ThreadOperations threads;
    // With an empty first argument there is nothing to ask for a temperature, so the call succeeds
    // and degrees keeps its 77. The CPU family throws even then.
    cpu::MultipleLogicalProcessorsDeviceOperations all({}, threads);
    EXPECT_EQ(all.getCurrentTemperature(degrees).getEventCount(), 0u);
    EXPECT_EQ(degrees, 77);
    EXPECT_EQ(messageOf<std::domain_error>([&] { all.getCpuFamily(); }), "not supported19");
}

}  // namespace
