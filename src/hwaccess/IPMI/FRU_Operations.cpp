// The inventory data of replaceable units (FRUs): where they are, and what they say.
#include <algorithm>
#include <iterator>

#include "events/Evt.h"
#include "foundation/Utility.h"
#include "hwaccess/IPMI/CallConventions.h"
#include "hwaccess/IPMI/IPMI_Operations.h"

namespace IPMI {

namespace {

constexpr UINT8 FRU_DEVICE_BUSY = 0x81;
constexpr unsigned int MAXIMUM_ATTEMPTS = 4;
constexpr unsigned int PAUSE = 1000;  // milliseconds

constexpr std::size_t MAXIMUM_READ_COUNT = sizeof ReadFRU_Response::data;
constexpr std::size_t INVENTORY_END = 0x10000;  // offsets have 16 bits
constexpr unsigned int MAXIMUM_MULTI_RECORDS = 255;

/// Asks a busy device again. Only the last attempt is reported.
EventStatus executeWhenReady(Command& command, const TimeOperations& timeOperations) {
    for (unsigned int attempt = 1;; ++attempt) {
        const EventStatus status = command.execute();
        if (command.getCompletionCode() != FRU_DEVICE_BUSY || attempt == MAXIMUM_ATTEMPTS) return status;
        timeOperations.sleepMilliseconds(PAUSE);
    }
}

void logDump(const std::string& name, const ByteVector& bytes) {
    dbg::info(0) << name << ": " << Utility::hexdump(bytes, true, 16) << std::endl;
}

/// One device's inventory data, of which each reading has to be whole: after a gap, nothing would be in
/// place.
class Inventory {
public:
    Inventory(IPMI_Operations& operations, UINT8 fruDeviceID)
        : operations(operations), fruDeviceID(fruDeviceID) {}

    /// Up to 32 bytes. Throws err::FirmwareError when the device gives another number of them.
    EventStatus read(std::size_t offset, std::size_t count, ByteVector& bytes) const {
        EventStatus status;
        if (offset + count > INVENTORY_END) {
            status.append(Evt::unexpectedOverrunException);
            return status;
        }
        status.append(
            operations.readFRU(fruDeviceID, static_cast<UINT16>(offset), static_cast<UINT8>(count), bytes));
        if (!status.hasFailureEvents() && bytes.size() != count)
            throw err::FirmwareError(
                "virtual EventStatus IPMI::IPMI_Operations::readFRU(UINT8, UINT16, UINT8, ByteVector&)",
                "FRU device " + std::to_string(fruDeviceID) + " returned " + std::to_string(bytes.size()) +
                    " of " + std::to_string(count) + " bytes");
        return status;
    }

