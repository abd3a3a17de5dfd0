// The inventory data that a replaceable unit keeps in its own memory: the header that tells where its areas
// are.
#pragma once

#include <boost/noncopyable.hpp>

#include <string>

#include "events/EventStatus.h"
#include "foundation/Types.h"

namespace Tavo::FRU {

/// As stored. Offsets count units of 8 bytes; 0 stands for an area that is absent.
struct FRU_HEADER {
    UINT8 formatVersion : 4 = 0;
    UINT8 reserved : 4 = 0;
    UINT8 internalUseAreaOffset = 0;
    UINT8 chassisInfoAreaOffset = 0;
    UINT8 boardAreaOffset = 0;
    UINT8 productInfoAreaOffset = 0;
    UINT8 multiRecordAreaOffset = 0;
    UINT8 pad = 0;
    UINT8 checksum = 0;
};
static_assert(sizeof(FRU_HEADER) == 8);

/// Its checksum isn't verified. Getters throw err::SoftwareAssertionError until a header is parsed.
class CommonHeader : boost::noncopyable {
public:
    virtual ~CommonHeader() {}
    virtual EventStatus parse(const ByteVector& data);
    virtual UINT8 getFormatVersionNumber() const;
    // In bytes, from the start of the inventory data; 0 for an area that is absent.
    virtual UINT16 getInternalUseAreaStartingOffset() const;
    virtual UINT16 getChassisInfoAreaStartingOffset() const;
    virtual UINT16 getBoardAreaStartingOffset() const;
    virtual UINT16 getProductInfoAreaStartingOffset() const;
    virtual UINT16 getMultiRecordAreaStartingOffset() const;
    virtual UINT8 getChecksum() const;
    virtual std::size_t size() const { return sizeof header; }

private:
    void checkValid(const std::string& where) const;
    UINT16 toBytes(const char* getter, UINT8 offset) const;

    FRU_HEADER header;
    bool valid = false;
};

}  // namespace Tavo::FRU
