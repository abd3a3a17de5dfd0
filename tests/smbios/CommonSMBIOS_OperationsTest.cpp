/*
 * Checks that the SMBIOS table is read once and then kept, and that the version is found in both
 * forms of the entry point. A fake helper reads the version from bytes the test can replace and
 * counts its reads, so a failed, a successful and a remembered request can be told apart.
 */
#include "smbios/CommonSMBIOS_Operations.h"

#include <gtest/gtest.h>
#include <boost/make_shared.hpp>

#include "simulator/server/SMBIOS_TableBuilder.h"
#include "smbios/SMBIOS_Table.h"
#include "smbios/UnixLikeSMBIOS_OperationsHelper.h"

namespace {

/// Firmware whose entry point a test may damage.
struct FakeHelper : SMBIOS_OperationsHelper {
    ByteVector getRawSMBIOS(UINT8& majorVersion, UINT8& minorVersion) const override {
        // Counted before the version is read, so that a read that throws counts, too.
        ++reads;
        UnixLikeSMBIOS_OperationsHelper::readVersion(entryPoint, majorVersion, minorVersion);
        return ByteVector();
    }
    ByteVector entryPoint;
    mutable int reads = 0;
};

TEST(CommonSMBIOS_OperationsTest, KeepsTheFirstTableThatCanBeRead) {
    const auto helper = boost::make_shared<FakeHelper>();
    CommonSMBIOS_Operations operations(helper);
    // The entry point is still empty. The failure must not be kept, or the next call couldn't
    // succeed.
    EXPECT_THROW(operations.createSMBIOS_Table(), std::domain_error);

    helper->entryPoint = SMBIOS_TableBuilder().getEntryPoint(3, 2);
    const SMBIOS_TablePtr table = operations.createSMBIOS_Table();
    EXPECT_EQ(std::string(table->getSMBIOS_Version()), "3.2");
    EXPECT_TRUE(table->getEventStatus().hasFailureEvents()) << "an empty table is kept, too";
    EXPECT_EQ(operations.createSMBIOS_Table(), table);
    // The failed read and the first good one; the last request was answered with the kept table.
    EXPECT_EQ(helper->reads, 2);
}

TEST(UnixLikeSMBIOS_OperationsHelperTest, ReadsTheVersionOfBothEntryPoints) {
    const auto readVersion = [](const std::string& entryPoint) {
        UINT8 major = 0, minor = 0;
        UnixLikeSMBIOS_OperationsHelper::readVersion(ByteVector(entryPoint.begin(), entryPoint.end()), major,
                                                     minor);
        // One number holds both parts: 2.8 becomes 208.
        return major * 100 + minor;
    };
    // The version stands at bytes 6 and 7 here, and at 7 and 8 behind the longer "_SM3_". A zero
    // byte in such a literal would end the text early.
    EXPECT_EQ(readVersion("_SM_\x01\x1F\x02\x08"), 208);
    EXPECT_EQ(readVersion("_SM3_\x01\x18\x03\x02"), 302);
    // The mark is right but the minor version is missing, which is another error than an unknown
    // mark.
    EXPECT_THROW(readVersion("_SM_\x01\x1F\x02"), std::out_of_range);
    EXPECT_THROW(readVersion("_SM"), std::domain_error);
    EXPECT_THROW(readVersion("_DMI_\x01\x1F\x02\x08"), std::domain_error);
}

}  // namespace
