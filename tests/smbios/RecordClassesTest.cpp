// What single structure types do beyond the plain fields that the decoder's test covers.
#include <gtest/gtest.h>

#include "support/DebugLogRecorder.h"
#include "support/DecodedRecord.h"

namespace {

// Shortens a copy of the record and leaves its strings alone. A power supply cut to 16 bytes still
// has the two bytes of its characteristics at 14 and 15; cut to 15 it loses the second, and none
// of the properties in that word may appear. A length beyond the record's end adds zero bytes.
SMBIOS_Record cut(SMBIOS_Record record, std::size_t length) {
    record.bytes.resize(length);
    return record;
}

// Sets one byte, counted from the start of the record, where the type stands. The offset must lie
// within the record, or at() throws; with a cut record that means within what is left. Byte 7 of
// an energy pack is its device type: set to 2, the bytes behind it are read as those of a PMBus
// device, and a loadCapacity of 0x0403 turns into faultTableByte 3 and faultTableBit 4.
SMBIOS_Record change(SMBIOS_Record record, std::size_t offset, UINT8 value) {
    record.bytes.at(offset) = value;
    return record;
}

// A row gives a record, the properties its printed text must end with, and the number of events
// that decoding must leave behind.
struct Case {
    const char* name;
    SMBIOS_Record record;
    // Since the end of the text is compared, a row also proves that nothing is printed after these
    // properties. That is how the cut records show which fields were left out.
    const char* lastProperties;
    // A string number without a string normally counts as an event, as in the last row, where the
    // name isn't even printed. The firmware name is the exception: the row that sets it to 9
    // expects no event.
    std::size_t events = 0;
};

// Values are chosen so that neighbouring bits differ. In 0x1193 bits 0 to 2 are 1, 1, 0, bits 3 to
// 6 hold 2, bits 7 to 9 hold 3 and bits 10 to 13 hold 4, so the status crosses from the first byte
// into the second. The version data is joined number by number without separators or padding: 1,
// 0, 12, 255, seven zeros and 7 become "101225500000007". The two contained elements of three
// bytes each move the SKU number, whose place therefore has to be computed from their count and
// length.
const Case CASES[] = {
    {"the enclosure's SKU number stands behind the contained elements",
     EnclosureRecord{.containedElements = {{1, 2, 3}, {4, 5, 6}}, .skuNumber = "SKU"},
     "containedElementsCount: uint8 2\n"
     "containedElementsRecordLength: uint8 3\n"
     "skuNumber: string SKU\n"},
    {"a slot's device and function share a byte", SlotRecord{.bus = 9, .device = 31, .function = 6},
     "busNumber: uint8 9\n"
     "functionNumber: uint8 6\n"
     "deviceNumber: uint8 31\n"},
    {"the status of a power supply spans two bytes", cut(PowerSupplyRecord{.characteristics = 0x1193}, 16),
     "maxPowerCapacity: uint16 800\n"
     "hotReplaceable: bool 1\n"
     "present: bool 1\n"
     "unpluggedFromWall: bool 0\n"
     "dmtfInputVoltageRangeSwitching: uint8 2\n"
     "status: uint8 3\n"
     "dmtfPowerSupplyType: uint8 4\n"
     "reserved: uint8 0\n"},
    {"half a word of a power supply tells nothing", cut(PowerSupplyRecord(), 15),
     "maxPowerCapacity: uint16 800\n"},
    {"firmware versions are decimal digits",
     FirmwareVersionRecord{.versionData = {1, 0, 12, 255, 0, 0, 0, 0, 0, 0, 0, 7}, .uniqueIdentifier = 5},
     "fwDataFormat: uint8 1\n"
     "versionData: string 101225500000007\n"
     "uniqueIdentifier: uint16 5\n"},
    {"a missing firmware name isn't reported", change(cut(FirmwareVersionRecord(), 8), 6, 9),
     "fwTypeIndicator: uint16 1\n"
     "fwVersionString: string U30 v2.10\n"},
    {"the trusted module's states are parts of two bytes",
     cut(
         TrustedModuleRecord{
             .present = 3, .measuresOptionROMs = true, .disableReason = 2, .errorCondition = 15},
         6),
     "present: uint8 3\n"
     "optionROM_Measuring: uint8 1\n"
     "disableReason: uint8 2\n"
     "errorCondition: uint8 15\n"},
    {"an energy pack", EnergyPackRecord{.loadCapacity = 10000, .requestedLoad = 256},
     "deviceType: uint8 0\n"
     "torvelVersion: uint8 1\n"
     "fruAddress: uint8 162\n"
     "loadCapacity: uint16 10000\n"
     "totalRequestedLoad: uint16 256\n"
     "info: uint8 0\n"
     "reserved: uint8 0\n"},
    {"an energy pack cut within its own fields", cut(EnergyPackRecord(), 15), "deviceType: uint8 0\n"},
    {"a PMBus device", change(EnergyPackRecord{.loadCapacity = 0x0403}, 7, 2),
     "deviceType: uint8 2\n"
     "PMBUSVersion: uint8 1\n"
     "faultTableClass: uint8 162\n"
     "faultTableByte: uint8 3\n"
     "faultTableBit: uint8 4\n"},
    {"a PMBus device cut within its own fields", change(cut(EnergyPackRecord(), 11), 7, 2),
     "deviceType: uint8 2\n"},
    {"a riser", ExtensionBoardRecord(),
     "boardType: uint8 0\n"
     "riserPosition: uint8 1\n"
     "riserID: uint8 2\n"
     "riserCPLDRevision: uint8 3\n"
     "riser_Name: string Primary riser\n"},
    {"another extension board, whose name is only checked",
     change(ExtensionBoardRecord{.boardType = 2}, 8, 2), "boardType: uint8 2\n", 1},
};

TEST(RecordClassesTest, ReadsWhatIsPeculiarToAType) {
    for (const Case& row : CASES) {
        const SMBIOS_StructurePtr structure = decodeRecord(row.record);
        EXPECT_TRUE(printProperties(*structure).ends_with(row.lastProperties)) << row.name << ":\n"
                                                                               << printProperties(*structure);
        // Checked for cut records as well: fields missing at the end aren't a failure event.
        EXPECT_EQ(structure->getEventStatus().getEventCount(), row.events) << row.name;
    }
}

TEST(RecordClassesTest, AcceptsAWholeServer) {
    // One record of each type with its default values, ended by the record that closes a table.
    const SMBIOS_Record records[] = {BiosRecord(),
                                     SystemRecord(),
                                     BaseBoardRecord(),
                                     ProcessorRecord(),
                                     CacheRecord(),
                                     SlotRecord(),
                                     MemoryDeviceRecord(),
                                     PowerSupplyRecord(),
                                     ServerSystemIdRecord(),
                                     MakersProcessorRecord(),
                                     MemoryLocationRecord(),
                                     SlotDeviceRecord(),
                                     FirmwareVersionRecord(),
                                     TrustedModuleRecord(),
                                     I2C_SegmentRecord(),
                                     MakersPowerSupplyRecord(),
                                     EnergyPackRecord(),
                                     BackplaneRecord(),
                                     DriveRecord(),
                                     ExtensionBoardRecord(),
                                     EndOfTableRecord()};
    // Has to exist before the first record is decoded, so that messages about any of them are
    // caught.
    DebugLogRecorder log(dbg::Debugger::getInfoDebugStreamer());
    for (const SMBIOS_Record& record : records) {
        const SMBIOS_StructurePtr structure = decodeRecord(record);
        // The first byte of a record is its type.
        EXPECT_EQ(structure->getType(), record.bytes[0]);
        // Every string of a structure is the value of one of its fields.
        for (const std::string& text : record.strings)
            EXPECT_NE(printProperties(*structure).find(": string " + text + "\n"), std::string::npos) << text;
        EXPECT_EQ(structure->getEventStatus().getEventCount(), 0u);
        EXPECT_EQ(log.take(), "");
    }
    // 28 bytes are expected, so two zero bytes are too many. This is written to the debug log and
    // doesn't make decoding throw.
    decodeRecord(cut(MemoryLocationRecord(), 30));
    EXPECT_EQ(log.take(),
              "An SMBIOS structure length is incorrect. Type=202 SMBIOS Version=2.8 expected length=28 "
              "Actual length=30 <-- Memory Device Structure\n");
}

}  // namespace
