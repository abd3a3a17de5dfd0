/*
 * Checks how a raw sensor byte becomes a value by the factors in a full record, and what comes out
 * without such a record. compute() wraps a record into the answer to a record request and passes
 * it to the helper together with the raw byte.
 */
#include "hwaccess/IPMI/SensorReadingHelper.h"

#include <gtest/gtest.h>

#include <limits>

#include "support/FakeSDR_Repository.h"

namespace IPMI {
namespace {

double compute(const ByteVector& record, UINT8 rawReading) {
    ByteVector response(3);
    response.insert(response.end(), record.begin(), record.end());
    // Fills up with zeros, since an answer that is too short makes the helper throw, as the last
    // test shows.
    response.resize(68);
    return SensorReadingHelper().getComputedReading(response, rawReading);
}

TEST(SensorReadingHelperTest, FollowsTheFactorsOfTheRecord) {
    struct Case {
        const char* name;
        UINT8 rawReading;
        UINT8 format;
        UINT8 linearization;
        ByteVector factors;  // M, tolerance; B, accuracy, direction, exponents
        double value;
    };
    const ByteVector ONE = {1, 0, 0, 0, 0, 0};
    // The value is (M * raw + B * 10^bExp) * 10^rExp, then linearized. M and B are ten-bit two's
    // complement with their top bits in the following byte: 0x02, 0x40 is 0x102, or 258. Exponents
    // 0xF1 are rExp -1 and bExp 1, so raw 100 gives (100 + 5 * 10) / 10 = 15. Format 0xC0 skips
    // the formula, and bit 7 of linearization 0x87 doesn't count.
    for (const Case& expected : {
             Case{"Unsigned", 0xF6, 0x00, 0, ONE, 246},
             {"TwosComplement", 0xF6, 0x80, 0, ONE, -10},
             {"OnesComplement", 0xF5, 0x40, 0, ONE, -10},
             {"OnesComplementZero", 0xFF, 0x40, 0, ONE, 0},
             {"OnesComplementPositive", 0x7F, 0x40, 0, ONE, 127},
             {"NotAnalog", 0xF6, 0xC0, 0x07, {2, 0, 0, 0, 0, 0}, 246},
             {"TenBitFactor", 1, 0, 0, {0x02, 0x40, 0, 0, 0, 0}, 258},
             {"NegativeFactor", 1, 0, 0, {0xFF, 0xC0, 0, 0, 0, 0}, -1},
             {"ToleranceDoesntCount", 1, 0, 0, {1, 0x3F, 0, 0x3F, 0xFF, 0}, 1},
             {"ExponentOfOffsetThenOfResult", 100, 0, 0, {1, 0, 5, 0, 0, 0xF1}, 15},
             {"NegativeOffset", 100, 0, 0, {1, 0, 0xFF, 0xC0, 0, 0}, 99},
             {"Logarithm2", 8, 0, 0x03, ONE, 3},
             {"PowerOf10", 3, 0, 0x05, ONE, 1000},
             {"Inverse", 4, 0, 0x87, ONE, 0.25},
             {"InverseOfZero", 0, 0, 0x07, ONE, std::numeric_limits<double>::infinity()},
             {"Root3", 27, 0, 0x0B, ONE, 3},
             {"UnknownLinearization", 27, 0, 0x0C, ONE, 27},
             {"MakersLinearization", 27, 0, 0x70, ONE, 27},
         }) {
        const FakeSensorRecord sensor = {
            .format = expected.format, .linearization = expected.linearization, .factors = expected.factors};
        EXPECT_DOUBLE_EQ(compute(sensor.full(), expected.rawReading), expected.value) << expected.name;
    }
}

TEST(SensorReadingHelperTest, WithoutAFullRecordTheRawByteIsTheValue) {
    EXPECT_EQ(compute(FakeSensorRecord().compact(), 0xF6), 246);
    EXPECT_THROW(SensorReadingHelper().getComputedReading({0, 0, 0}, 1), std::out_of_range);
}

}  // namespace
}  // namespace IPMI
