#include "smbios/SMBIOS_Table.h"

#include <gtest/gtest.h>

#include "events/Evt.h"
#include "events/Msg.h"
#include "smbios/CacheInformation.h"
#include "smbios/ProcessorInformation.h"
#include "support/DebugLogRecorder.h"
#include "support/DecodedRecord.h"

namespace {

std::vector<Event> problem(const UserMessage& detail) {
    return {Evt::problemReadingSMBIOS + detail};
}

TEST(SMBIOS_TableTest, FindsStructuresByClassAndHandle) {
    SMBIOS_TableBuilder builder;
    const UINT16 cacheHandle = builder.add(CacheRecord());
    const UINT16 first = builder.add(ProcessorRecord());
    const UINT16 second = builder.add(ProcessorRecord());
    builder.add(EndOfTableRecord());
    const SMBIOS_Table table(builder.getTable(), 3, 10);

    EXPECT_EQ(std::string(table.getSMBIOS_Version()), "3.10");
    EXPECT_EQ(table.size(), 4u);
    EXPECT_EQ(table.getEventStatus().getEventCount(), 0u);
    EXPECT_EQ(table.getServerSystemId(), "");

    const std::vector<ProcessorInformation> processors = table.findStructuresOfType<ProcessorInformation>();
    ASSERT_EQ(processors.size(), 2u);
    EXPECT_EQ(processors[0].getHandle(), first);
    EXPECT_EQ(processors[1].getHandle(), second);
    const Optional<ProcessorInformation> found = table.findFirstStructureOfType<ProcessorInformation>();
    ASSERT_TRUE(found.valid());
    EXPECT_EQ(found.get().getHandle(), first);

    DebugLogRecorder log(dbg::Debugger::getErrDebugStreamer());
    EXPECT_TRUE(table.findStructureTypeByHandle<ProcessorInformation>(second).valid());
    EXPECT_FALSE(table.findStructureTypeByHandle<ProcessorInformation>(0xFFFF).valid());
    EXPECT_EQ(log.take(), "");
    EXPECT_FALSE(table.findStructureTypeByHandle<ProcessorInformation>(cacheHandle).valid());
    EXPECT_EQ(
        log.take(),
        "Found SMBIOS structure with specified handle, but incorrect type. handle: 1000, expected type: "
        "ProcessorInformation, actual type: CacheInformation\n");
}

TEST(SMBIOS_TableTest, KeepsStructuresOfOtherTypesAsText) {
    const ByteVector bytes = {0x80, 5, 0x34, 0x12, 0xAB, 'a', 'b', 'c', 0, 'd', 'e', 0, 0};
    const SMBIOS_Table table(bytes, 2, 8);
    ASSERT_EQ(table.size(), 1u);
    const SMBIOS_Structure& structure = **table.begin();
    EXPECT_EQ(structure.getType(), 0x80);
    EXPECT_EQ(structure.getHandle(), 0x1234);
    EXPECT_EQ(printProperties(structure),
              "formattedArea: string 80 05 34 12 AB\nstring1: string abc\nstring2: string de\n");
}

struct DamagedCase {
    const char* name;
    ByteVector tail;  // behind one sound structure
    UserMessage detail;
};

const DamagedCase DAMAGED_CASES[] = {
    {"less than a header", {4, 4, 0}, Msg::notEnoughBytesForSMBIOS_Header},
    {"no room for strings", {4, 5, 0, 0, 0, 0}, Msg::notEnoughBytesForStructureFormattedArea % UINT8(5)},
    {"strings without an end", {4, 4, 0, 0, 'a', 0, 'b', 0}, Msg::missingTwoNULL_Bytes},
    {"zeros behind the last structure",
     {0, 0, 0, 0},
     Msg::status % "SMBIOS_StructureFactory::createStructure(): empty formatted area"},
    {"length within the header",
     {4, 2, 0, 0, 0, 0},
     Msg::status %
         "SMBIOS_Structure::checkForValidArguments(): formatted area insufficient size to contain header"},
};

TEST(SMBIOS_TableTest, KeepsWhatStandsBeforeTheDamage) {
    EXPECT_EQ(SMBIOS_Table(ByteVector(), 2, 8).getEventStatus().getAllEvents(),
              problem(Msg::emptyRawSMBIOS_Contents));
    for (const DamagedCase& row : DAMAGED_CASES) {
        SCOPED_TRACE(row.name);
        SMBIOS_TableBuilder builder;
        builder.add(CacheRecord());
        ByteVector bytes = builder.getTable();
        bytes.insert(bytes.end(), row.tail.begin(), row.tail.end());
        const SMBIOS_Table table(bytes, 2, 8);
        EXPECT_EQ(table.size(), 1u);
        EXPECT_EQ(table.getEventStatus().getAllEvents(), problem(row.detail));
    }
}

TEST(SMBIOS_TableTest, ReportsEveryCutButThoseBetweenStructures) {
    SMBIOS_TableBuilder builder;
    std::set<std::size_t> ends;
    const SMBIOS_Record records[] = {SystemRecord(), ProcessorRecord(), CacheRecord(), EndOfTableRecord()};
    for (const SMBIOS_Record& record : records) {
        builder.add(record);
        ends.insert(builder.getTable().size());
    }
    const ByteVector whole = builder.getTable();
    for (std::size_t length = 0; length <= whole.size(); ++length) {
        const SMBIOS_Table table(ByteVector(whole.begin(), whole.begin() + length), 2, 8);
        EXPECT_EQ(table.getEventStatus().getEventCount(), ends.count(length) ? 0u : 1u) << length;
        EXPECT_EQ(table.size(), std::distance(ends.begin(), ends.upper_bound(length))) << length;
    }
}

}  // namespace