    /// Any number of bytes. After a failure, `bytes` holds those before it.
    EventStatus readAll(const std::string& subject, std::size_t offset, std::size_t size,
                        ByteVector& bytes) const {
        EventStatus status;
        for (unsigned int call = 0; bytes.size() < size; ++call) {
            const std::size_t count = std::min(size - bytes.size(), MAXIMUM_READ_COUNT);
            ByteVector piece;
            status.append(read(offset + bytes.size(), count, piece));
            if (status.hasFailureEvents()) {
                dbg::info(0) << Utility::formatText(
                                    "Failed to collect %s data at call #%d fruID:%x offset:%x readCount:%x",
                                    subject, call, int(fruDeviceID), offset + bytes.size(), count)
                             << std::endl;
                break;
            }
            bytes.insert(bytes.end(), piece.begin(), piece.end());
        }
        return status;
    }

private:
    IPMI_Operations& operations;
    const UINT8 fruDeviceID;
};

struct InfoArea {
    const char* name;
    const char* subject;
    UINT16 (Tavo::FRU::CommonHeader::*getOffset)() const;
};
constexpr InfoArea CHASSIS = {"Chassis", "chassis",
                              &Tavo::FRU::CommonHeader::getChassisInfoAreaStartingOffset};
constexpr InfoArea BOARD = {"Board", "board", &Tavo::FRU::CommonHeader::getBoardAreaStartingOffset};
constexpr InfoArea PRODUCT = {"Product", "product",
                              &Tavo::FRU::CommonHeader::getProductInfoAreaStartingOffset};

/// The bytes of an area; none, without a failure, when the device doesn't have it.
EventStatus readInfoArea(IPMI_Operations& operations, UINT8 fruDeviceID, const InfoArea& area,
                         ByteVector& bytes) {
    const std::string name = area.name;
    const Inventory inventory(operations, fruDeviceID);
    Tavo::FRU::CommonHeader header;
    EventStatus status = operations.getFRU_CommonHeader(fruDeviceID, header);
    if (status.hasFailureEvents()) return status;
    const UINT16 offset = (header.*area.getOffset)();
    dbg::info(0) << name << " Starting Offset: " << offset << std::endl;
    if (offset == 0) return status;

    ByteVector areaHeader;  // the format version and the length
    status.append(inventory.read(offset, 2, areaHeader));
    if (status.hasFailureEvents()) return status;
    logDump(name + " Header", areaHeader);
    const std::size_t size = areaHeader[1] * 8u;
    if (size == 0) status.append(Evt::unexpectedUnderrunException);
    status.append(inventory.readAll(area.subject, offset, size, bytes));
    if (!status.hasFailureEvents()) logDump(name + " Data", bytes);
    return status;
}

template <typename Record>
EventStatus readInfoRecord(IPMI_Operations& operations, UINT8 fruDeviceID, const InfoArea& area,
                           const boost::shared_ptr<Record>& record) {
    const std::string name = area.name;
    return runOperation("getFRU_" + name + "RecordData", "UINT8, Tavo::FRU::" + name + "InfoRecordPtr",
                        [&](EventStatus& status) {
                            ByteVector bytes;
                            status.append(readInfoArea(operations, fruDeviceID, area, bytes));
                            if (!status.hasFailureEvents() && !bytes.empty()) record->parse(bytes);
                        });
}

}  // namespace

EventStatus IPMI_Operations::getFruInventoryArea(UINT8 fruDeviceID) {
    return runOperation(
        "getFruInventoryArea", "UINT8",
        [&](EventStatus& status) {
            const auto command =
                commandFactory->createGetFRU_InventoryAreaInfo_Command(transport, fruDeviceID);
            status.append(executeWhenReady(*command, *timeOperations));
        },
        " : fruID=" + std::to_string(fruDeviceID));
}

EventStatus IPMI_Operations::readFRU(UINT8 fruDeviceID, UINT16 offset, UINT8 count, ByteVector& data) {
    return runOperation(
        "readFRU", "UINT8, UINT16, UINT8, ByteVector&",
        [&](EventStatus& status) {
            const UINT8 readCount = std::min<UINT8>(count, MAXIMUM_READ_COUNT);
            const ReadFRU_CommandPtr command =
                commandFactory->createReadFRU_Command(transport, fruDeviceID, offset, readCount);
            status.append(executeWhenReady(*command, *timeOperations));
            if (status.hasFailureEvents()) return;
            ByteVector response;
            command->getReadFru_DataBuffer(response);
            const std::size_t countReturned = std::min<std::size_t>(response[1], MAXIMUM_READ_COUNT);
            data.assign(&response[2], &response[2] + countReturned);
        },
        Utility::formatText(" : fruID=%d Offset= %d count= %d", int(fruDeviceID), offset, int(count)));
}

EventStatus IPMI_Operations::getFruDeviceLocatorRecords(FRUDeviceLocatorRecords& records) {
    return runOperation("getFruDeviceLocatorRecords", "IPMI::FRUDeviceLocatorRecords&",
                        [&](EventStatus& status) { status.append(findSensorDeviceRecordsFruType(records)); });
}

EventStatus IPMI_Operations::findSensorDeviceRecordsFruType(FRUDeviceLocatorRecords& records) {
    constexpr char SIGNATURE[] =
        "EventStatus IPMI::IPMI_Operations::findSensorDeviceRecordsFruType(IPMI::FRUDeviceLocatorRecords&)";
    dbg::info(0) << ">>>> IPMI::IPMI_Operations::findSensorDeviceRecordsFruType : sensorType="
                 << FRU_DEVICE_RECORD_TYPE << std::endl;
    const EventStatus status = walkSDR_Records<FRUDeviceLocatorRecord>(
        [&](UINT16 recordID, FRUDeviceLocatorRecord& record) { return getSDR_Record(recordID, record); },
        [&](const FRUDeviceLocatorRecord& record) {
            if (record.recordType != FRU_DEVICE_RECORD_TYPE) return;
            const std::size_t length = record.deviceID_StringTypeLength & 0x1F;
            const std::string name(
                record.deviceID_String,
                record.deviceID_String + std::min(length, std::size(record.deviceID_String)));
            dbg::info(0) << SIGNATURE << "Found record for " << record.fruDeviceID << " : " << name
                         << std::endl;
            records.push_back(record);
        });
    dbg::info(0) << SIGNATURE << "Result: size=" << records.size() << std::endl;
    return status;
}

EventStatus IPMI_Operations::getFRU_CommonHeader(UINT8 fruDeviceID, Tavo::FRU::CommonHeader& header) {
    return runOperation("getFRU_CommonHeader", "UINT8, Tavo::FRU::CommonHeader&", [&](EventStatus& status) {
        ByteVector bytes;
        status.append(Inventory(*this, fruDeviceID).read(0, header.size(), bytes));
        if (status.hasFailureEvents()) return;
        logDump("Common Header", bytes);
        status.append(header.parse(bytes));
    });
}

EventStatus IPMI_Operations::getFRU_MultiRecordData(UINT8 fruDeviceID, Tavo::FRU::MultiRecordPtr records) {
    return runOperation("getFRU_MultiRecordData", "UINT8, Tavo::FRU::MultiRecordPtr",
                        [&](EventStatus& status) {
                            const Inventory inventory(*this, fruDeviceID);
                            Tavo::FRU::CommonHeader header;
                            status.append(getFRU_CommonHeader(fruDeviceID, header));
                            if (status.hasFailureEvents()) return;
                            std::size_t offset = header.getMultiRecordAreaStartingOffset();
                            dbg::info(0) << "Multi Records Starting Offset: " << offset << std::endl;
                            bool isLast = offset == 0;
                            for (unsigned int count = 0; !isLast && !status.hasFailureEvents(); ++count) {
                                if (count == MAXIMUM_MULTI_RECORDS) {
                                    status.append(Evt::unexpectedOverrunException);
                                    return;
                                }
                                ByteVector recordHeader;
                                status.append(inventory.read(offset, records->getHeaderSize(), recordHeader));
                                if (status.hasFailureEvents()) return;
                                if (count == 0) logDump("Multirecord Header", recordHeader);
                                status.append(records->parseHeader(recordHeader));
                                if (status.hasFailureEvents()) return;

                                const UINT16 size = records->getRecordSize();
                                isLast = records->isLastRecord();
                                dbg::info(0) << "multirecord size " << size << std::endl;
                                dbg::info(0) << "Last Record? (" << isLast << ")" << std::endl;
                                offset += recordHeader.size();
                                ByteVector data;
                                status.append(inventory.readAll("multiRecord", offset, size, data));
                                if (!data.empty()) records->addRecordData(data);
                                offset += size;
                            }
                        });
}

EventStatus IPMI_Operations::getFRU_ChassisRecordData(UINT8 fruDeviceID,
                                                      Tavo::FRU::ChassisInfoRecordPtr record) {
    return readInfoRecord(*this, fruDeviceID, CHASSIS, record);
}

EventStatus IPMI_Operations::getFRU_BoardRecordData(UINT8 fruDeviceID, Tavo::FRU::BoardInfoRecordPtr record) {
    return readInfoRecord(*this, fruDeviceID, BOARD, record);
}

EventStatus IPMI_Operations::getFRU_ProductRecordData(UINT8 fruDeviceID,
                                                      Tavo::FRU::ProductInfoRecordPtr record) {
    return readInfoRecord(*this, fruDeviceID, PRODUCT, record);
}

}  // namespace IPMI
