#include "hwaccess/IPMI/SensorReadingHelper.h"

#include <cmath>
#include <iterator>

#include "foundation/Utility.h"
#include "hwaccess/IPMI/CallConventions.h"
#include "hwaccess/IPMI/SDR_Commands.h"

namespace IPMI {

namespace {

enum ReadingFormat { UNSIGNED = 0, ONES_COMPLEMENT = 1, TWOS_COMPLEMENT = 2, NOT_ANALOG = 3 };

/// By their code in the record. All others change nothing.
constexpr double (*LINEARIZATIONS[])(double) = {
    [](double value) { return value; },
    [](double value) { return std::log(value); },
    [](double value) { return std::log10(value); },
    [](double value) { return std::log(value) / 0.6931471805599453; },
    [](double value) { return std::exp(value); },
    [](double value) { return std::pow(10.0, value); },
    [](double value) { return std::pow(2.0, value); },
    [](double value) { return 1.0 / value; },
    [](double value) { return std::pow(value, 2.0); },
    [](double value) { return std::pow(value, 3.0); },
    [](double value) { return std::sqrt(value); },
    [](double value) { return std::pow(value, 0.3333333333333333); },
};

/// Ten bits: the low eight, and two at the top of the next byte.
int getFactor(UINT8 low, UINT8 high) {
    return Utility::TwosComplement(low | (high & 0xC0) << 2, 10);
}

int getSignedReading(UINT8 rawReading, ReadingFormat format) {
    if (format == UNSIGNED) return rawReading;
    const bool isNegativeOnesComplement = format == ONES_COMPLEMENT && rawReading & 0x80;
    return static_cast<signed char>(rawReading + isNegativeOnesComplement);
}

double compute(const ByteVector& response, UINT8 rawReading) {
    // Bytes of the record are counted from 1 and follow the completion code and the next record's identifier.
    const auto byte = [&](std::size_t number) { return response.at(number + 2); };
    const ReadingFormat format = ReadingFormat(byte(21) >> 6);
    if (byte(4) != FULL_SDR_RECORD || format == NOT_ANALOG) return rawReading;

    const int m = getFactor(byte(25), byte(26));
    const int b = getFactor(byte(27), byte(28));
    const int resultExponent = Utility::TwosComplement(byte(30) >> 4, 4);
    const int bExponent = Utility::TwosComplement(byte(30) & 0x0F, 4);
    const double value = (getSignedReading(rawReading, format) * m + b * std::pow(10.0, bExponent)) *
                         std::pow(10.0, resultExponent);
    const std::size_t linearization = byte(24) & 0x7F;
    return linearization < std::size(LINEARIZATIONS) ? LINEARIZATIONS[linearization](value) : value;
}

}  // namespace

double SensorReadingHelper::getComputedReading(const ByteVector& response, UINT8 rawReading) const {
    return logCall("IPMI::SensorReadingHelper::getComputedReading",
                   [&] { return compute(response, rawReading); });
}

}  // namespace IPMI
