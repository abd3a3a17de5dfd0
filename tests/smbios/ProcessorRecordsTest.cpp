/*
 * Decodes processor, cache and maker's processor records and compares the full text of their
 * properties. Each test names only the fields it cares about; the rest come from the defaults of
 * the record types. The text is compared as a whole, so a property that is added, renamed or moved
 * changes the expected result. The last test uses the typed getters instead and looks a structure
 * up by its handle in a built table.
 */
#include <gtest/gtest.h>

#include "smbios/CacheInformation.h"
#include "smbios/ProcessorInformation.h"
#include "support/DecodedRecord.h"

namespace {

TEST(ProcessorRecordsTest, ReadsEveryFieldOfAProcessor) {
    // The bytes of processorID all differ, so a wrong byte order or offset would show. Handles are
    // printed in hexadecimal, so 0x0701 reads "0701", while other numbers are decimal: family2
    // 0x0102 reads 258. The handle of the third cache isn't set and keeps FFFF, which in SMBIOS
    // stands for no cache.
    const SMBIOS_StructurePtr processor = decodeRecord(ProcessorRecord{.processorID = 0x0102030405060708,
                                                                       .status = 4,
                                                                       .l1_CacheHandle = 0x0701,
                                                                       .l2_CacheHandle = 0x0702,
                                                                       .coreEnabled = 12,
                                                                       .family2 = 0x0102});
    EXPECT_EQ(printProperties(*processor),
              "socketDesignation: string Proc 1\n"
              "processorType: uint8 3\n"
              "processorFamily: uint8 179\n"
              "processorManufacturer: string Processor maker\n"
              "processorID: uint64 72623859790382856\n"
              "processorVersion: string Processor 6000 @ 2.10GHz\n"
              "voltage: uint8 146\n"
              "externalClock: uint16 100\n"
              "maxSpeed: uint16 4000\n"
              "currentSpeed: uint16 2100\n"
              "cpuStatus: uint8 4\n"
              "socketPopulated: bool 1\n"
              "processorUpgrade: uint8 6\n"
              "l1_CacheHandle: handle 0701\n"
              "l2_CacheHandle: handle 0702\n"
              "l3_CacheHandle: handle FFFF\n"
              "serialNumber: string CPU0001\n"
              "assetTag: string Processor asset\n"
              "partNumber: string PART-1\n"
              "coreCount: uint8 16\n"
              "coreEnabled: uint8 12\n"
              "threadCount: uint8 32\n"
              "is64_BitCapable: bool 1\n"
              "processorFamily2: uint16 258\n");
}

TEST(ProcessorRecordsTest, ReadsEveryFieldOfACache) {
    // The level is stored as one less than it is given, so 3 reads as 2; the designation is a
    // separate string and stays "L2-Cache". The top bit of a size is its granularity and the other
    // 15 bits its value: 0x8040 gives granularity 1 and size 64, 0x8020 gives 1 and 32.
    const SMBIOS_StructurePtr cache =
        decodeRecord(CacheRecord{.level = 3, .maximumSize = 0x8040, .installedSize = 0x8020, .speed = 9});
    EXPECT_EQ(printProperties(*cache),
              "socketDesignation: string L2-Cache\n"
              "cacheLevel: uint16 2\n"
              "cacheSocketed: bool 0\n"
              "location: uint16 0\n"
              "enabled: bool 1\n"
              "operationalMode: uint16 1\n"
              "maximumSize: uint16 64\n"
              "maximumSizeGranularity: uint16 1\n"
              "installedSize: uint16 32\n"
              "installedSizeGranularity: uint16 1\n"
              "supportedSRAM_Types: uint16 2\n"
              "currentSRAM_Type: uint16 2\n"
              "cacheSpeed: uint8 9\n"
              "errorCorrectionType: uint8 5\n"
              "systemCacheType: uint8 5\n"
              "associativity: uint8 7\n");
}

TEST(ProcessorRecordsTest, ReadsEveryFieldOfTheMakersProcessorRecord) {
    // The value 70000 needs more than 16 bits, so it shows that x2apicID is read in full width.
    // type4Handle is printed as a plain number, so 0x1234 appears as 4660 and not in the form of
    // the handles above.
    const SMBIOS_StructurePtr record = decodeRecord(
        MakersProcessorRecord{.type4Handle = 0x1234, .apicID = 1, .oemStatus = 2, .x2apicID = 70000});
    EXPECT_EQ(printProperties(*record),
              "type4Handle: uint16 4660\n"
              "apicID: uint8 1\n"
              "oemStatus: uint8 2\n"
              "physicalSlotDesignator: uint8 0\n"
              "physicalSocketDesignator: uint8 1\n"
              "processMaxWattage: uint16 150\n"
              "x2apicID: uint32 70000\n"
              "processorUUID: uint64 81985529216486895\n"
              "processorInterconnectSpeed: uint16 10400\n"
              "processorQDFNumber: string 8175888900\n");
}

TEST(ProcessorRecordsTest, GettersAnswerWithTheirPropertyOrNothing) {
    // Made without a record, the structure still knows its type, 4, but its handle is 0 and its
    // properties hold nothing.
    const ProcessorInformation none;
    EXPECT_EQ(none.getType(), 4);
    EXPECT_EQ(none.getHandle(), 0);
    EXPECT_FALSE(none.getSocketDesignation().valid());

    SMBIOS_TableBuilder builder;
    // The builder chooses the handle, so the lookup has to use the one returned here.
    const UINT16 handle = builder.add(CacheRecord{.enabled = false, .installedSize = 512});
    // The table is a temporary that is gone after this statement, so the structure found must not
    // depend on it for the getters below.
    const Optional<CacheInformation> cache =
        SMBIOS_Table(builder.getTable(), 2, 8).findStructureTypeByHandle<CacheInformation>(handle);
    ASSERT_TRUE(cache.valid());
    const Optional<UINT16> size = cache.get().getInstalledSize();
    ASSERT_TRUE(size.valid());
    // The top bit of 512 isn't set, so the size reads as it was given.
    EXPECT_EQ(size.get(), 512);
    const Optional<bool> enabled = cache.get().isEnabled();
    // Valid and false are checked apart: a cache that is switched off must not look like one whose
    // state is unknown.
    ASSERT_TRUE(enabled.valid());
    EXPECT_FALSE(enabled.get());
}

}  // namespace
