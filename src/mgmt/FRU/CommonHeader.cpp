/*
 * Copies the 8 bytes at the start of the inventory data into a header and answers where each area
 * begins. A successful parse has to come first, since every getter passes through checkValid. The
 * getters of offsets also share toBytes, which turns the stored units into bytes.
 */
#include "mgmt/FRU/CommonHeader.h"

#include <cstring>

#include "events/Errors.h"
#include "events/Evt.h"

namespace Tavo::FRU {

EventStatus CommonHeader::parse(const ByteVector& data) {
    EventStatus status;
    // Data that are too short also withdraw an earlier success: the old bytes stay in the header,
    // but the getters throw again.
    valid = data.size() >= sizeof header;
    if (valid)
        std::memcpy(&header, data.data(), sizeof header);
    else
        status.append(Evt::unexpectedSystemError);
    return status;
}

UINT8 CommonHeader::getFormatVersionNumber() const {
    checkValid("virtual UINT8 Tavo::FRU::CommonHeader::getFormatVersionNumber()");
    return header.formatVersion;
}

UINT16 CommonHeader::getInternalUseAreaStartingOffset() const {
    return toBytes("getInternalUseAreaStartingOffset", header.internalUseAreaOffset);
}

UINT16 CommonHeader::getChassisInfoAreaStartingOffset() const {
    return toBytes("getChassisInfoAreaStartingOffset", header.chassisInfoAreaOffset);
}

UINT16 CommonHeader::getBoardAreaStartingOffset() const {
    return toBytes("getBoardAreaStartingOffset", header.boardAreaOffset);
}

UINT16 CommonHeader::getProductInfoAreaStartingOffset() const {
    return toBytes("getProductInfoAreaStartingOffset", header.productInfoAreaOffset);
}

UINT16 CommonHeader::getMultiRecordAreaStartingOffset() const {
    return toBytes("getMultiRecordAreaStartingOffset", header.multiRecordAreaOffset);
}

UINT8 CommonHeader::getChecksum() const {
    checkValid("virtual UINT8 Tavo::FRU::CommonHeader::getChecksum()");
    return header.checksum;
}

UINT16 CommonHeader::toBytes(const char* getter, UINT8 offset) const {
    checkValid(std::string("virtual UINT16 Tavo::FRU::CommonHeader::") + getter + "()");
    // A stored 1 gives 8, the first byte behind this header; the largest value, 255, gives 2040,
    // so the result fits into UINT16.
    return static_cast<UINT16>(offset * 8);
}

void CommonHeader::checkValid(const std::string& where) const {
    if (!valid) throw err::SoftwareAssertionError(where, "no valid data available");
}

}  // namespace Tavo::FRU
