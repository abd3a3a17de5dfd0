/*
 * Compares each pair of a sorted list of dotted versions in both directions, and each version with
 * itself.
 */
#include "smbios/DecimalString.h"

#include <gtest/gtest.h>

namespace {

TEST(DecimalStringTest, OrdersNumberByNumber) {
    // Parts count as numbers: 2.7 is below 2.10, and 2.06 is above 2.5. 2.06 and 2.6 still aren't
    // equal; the leading zero sorts first.
    const char* const ascending[] = {"", "2", "2.5", "2.06", "2.6", "2.6.1", "2.7", "2.10", "2.60", "3.0"};
    for (const char* const* lower = std::begin(ascending); lower != std::end(ascending); ++lower) {
        EXPECT_EQ(DecimalString::compare(*lower, *lower), 0) << *lower;
        for (const char* const* higher = lower + 1; higher != std::end(ascending); ++higher) {
            EXPECT_TRUE(DecimalString(*lower) < *higher) << *lower << " and " << *higher;
            EXPECT_TRUE(DecimalString(*higher) >= *lower) << *higher << " and " << *lower;
        }
    }
}

}  // namespace
