/*
 * Checks the properties that are derived from SMBIOS records, for single packages and for the
 * subsystem of all packages. A test fills the table of a ProcessorProperties object and then asks
 * for a property by name, which builds the factory and follows the package's handle to its record.
 * The cases cover formatting, records that are absent or unsuitable, and requests that are
 * refused.
 */
#include <gtest/gtest.h>

#include "events/Errors.h"
#include "events/Msg.h"
#include "hwaccess/cpu/discovery/ProcessorPackageInformationFinder.h"
#include "hwaccess/cpu/discovery/ProcessorProperties.h"
#include "model/DevicePropertyNames.h"

namespace cpu {
namespace {

namespace Names = DevicePropertyNames;

TEST(RecordPropertiesTest, FieldsAreWrittenForPeople) {
    struct Case {
        const char* name;
        PropertyName property;
        ProcessorRecord record;
        std::string value;
    };
    const std::string none = Property::NOT_AVAILABLE;
    // The signature is the lower half of processorID, 0x000306F2, and the stepping its last four
    // bits, so 0xF gives 15. A path in parentheses wins over the socket's number, which otherwise
    // loses its leading zeros: 08 becomes 8, but 00 stays 0. The field family2 counts only when
    // family is 254.
    const Case cases[] = {
        {"Gigahertz", Names::CONFIGURED_CURRENT_SPEED, {.currentSpeed = 2400}, "2.40 GHz"},
        {"Limit", Names::CONFIGURED_MAXIMUM_SPEED, {.maxSpeed = 999}, "999.00 MHz"},
        {"NoClock", Names::EXTERNAL_CLOCK_SPEED, {.externalClock = 0}, "0.00 Hz"},
        {"Socket", Names::SOCKET_DESIGNATION, {.socketDesignation = " Proc 1"}, " Proc 1"},
        {"NoText", Names::SERIAL_NUMBER, {.serialNumber = ""}, none},
        {"Signature", Names::CPUID, {.processorID = 0xBFEBFBFF000306F2}, "0x306f2"},
        {"Stepping", Names::STEPPING_ID, {.processorID = 0xBFEBFBFF000306FF}, "15"},
        {"NumberedSocket", Names::HARDWARE_PATH, {.socketDesignation = "CPU 08"}, "cpusocket-1/1/8"},
        {"Zero", Names::HARDWARE_PATH, {.socketDesignation = "CPU 00"}, "cpusocket-1/1/0"},
        {"Path", Names::HARDWARE_PATH, {.socketDesignation = "Proc 1 (1/2/3A)"}, "cpusocket-1/2/3A"},
        {"NoNumber", Names::HARDWARE_PATH, {.socketDesignation = "Socket"}, none},
        {"Family", Names::FAMILY, {.family = 198, .family2 = 257}, "Intel(R) Core i7"},
        {"Family2", Names::FAMILY, {.family = 254, .family2 = 257}, "ARMv8"},
        {"UnknownFamily", Names::FAMILY, {.family = 254, .family2 = 501}, "Processor Family reserved"},
    };
    for (const Case& row : cases) {
        // The factory takes the table on its first call, so each row needs an object of its own.
        ProcessorProperties processor;
        processor.table.add(row.record);
        EXPECT_EQ(processor.get(row.property), row.value) << row.name;
    }
}

TEST(RecordPropertiesTest, WhatTheTableLacksIsNotAvailable) {
    const PropertyName fields[] = {
        Names::CONFIGURED_CURRENT_SPEED,
        Names::CONFIGURED_MAXIMUM_SPEED,
        Names::EXTERNAL_CLOCK_SPEED,
        Names::SOCKET_DESIGNATION,
        Names::SERIAL_NUMBER,
        Names::CPUID,
        Names::STEPPING_ID,
        Names::HARDWARE_PATH,
        Names::FAMILY,
        Names::PROCESSOR_UUID,
        Names::L2_CACHE_SIZE,
    };
    // None of these leads to a processor record: 0xFFFF stands for no record, 0x1000 is the cache
    // record and 0x2000 is not in the table.
    for (const UINT16 handle : {0xFFFF, 0x1000, 0x2000}) {
        ProcessorProperties processor;
        processor.table.add(CacheRecord());
        // Has the same 0xFFFF as the first package, but must not be taken for its record.
        processor.table.add(MakersProcessorRecord{.type4Handle = 0xFFFF});
        processor.package = ProcessorPackageHandle(0, handle, {0});
        for (const PropertyName& name : fields) {
            const Property property = processor.getProperty(name);
            EXPECT_EQ(property.getValue(), Property::NOT_AVAILABLE) << name.getFormattedName() << handle;
            EXPECT_EQ(property.getEventStatus().getEventCount(), 0u);
        }
    }
}

TEST(RecordPropertiesTest, TheUUID_ComesFromTheMakersRecordOfThePackage) {
    ProcessorProperties processor;
    processor.table.add(ProcessorRecord());
    processor.table.add(MakersProcessorRecord{.type4Handle = 0x2000, .processorUUID = 1});
    SMBIOS_Record tooShort = MakersProcessorRecord{.type4Handle = 0x1000};
    // This record names the right package but is cut to 16 bytes, so the search must go on to the
    // next one.
    tooShort.bytes.resize(16);
    processor.table.add(tooShort);
    processor.table.add(MakersProcessorRecord{.type4Handle = 0x1000, .processorUUID = 0xABCDEF});
    EXPECT_EQ(processor.get(Names::PROCESSOR_UUID), "ABCDEF");
}

TEST(RecordPropertiesTest, CacheSizesAreForPeopleInPackagesAndForTestsInTheSubsystem) {
    struct Case {
        const char* name;
        CacheRecord cache;
        std::string size;
        std::string systemSize;
    };
    const std::string none = Property::NOT_AVAILABLE;
    // The highest bit of installedSize selects units of 64 kB: 0x140 = 320 units are 20 MB. The
    // largest value is 32767 units, 2147418112 bytes, which is rounded to 2 GB for people. A size
    // of 0 is a value, but a disabled cache has none.
    const Case cases[] = {
        {"Kilobytes", {.installedSize = 32}, "32 kB", "32768"},
        {"Units64kB", {.installedSize = 0x8000 | 0x140}, "20 MB", "20971520"},
        {"Largest", {.installedSize = 0xFFFF}, "2 GB", "2147418112"},
        {"Empty", {.installedSize = 0}, "0 bytes", "0"},
        {"Disabled", {.enabled = false}, none, none},
    };
    for (const Case& row : cases) {
        ProcessorProperties processor;
        // The next record gets handle 0x1001, so the cache must be added directly after the
        // processor.
        processor.table.add(ProcessorRecord{.l3_CacheHandle = 0x1001});
        processor.table.add(row.cache);
        EXPECT_EQ(processor.get(Names::L3_CACHE_SIZE), row.size) << row.name;
        EXPECT_EQ(processor.getOfSubsystem(Names::SYSTEM_L3_CACHE_SIZE), row.systemSize) << row.name;
        EXPECT_EQ(processor.get(Names::L1_CACHE_SIZE), none) << row.name;
    }
}

TEST(RecordPropertiesTest, AServerWithoutAnIdentifierIsAPexa100) {
    ProcessorProperties tavo, pexa;
    tavo.table.add(ServerSystemIdRecord{.serverSystemId = "SERVER0123"});
    pexa.table.add(ServerSystemIdRecord{.serverSystemId = "SERVER0000"});
    EXPECT_EQ(tavo.get(Names::IS_Pexa100), tavo.stringifier.getString(Msg::no));
    EXPECT_EQ(pexa.getOfSubsystem(Names::IS_Pexa100), pexa.stringifier.getString(Msg::yes));
}

TEST(RecordPropertiesTest, TheFinderNamesTheSocketOfALogicalProcessor) {
    SMBIOS_TableBuilder table;
    table.add(ProcessorRecord{.socketDesignation = "Proc 7"});
    table.add(CacheRecord());
    ProcessorPackageInformationFinderImpl finder(boost::make_shared<FakeSMBIOS_Operations>(table),
                                                 {{0, 0x1000, {0}}, {1, 0x1001, {1}}, {2, 0xFFFF, {2}}});
    EXPECT_EQ(finder.getLogicalProcessorSlotDesignation(0), "Proc 7");
    // Processor 1 leads to a cache record, 2 to no record, and 3 is in no package.
    for (const UINT64 unknown : {1, 2, 3}) EXPECT_EQ(finder.getLogicalProcessorSlotDesignation(unknown), "");
}

TEST(RecordPropertiesTest, PackagesAndTheSubsystemHavePropertiesOfTheirOwn) {
    ProcessorProperties processor;
    // A property that a kind of device lacks is answered with UNSUPPORTED and 0, not with an
    // exception.
    EXPECT_EQ(processor.getProperty(Names::PROCESSOR_PACKAGE_HANDLES), Property("UNSUPPORTED", "0"));
    EXPECT_EQ(processor.getOfSubsystem(Names::MODEL), "0");
    EXPECT_EQ(processor.get(Names::SUPPORTS_POWER_CAPPING), "No");
    EXPECT_EQ(processor.get(Names::PACKAGE_ID), "1");
    EXPECT_EQ(processor.get(Names::LOGICAL_PROCESSOR_SET), "4 5 6 7");
    // The same handle is written in hexadecimal here and in decimal in the list below.
    EXPECT_EQ(processor.get(Names::SMBIOS_STRUCTURE_HANDLE), "1000h");
    EXPECT_EQ(processor.getOfSubsystem(Names::PROCESSOR_PACKAGE_HANDLES), "{1 4096 4 5 6 7}{2 65535 8}");

    // The subsystem answers this name when it has packages, so it is the empty list that is
    // refused. A package without processors is refused likewise.
    EXPECT_THROW(processor.getFactory().createForProcessorSubsystem(Names::IS_Pexa100, {}),
                 err::SoftwareAssertionError);
    EXPECT_THROW(
        processor.getFactory().createForProcessorPackage(Names::PACKAGE_ID, ProcessorPackageHandle()),
        err::SoftwareAssertionError);
}

}  // namespace
}  // namespace cpu
