/*
 * Checks that two generators with equal seeds and ranges give equal numbers within the bounds,
 * both included, and that a reversed range is refused.
 */
#include "foundation/RandomNumberGenerator.h"

#include <gtest/gtest.h>

#include "support/MessageOf.h"

namespace {

TEST(RandomNumberGeneratorTest, RepeatsTheSequenceOfASeedWithinItsRange) {
    RandomNumberGenerator<UINT8> one(7, 3, 5);
    RandomNumberGenerator<UINT8> other(7, 3, 5);
    for (int i = 0; i < 50; ++i) {
        const UINT8 number = one.getRandomNumber();
        EXPECT_EQ(number, other.getRandomNumber());
        EXPECT_TRUE(number >= 3 && number <= 5);
    }
    EXPECT_LT(RandomNumberGenerator<UINT16>(0, 0, 9).getSeed(), 86400000u);
}

TEST(RandomNumberGeneratorTest, KeepsItsRangeWhenGivenABadOne) {
    // With 5 as both bounds only one number is possible, so the last check shows that the refused
    // call changed neither of them.
    RandomNumberGenerator<UINT8> generator(1, 5, 5);
    EXPECT_EQ(messageOf<std::invalid_argument>([&] { generator.setRange(6, 5); }),
              "RandomNumberGenerator::setRange: min (6) should be <= max (5)!");
    EXPECT_EQ(generator.getRandomNumber(), 5);
}

}  // namespace
