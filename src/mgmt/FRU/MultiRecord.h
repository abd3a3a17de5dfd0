// The last area of inventory data: a chain of records, of which one kind is interpreted.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include <string>
#include <vector>

#include "events/EventStatus.h"
#include "mgmt/FRU/BladeConfigMultiRecord.h"

namespace Tavo::FRU {

struct MultiRecord_Header {
    UINT8 recordTypeId = 0;
    UINT8 formatVersion : 4 = 0;
    UINT8 reserved : 3 = 0;
    UINT8 endOfList : 1 = 0;
    UINT8 recordLength = 0;  // of the data that follow
    UINT8 recordChecksum = 0;
    UINT8 headerChecksum = 0;
};
static_assert(sizeof(MultiRecord_Header) == 5);

struct FRU_MULTI_RECORD_ {
    MultiRecord_Header header;
    ByteVector data;
};

/// Filled by whoever reads the chain: each header, then the data that belong to it. Checksums aren't
/// verified.
class MultiRecord : boost::noncopyable {
public:
    virtual ~MultiRecord() {}
    virtual UINT16 getHeaderSize() const { return sizeof header; }

    // Of the current record. Without one they throw err::SoftwareAssertionError.
    virtual UINT16 getRecordSize() const;
    virtual bool isLastRecord() const;

    virtual EventStatus parseHeader(const ByteVector& data);
    /// How many records there are then.
    virtual std::size_t addRecordData(const ByteVector& data);
    virtual std::size_t size() const { return records.size(); }
    virtual std::vector<FRU_MULTI_RECORD_> findAllRecordsOfType(UINT8 type) const;
    virtual std::vector<BladeConfigMultiRecord> getFRU_BladeConfigRecords() const;
    /// Their static sections only.
    virtual std::vector<BladeConfigMultiRecord> getFRU_BladeConfigMezzRecords() const;

    /// 0 for a record without one.
    UINT8 getMezzSubType(const FRU_MULTI_RECORD_& record) const;

private:
    typedef void (BladeConfigMultiRecord::*Parse)(ByteVector& data, std::size_t recordLength);
    std::vector<BladeConfigMultiRecord> parseBladeConfigRecords(Parse parse) const;
    void checkValid(const std::string& where) const;

    std::vector<FRU_MULTI_RECORD_> records;
    MultiRecord_Header header;
    bool valid = false;
};

typedef boost::shared_ptr<MultiRecord> MultiRecordPtr;

}  // namespace Tavo::FRU
