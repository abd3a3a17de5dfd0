// The inventory data of boards and power supplies, read over I2C.
#include "events/Evt.h"
#include "foundation/Utility.h"
#include "mgmt/operations/I2C.h"

namespace Tavo {

namespace {

constexpr UINT8 TORVEL_PIECE_SIZE = 16;
constexpr unsigned int MAXIMUM_MULTIRECORDS = 255;

void logDump(const char* label, const ByteVector& bytes) {
    const std::string dump = Utility::hexdump(bytes, true, 16);
    dbg::info(0) << label << dump << std::endl;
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

/// An area begins with its version and its length in units of 8 bytes.
EventStatus Tavo_Operations::readFRU_Area(const AreaTexts& texts, UINT8 bus, UINT8 address,
                                          UINT16 (FRU::CommonHeader::*getOffset)() const,
                                          const boost::function<void(const ByteVector&)>& parse) {
    dbg::info(0) << ">>>> " << texts.name << std::endl;
    const EventStatus status = guardOperation(texts.signature, [&](EventStatus& status) {
        FRU::CommonHeader header;
        status = getFRU_CommonHeader(bus, address, header);
        if (status.hasFailureEvents()) return;
        UINT16 offset = (header.*getOffset)();
        dbg::info(0) << texts.offsetLabel << offset << std::endl;
        if (offset == 0) return;

        ByteVector area;
        status = readFRU_Data(bus, address, offset, 2, area);
        if (status.hasFailureEvents()) return;
        const UINT16 length = static_cast<UINT16>(area.at(1) * 8);
        if (texts.lengthLabel) dbg::info(0) << texts.lengthLabel << length << std::endl;
        if (texts.headerLabel) logDump(texts.headerLabel, area);
        if (length == 0) {
            status.append(Evt::unexpectedUnderrunException);
            return;
        }
        status = readFRU_Data(bus, address, offset, static_cast<UINT16>(length - 2), area);
        logDump(texts.dataLabel, area);
        if (!status.hasFailureEvents()) parse(area);
    });
    dbg::info(0) << "<<<< " << texts.name << std::endl;
    return status;
}

EventStatus Tavo_Operations::getFRU_ChassisRecordData(UINT8 bus, UINT8 address,
                                                      FRU::ChassisInfoRecordPtr record) {
    return readFRU_Area({"Tavo_Operations::getFRU_ChassisRecordData",
                         "virtual EventStatus Tavo::Tavo_Operations::getFRU_ChassisRecordData(UINT8, UINT8, "
                         "Tavo::FRU::ChassisInfoRecordPtr)",
                         "Chassis Starting Offset: ", nullptr, "Chassis Header: ", "Chassis Data: "},
                        bus, address, &FRU::CommonHeader::getChassisInfoAreaStartingOffset,
                        [&](const ByteVector& area) { record->parse(area); });
}

EventStatus Tavo_Operations::getFRU_BoardRecordData(UINT8 bus, UINT8 address,
                                                    FRU::BoardInfoRecordPtr record) {
    return readFRU_Area({"Tavo_Operations::getFRU_BoardRecordData",
                         "virtual EventStatus Tavo::Tavo_Operations::getFRU_BoardRecordData(UINT8, UINT8, "
                         "Tavo::FRU::BoardInfoRecordPtr)",
                         "Board Starting Offset: ", "Board Length: ", nullptr, "Board Data: "},
                        bus, address, &FRU::CommonHeader::getBoardAreaStartingOffset,
                        [&](const ByteVector& area) { record->parse(area); });
}

EventStatus Tavo_Operations::getFRU_ProductRecordData(UINT8 bus, UINT8 address,
                                                      FRU::ProductInfoRecordPtr record) {
    return readFRU_Area({"Tavo_Operations::getFRU_ProductRecordData",
                         "virtual EventStatus Tavo::Tavo_Operations::getFRU_ProductRecordData(UINT8, UINT8, "
                         "Tavo::FRU::ProductInfoRecordPtr)",
                         "Product Starting Offset: ", nullptr, "Product Header: ", "Product Data: "},
                        bus, address, &FRU::CommonHeader::getProductInfoAreaStartingOffset,
                        [&](const ByteVector& area) { record->parse(area); });
}

EventStatus Tavo_Operations::getFRU_MultiRecordData(UINT8 bus, UINT8 address,
                                                    FRU::MultiRecordPtr multiRecord) {
    constexpr char NAME[] = "Tavo_Operations::getFRU_MultiRecordData";
    dbg::info(0) << ">>>> " << NAME << std::endl;
    const EventStatus status = guardOperation(
        "virtual EventStatus Tavo::Tavo_Operations::getFRU_MultiRecordData(UINT8, UINT8, "
        "Tavo::FRU::MultiRecordPtr)",
        [&](EventStatus& status) {
            FRU::CommonHeader header;
            status = getFRU_CommonHeader(bus, address, header);
            if (status.hasFailureEvents()) return;
            UINT16 offset = header.getMultiRecordAreaStartingOffset();
            dbg::info(0) << "Multirecord Starting Offset: " << offset << std::endl;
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
