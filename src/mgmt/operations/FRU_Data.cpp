// The inventory data of boards and power supplies, read over I2C.
#include "events/Evt.h"
#include "foundation/Utility.h"
#include "mgmt/operations/I2C.h"

namespace Tavo {

namespace {

constexpr UINT8 TORVEL_PIECE_SIZE = 16;
constexpr unsigned int MAXIMUM_MULTIRECORDS = 255;

void logDump(const std::string& label, const ByteVector& bytes) {
    const std::string dump = Utility::hexdump(bytes, true, 16);
    dbg::info(0) << label << dump << std::endl;
}

typedef UINT16 (FRU::CommonHeader::*OffsetGetter)() const;

/// 0 when there is no such area, or the header can't be read.
UINT16 findArea(const std::string& name, Tavo_Operations& tavo, UINT8 bus, UINT8 address,
                OffsetGetter getOffset, EventStatus& status) {
    FRU::CommonHeader header;
    // Derived classes replace readFRU_Data alone.
    status = tavo.Tavo_Operations::getFRU_CommonHeader(bus, address, header);
    if (status.hasFailureEvents()) return 0;
    const UINT16 offset = (header.*getOffset)();
    dbg::info(0) << name << " Starting Offset: " << offset << std::endl;
    return offset;
}

struct Area {
    const char* name;
    OffsetGetter getOffset;
    bool logsLength;  // instead of the first bytes
};
constexpr Area CHASSIS = {"Chassis", &FRU::CommonHeader::getChassisInfoAreaStartingOffset, false};
constexpr Area BOARD = {"Board", &FRU::CommonHeader::getBoardAreaStartingOffset, true};
constexpr Area PRODUCT = {"Product", &FRU::CommonHeader::getProductInfoAreaStartingOffset, false};

/// The record of an absent area stays as it is.
template <typename Record>
EventStatus readArea(const Area& area, Tavo_Operations& tavo, UINT8 bus, UINT8 address,
                     const boost::shared_ptr<Record>& record) {
    const std::string name = area.name;
    const std::string operation = "Tavo_Operations::getFRU_" + name + "RecordData";
    const std::string signature =
        "virtual EventStatus Tavo::" + operation + "(UINT8, UINT8, Tavo::FRU::" + name + "InfoRecordPtr)";
    dbg::info(0) << ">>>> " << operation << std::endl;
    const EventStatus status = guardOperation(signature.c_str(), [&](EventStatus& status) {
        UINT16 offset = findArea(name, tavo, bus, address, area.getOffset, status);
        if (offset == 0) return;

        // The version, and the length in units of 8 bytes.
        ByteVector bytes;
        status = tavo.readFRU_Data(bus, address, offset, 2, bytes);
        if (status.hasFailureEvents()) return;
        const UINT16 length = static_cast<UINT16>(bytes.at(1) * 8);
        if (area.logsLength)
            dbg::info(0) << name << " Length: " << length << std::endl;
        else
            logDump(name + " Header: ", bytes);
        if (length == 0) {
            status.append(Evt::unexpectedUnderrunException);
            return;
        }
        status = tavo.readFRU_Data(bus, address, offset, static_cast<UINT16>(length - 2), bytes);
        logDump(name + " Data: ", bytes);
        if (!status.hasFailureEvents()) record->parse(bytes);
    });
    dbg::info(0) << "<<<< " << operation << std::endl;
    return status;
}

}  // namespace

EventStatus Tavo_Operations::readFRU_Data(UINT8 bus, UINT8 address, UINT16& offset, UINT16 length,
                                          ByteVector& data) {
    return readI2C_Data(bus, UINT16(address), offset, length, false, data);
}

EventStatus Tavo_Operations::readTorvelFRU_Data(UINT8 bus, UINT8 address, UINT16& offset, UINT16 length,
                                                ByteVector& data) {
    return guardOperation(
        "virtual EventStatus Tavo::Tavo_Operations::readTorvelFRU_Data(UINT8, UINT8, UINT16&, UINT16, "
        "ByteVector&)",
        [&](EventStatus& status) {
            while (length != 0) {
                const UINT8 piece = static_cast<UINT8>(std::min<UINT16>(length, TORVEL_PIECE_SIZE));
                const ByteVector bytes = transferI2C(*commandFactory, bus, address,
                                                     static_cast<UINT8>(offset), piece, false, status);
                if (status.hasFailureEvents()) return;
                data.insert(data.end(), bytes.begin(), bytes.end());
                length = static_cast<UINT16>(length - piece);
                offset = static_cast<UINT16>(offset + piece);
            }
        });
}

EventStatus Tavo_Operations::getFRU_CommonHeader(UINT8 bus, UINT8 address, FRU::CommonHeader& header) {
    return guardOperation(
        "virtual EventStatus Tavo::Tavo_Operations::getFRU_CommonHeader(UINT8, UINT8, "
        "Tavo::FRU::CommonHeader&)",
        [&](EventStatus& status) {
            const ByteVector bytes = transferI2C(*commandFactory, bus, address, UINT16(0),
                                                 static_cast<UINT8>(header.size()), false, status);
            if (status.hasFailureEvents()) return;
            logDump("Common Header: ", bytes);
            status = header.parse(bytes);
        });
}

EventStatus Tavo_Operations::getFRU_ChassisRecordData(UINT8 bus, UINT8 address,
                                                      FRU::ChassisInfoRecordPtr record) {
    return readArea(CHASSIS, *this, bus, address, record);
}

EventStatus Tavo_Operations::getFRU_BoardRecordData(UINT8 bus, UINT8 address,
                                                    FRU::BoardInfoRecordPtr record) {
    return readArea(BOARD, *this, bus, address, record);
}

EventStatus Tavo_Operations::getFRU_ProductRecordData(UINT8 bus, UINT8 address,
                                                      FRU::ProductInfoRecordPtr record) {
    return readArea(PRODUCT, *this, bus, address, record);
}

EventStatus Tavo_Operations::getFRU_MultiRecordData(UINT8 bus, UINT8 address,
                                                    FRU::MultiRecordPtr multiRecord) {
    constexpr char NAME[] = "Tavo_Operations::getFRU_MultiRecordData";
    dbg::info(0) << ">>>> " << NAME << std::endl;
    const EventStatus status = guardOperation(
        "virtual EventStatus Tavo::Tavo_Operations::getFRU_MultiRecordData(UINT8, UINT8, "
        "Tavo::FRU::MultiRecordPtr)",
        [&](EventStatus& status) {
            UINT16 offset = findArea("Multirecord", *this, bus, address,
                                     &FRU::CommonHeader::getMultiRecordAreaStartingOffset, status);
            if (offset == 0) return;

            UINT32 end = offset;
            for (unsigned int count = 0;; ++count) {
                const UINT16 headerSize = static_cast<UINT16>(multiRecord->getHeaderSize());
                end += headerSize;
                // Damaged data may never say which record is the last one.
                if (count == MAXIMUM_MULTIRECORDS || end > 0x10000) {
                    status.append(Evt::unexpectedOverrunException);
                    return;
                }
                ByteVector bytes;
                status = readFRU_Data(bus, address, offset, headerSize, bytes);
                if (status.hasFailureEvents()) return;
                logDump("Multirecord Header: ", bytes);
                status = multiRecord->parseHeader(bytes);
                if (status.hasFailureEvents()) return;

                const UINT16 size = static_cast<UINT16>(multiRecord->getRecordSize());
                end += size;
                if (end > 0x10000) {
                    status.append(Evt::unexpectedOverrunException);
                    return;
                }
                bytes.clear();
                status = readFRU_Data(bus, address, offset, size, bytes);
                logDump("Multirecord Data: ", bytes);
                if (status.hasFailureEvents()) return;
                multiRecord->addRecordData(bytes);
                if (multiRecord->isLastRecord()) return;
            }
        });
    dbg::info(0) << "<<<< " << NAME << std::endl;
    return status;
}

}  // namespace Tavo
