// An unsigned value held as bytes of a stated order: nothing else, so that a WrappingByteBuffer covers it.
#pragma once

#include <cstddef>
#include <stdexcept>
#include <string>

#include "foundation/Types.h"

enum Endianness { BigEndian = 0, LittleEndian = 1 };

template <typename T, Endianness ENDIANNESS, std::size_t LENGTH>
class MultiByte {
public:
    MultiByte(const T& value) { setValue(value); }

    void setValue(const T& value) {
        for (std::size_t ii = 0; ii < LENGTH; ++ii)
            bytes[ii] = static_cast<UINT8>(static_cast<UINT64>(value) >> getShift(ii));
    }
    T getValue() const {
        UINT64 value = 0;
        for (std::size_t ii = 0; ii < LENGTH; ++ii) value |= static_cast<UINT64>(bytes[ii]) << getShift(ii);
        return static_cast<T>(value);
    }
    /// The bit position of a byte within the value.
    std::size_t getShift(const std::size_t& ii) const {
        if (ii >= LENGTH)
            throw std::out_of_range("MultiByte::getShift: ii (" + std::to_string(ii) +
                                    ") must be < LENGTH (" + std::to_string(LENGTH) + ")");
        return 8 * (ENDIANNESS == BigEndian ? LENGTH - 1 - ii : ii);
    }

private:
    UINT8 bytes[LENGTH];
};
