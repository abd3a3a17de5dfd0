#include <bit>

#include "hwaccess/cpu/tests/ArithmeticTestAlgorithms.h"

namespace {

typedef UINT64 Row[4];

constexpr Row FLOATING_POINT_ROWS[] = {
#include "hwaccess/cpu/tests/FloatingPointSumAndProducts.inc"
};

constexpr Row INTEGER64_ROWS[] = {
#include "hwaccess/cpu/tests/Integer64SumAndProducts.inc"
};

template <typename T, std::size_t COUNT>
std::vector<ArithmeticSumAndProduct<T>> makeTable(const Row (&rows)[COUNT]) {
    std::vector<ArithmeticSumAndProduct<T>> table;
    table.reserve(COUNT);
    for (const Row& row : rows)
        table.emplace_back(std::bit_cast<T>(row[0]), std::bit_cast<T>(row[1]), std::bit_cast<T>(row[2]),
                           std::bit_cast<T>(row[3]));
    return table;
}

}  // namespace

const std::vector<ArithmeticSumAndProduct<double>> FLOATING_POINT_SUM_AND_PRODUCTS =
    makeTable<double>(FLOATING_POINT_ROWS);
const std::vector<ArithmeticSumAndProduct<UINT64>> INTEGER64_SUM_AND_PRODUCTS =
    makeTable<UINT64>(INTEGER64_ROWS);
