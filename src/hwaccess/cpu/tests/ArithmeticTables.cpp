/*
 * Builds the operand tables at compile time and publishes them as spans, so they are ready before
 * any dynamic initialization.
 */
#include <array>
#include <bit>

#include "hwaccess/cpu/tests/ArithmeticTestAlgorithms.h"

namespace {

// Doubles are kept as bit patterns, so no conversion from decimal text can round them.
constexpr ArithmeticSumAndProduct<UINT64> FLOATING_POINT_BITS[] = {
#include "hwaccess/cpu/tests/FloatingPointSumAndProducts.inc"
};

constexpr ArithmeticSumAndProduct<UINT64> INTEGER64_ROWS[] = {
#include "hwaccess/cpu/tests/Integer64SumAndProducts.inc"
};

constexpr auto FLOATING_POINT_ROWS =
    std::bit_cast<std::array<ArithmeticSumAndProduct<double>, std::size(FLOATING_POINT_BITS)>>(
        FLOATING_POINT_BITS);

}  // namespace

constinit const std::span<const ArithmeticSumAndProduct<double>> FLOATING_POINT_SUM_AND_PRODUCTS =
    FLOATING_POINT_ROWS;
constinit const std::span<const ArithmeticSumAndProduct<UINT64>> INTEGER64_SUM_AND_PRODUCTS = INTEGER64_ROWS;
