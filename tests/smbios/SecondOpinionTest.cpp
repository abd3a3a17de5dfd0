// Compares what the component reads in a table with what dmidecode reads in it.
#include <gtest/gtest.h>
#include <stdio.h>

#include <filesystem>

#include "foundation/Utility.h"
#include "support/DecodedRecord.h"
#include "support/TemporaryDirectory.h"

namespace {

const char* const DMIDECODE = "/usr/sbin/dmidecode";

struct CommonField {
    UINT8 type;
    const char* property;
    const char* label;  // of dmidecode
};

const CommonField COMMON_FIELDS[] = {
    {0, "vendor", "Vendor"},
    {0, "biosVersion", "Version"},
    {0, "biosFWDate", "Release Date"},
    {1, "manufacturer", "Manufacturer"},
    {1, "productName", "Product Name"},
    {1, "serialNumber", "Serial Number"},
    {1, "skuNumber", "SKU Number"},
    {1, "family", "Family"},
    {2, "product", "Product Name"},
    {2, "serialNumber", "Serial Number"},
    {2, "assetTag", "Asset Tag"},
    {3, "version", "Version"},
    {3, "height", "Height"},
    {3, "powerCords", "Number Of Power Cords"},
    {3, "skuNumber", "SKU Number"},
    {4, "socketDesignation", "Socket Designation"},
    {4, "processorManufacturer", "Manufacturer"},
    {4, "processorVersion", "Version"},
    {4, "externalClock", "External Clock"},
    {4, "maxSpeed", "Max Speed"},
    {4, "currentSpeed", "Current Speed"},
    {4, "l2_CacheHandle", "L2 Cache Handle"},
    {4, "serialNumber", "Serial Number"},
    {4, "assetTag", "Asset Tag"},
    {4, "partNumber", "Part Number"},
    {4, "coreCount", "Core Count"},
    {4, "coreEnabled", "Core Enabled"},
    {4, "threadCount", "Thread Count"},
    {7, "socketDesignation", "Socket Designation"},
    {7, "installedSize", "Installed Size"},
    {7, "maximumSize", "Maximum Size"},
    {9, "slotDesignation", "Designation"},
    {9, "slotID", "ID"},
    {17, "totalWidth", "Total Width"},
    {17, "dataWidth", "Data Width"},
    {17, "deviceLocator", "Locator"},
    {17, "bankLocator", "Bank Locator"},
    {17, "speed", "Speed"},
    {17, "partNumber", "Part Number"},
    {17, "attributes", "Rank"},
    {17, "configuredMemoryClockSpeed", "Configured Memory Speed"},
    {39, "powerUnitGroup", "Power Unit Group"},
    {39, "location", "Location"},
    {39, "modelPartNumber", "Model Part Number"},
    {39, "revisionLevel", "Revision"},
    {39, "maxPowerCapacity", "Max Power Capacity"},
};

/// Values by structure type and label. Units follow the numbers.
typedef std::map<std::pair<int, std::string>, std::string> Opinion;

Opinion askDmidecode(const SMBIOS_TableBuilder& builder) {
    const TemporaryDirectory directory;
    ByteVector dump = builder.getEntryPoint(2, 8);
    dump.resize(32);
    const ByteVector table = builder.getTable();
    dump.insert(dump.end(), table.begin(), table.end());
    const std::string file = directory.write("dump", std::string(dump.begin(), dump.end()));

    Opinion opinion;
    FILE* const output = popen((std::string(DMIDECODE) + " --from-dump " + file).c_str(), "r");
    char line[256];
    int type = -1;
    while (output && fgets(line, sizeof(line), output)) {
        boost::cmatch match;
        if (boost::regex_search(line, match, boost::regex("^Handle .* DMI type (\\d+)")))
            type = std::stoi(match[1]);
        else if (boost::regex_search(line, match, boost::regex("^\\t([^:\\t]+): (.*)\\n")))
            opinion[{type, match[1]}] = match[2];
    }
    if (output) pclose(output);
    return opinion;
}

TEST(SecondOpinionTest, AgreesWithDmidecode) {
    if (!std::filesystem::exists(DMIDECODE)) GTEST_SKIP() << "needs dmidecode";
    SMBIOS_TableBuilder builder;
    const UINT16 cache = builder.add(CacheRecord{.maximumSize = 768, .installedSize = 512});
    const SMBIOS_Record records[] = {BiosRecord(),
                                     SystemRecord(),
                                     BaseBoardRecord(),
                                     EnclosureRecord(),
                                     ProcessorRecord{.l2_CacheHandle = cache, .coreEnabled = 12},
                                     SlotRecord(),
                                     MemoryDeviceRecord(),
                                     PowerSupplyRecord(),
                                     EndOfTableRecord()};
    for (const SMBIOS_Record& record : records) builder.add(record);

    const Opinion opinion = askDmidecode(builder);
    for (const SMBIOS_StructurePtr& structure : SMBIOS_Table(builder.getTable(), 2, 8))
        for (const CommonField& field : COMMON_FIELDS) {
            if (field.type != structure->getType()) continue;
            const auto property =
                std::find_if(structure->begin(), structure->end(),
                             [&](const SMBIOS_Property& each) { return each.getName() == field.property; });
            ASSERT_NE(property, structure->end()) << field.property;
            const std::string ours = Utility::stringify(property->getValue());
            const auto theirs = opinion.find({field.type, field.label});
            ASSERT_NE(theirs, opinion.end()) << field.label;
            EXPECT_TRUE(theirs->second.starts_with(ours) || theirs->second == "0x" + ours)
                << field.property << ": " << ours << ", dmidecode: " << theirs->second;
        }
}

}  // namespace
