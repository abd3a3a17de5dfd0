#include "smbios/RecordDecoder.h"

#include <gtest/gtest.h>

#include "events/Evt.h"
#include "events/Msg.h"
#include "smbios/ProcessorInformation.h"
#include "support/DebugLogRecorder.h"
#include "support/DecodedRecord.h"
#include "support/MessageOf.h"

namespace {

struct LengthCase {
    std::size_t length;
    UINT8 minorVersion;
    std::size_t properties;
    const char* lastProperty;
    const char* log;
};

// The version decides what is logged, the length alone what is read.
const LengthCase LENGTH_CASES[] = {
    {26, 0, 13, "processorUpgrade", ""},
    {39, 5, 22, "threadCount",
     "An SMBIOS structure length is incorrect. 4\t2.5expected length=40actual length=39\n"},
    {40, 5, 23, "is64_BitCapable", ""},
    {41, 5, 23, "is64_BitCapable",
     "An SMBIOS structure length is incorrect. 4\t2.5expected length=40actual length=41\n"},
    {42, 10, 24, "processorFamily2", ""},
    {48, 6, 24, "processorFamily2",
     "An SMBIOS structure length is incorrect. 4\t2.6expected length=42actual length=48\n"},
};

TEST(RecordDecoderTest, ReadsTheFieldsThatFitWhole) {
    DebugLogRecorder log(dbg::Debugger::getInfoDebugStreamer());
    for (const LengthCase& row : LENGTH_CASES) {
        SCOPED_TRACE(row.length);
        SMBIOS_Record record = ProcessorRecord();
        record.bytes.resize(row.length);
        const SMBIOS_StructurePtr structure = decodeRecord(record, row.minorVersion);
        ASSERT_EQ(structure->size(), row.properties);
        EXPECT_EQ((structure->end() - 1)->getName(), row.lastProperty);
        EXPECT_EQ(log.take(), row.log);
    }
}

TEST(RecordDecoderTest, ReportsStringNumbersWithoutAString) {
    SMBIOS_Record record = ProcessorRecord{.manufacturer = ""};
    ASSERT_EQ(record.strings.size(), 5u);
    record.bytes[4] = 6;
    record.bytes[16] = 255;
    record.bytes[32] = 5;
    const SMBIOS_StructurePtr structure = decodeRecord(record);

    const ProcessorInformation& processor = dynamic_cast<const ProcessorInformation&>(*structure);
    EXPECT_FALSE(processor.getSocketDesignation().valid());
    EXPECT_FALSE(processor.getProcessorManufacturer().valid());
    EXPECT_FALSE(processor.getProcessorVersion().valid());
    const Optional<std::string> serialNumber = processor.getSerialNumber();
    ASSERT_TRUE(serialNumber.valid());
    EXPECT_EQ(serialNumber.get(), "PART-1");

    const auto eventFor = [](const char* property) {
        return Evt::invalidSMBIOS_StringReference +
               Msg::invalidSMBIOS_StringReferenceDetails % UINT8(4) % "2.8" % property;
    };
    EXPECT_EQ(structure->getEventStatus().getAllEvents(),
              (std::vector<Event>{eventFor("socketDesignation"), eventFor("processorVersion")}));
}

struct RefusedCase {
    ByteVector formattedArea;
    std::vector<std::string> strings;
    const char* reason;
};

const RefusedCase REFUSED_CASES[] = {
    {{4, 3, 0},
     {},
     "SMBIOS_Structure::checkForValidArguments(): formatted area insufficient size to contain header"},
    {{4, 5, 0, 0}, {}, "SMBIOS_Structure::checkForValidArguments(): incorrect length specified in header"},
    {{4, 4, 0, 0},
     {"a", ""},
     "SMBIOS_Structure::checkForValidArguments(): one or more empty strings found in string list"},
    {{7, 4, 0, 0}, {}, "ProcessorInformation::verifyInputParameters(): incorrect type specified in header"},
};

TEST(RecordDecoderTest, RefusesMalformedRecords) {
    for (const RefusedCase& row : REFUSED_CASES)
        EXPECT_EQ(messageOf<std::invalid_argument>(
                      [&] { ProcessorInformation(row.formattedArea, row.strings, "2.8"); }),
                  row.reason);
}

TEST(SMBIOS_PropertyTest, RefusesNamesThatAreNoIdentifiers) {
    for (const char* const name : {"", "1st", "a-b", "a "})
        EXPECT_THROW(SMBIOS_Property(name, UINT8(0)), std::invalid_argument) << name;
}

}  // namespace
