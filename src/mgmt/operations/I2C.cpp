#include "mgmt/operations/I2C.h"

#include <algorithm>

#include "foundation/MultiByte.h"
#include "mgmt/operations/I2C_Requests.h"

namespace Tavo {

namespace {

/// An offset as devices take it: high byte first.
template <typename OffsetType>
struct Offset {
    explicit Offset(OffsetType value) : value(value) {}
    MultiByte<OffsetType, BigEndian, sizeof(OffsetType)> value;
};

template <typename OffsetType>
constexpr const char* SIGNATURE =
    "EventStatus Tavo::Tavo_Operations::readI2C_Data(UINT8, UINT16, OffsetType&, UINT16, bool, ByteVector&) "
    "[with OffsetType = unsigned char; UINT8 = unsigned char; UINT16 = short unsigned int; ByteVector = "
    "std::vector<unsigned char>]";
template <>
constexpr const char* SIGNATURE<UINT16> =
    "EventStatus Tavo::Tavo_Operations::readI2C_Data(UINT8, UINT16, OffsetType&, UINT16, bool, ByteVector&) "
    "[with OffsetType = short unsigned int; UINT8 = unsigned char; UINT16 = short unsigned int; ByteVector = "
    "std::vector<unsigned char>]";

}  // namespace

template <typename OffsetType>
EventStatus Tavo_Operations::readI2C_Data(UINT8 bus, UINT16 address, OffsetType& offset, UINT16 length,
                                          bool noRetry, ByteVector& data) {
    return guardOperation(SIGNATURE<OffsetType>, [&](EventStatus& status) {
        while (length != 0) {
            const UINT8 piece = static_cast<UINT8>(std::min<UINT16>(length, MAX_I2C_PACKAGE_SIZE));
            const ByteVector bytes = transferI2C(*commandFactory, bus, address, Offset<OffsetType>(offset),
                                                 piece, noRetry, status);
            if (status.hasFailureEvents()) return;
            data.insert(data.end(), bytes.begin(), bytes.end());
            length = static_cast<UINT16>(length - piece);
            offset = static_cast<OffsetType>(offset + piece);
        }
    });
}

template EventStatus Tavo_Operations::readI2C_Data(UINT8, UINT16, UINT8&, UINT16, bool, ByteVector&);
template EventStatus Tavo_Operations::readI2C_Data(UINT8, UINT16, UINT16&, UINT16, bool, ByteVector&);

}  // namespace Tavo
