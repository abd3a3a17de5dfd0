/*
 * Collects the records of a chain one at a time and picks out the blade configurations. For each
 * record parseHeader comes first; getRecordSize and isLastRecord then answer from that header, and
 * addRecordData stores it together with the data. Configurations aren't kept: each request parses
 * them anew from the stored records.
 */
#include "mgmt/FRU/MultiRecord.h"

#include <algorithm>
#include <cstring>
#include <iterator>

#include "events/Errors.h"
#include "events/Evt.h"
#include "foundation/Debugger.h"

namespace Tavo::FRU {

namespace {

constexpr UINT8 MAKERS_RECORD = 0xD0;
constexpr UINT8 BLADE_CONFIGURATION = 0x30;

}  // namespace

UINT16 MultiRecord::getRecordSize() const {
    checkValid("virtual UINT16 Tavo::FRU::MultiRecord::getRecordSize()");
    return header.recordLength;
}

bool MultiRecord::isLastRecord() const {
    checkValid("virtual bool Tavo::FRU::MultiRecord::isLastRecord()");
    return header.endOfList;
}

EventStatus MultiRecord::parseHeader(const ByteVector& data) {
    EventStatus status;
    // A header that is too short leaves no current record, but those added before remain and can
    // still be searched.
    valid = data.size() >= sizeof header;
    if (valid)
        std::memcpy(&header, data.data(), sizeof header);
    else
        status.append(Evt::unexpectedSystemError);
    return status;
}

std::size_t MultiRecord::addRecordData(const ByteVector& data) {
    checkValid("virtual size_t Tavo::FRU::MultiRecord::addRecordData(const ByteVector&)");
    records.push_back({header, data});
    return records.size();
}

std::vector<FRU_MULTI_RECORD_> MultiRecord::findAllRecordsOfType(UINT8 type) const {
    std::vector<FRU_MULTI_RECORD_> found;
    std::copy_if(records.begin(), records.end(), std::back_inserter(found),
                 [&](const FRU_MULTI_RECORD_& record) { return record.header.recordTypeId == type; });
    return found;
}

std::vector<BladeConfigMultiRecord> MultiRecord::getFRU_BladeConfigRecords() const {
    return parseBladeConfigRecords(&BladeConfigMultiRecord::parse);
}

std::vector<BladeConfigMultiRecord> MultiRecord::getFRU_BladeConfigMezzRecords() const {
    return parseBladeConfigRecords(&BladeConfigMultiRecord::parseConfig);
}

std::vector<BladeConfigMultiRecord> MultiRecord::parseBladeConfigRecords(Parse parse) const {
    std::vector<BladeConfigMultiRecord> configurations;
    // These are copies, so a parser, which takes its data by non-const reference, can't change the
    // stored records.
    for (FRU_MULTI_RECORD_& record : findAllRecordsOfType(MAKERS_RECORD)) {
        if (getMezzSubType(record) != BLADE_CONFIGURATION) continue;
        dbg::info(0) << "Starting parsing data" << std::endl;
        // Added before it is parsed, so a configuration that turns out invalid is in the result
        // too; its checkValid tells.
        configurations.emplace_back();
        (configurations.back().*parse)(record.data, record.header.recordLength);
    }
    return configurations;
}

UINT8 MultiRecord::getMezzSubType(const FRU_MULTI_RECORD_& record) const {
    MultiRecord_MEZZ_HEADER_ start;
    // Fewer than 4 bytes leave the subtype at 0, which isn't BLADE_CONFIGURATION, so
    // parseBladeConfigRecords skips such a record.
    if (record.data.size() >= sizeof start) std::memcpy(&start, record.data.data(), sizeof start);
    return start.subType;
}

void MultiRecord::checkValid(const std::string& where) const {
    if (!valid) throw err::SoftwareAssertionError(where, "no valid data available");
}

}  // namespace Tavo::FRU
