#include "smbios/SystemConfigurationOperations.h"

#include <gtest/gtest.h>

#include "events/Evt.h"
#include "support/FakeSMBIOS_Operations.h"

namespace {

SystemConfigurationOperations makeOperations(const SMBIOS_Record& record) {
    SMBIOS_TableBuilder builder;
    builder.add(record);
    return SystemConfigurationOperations(boost::make_shared<FakeSMBIOS_Operations>(builder));
}

TEST(SystemConfigurationOperationsTest, IdentifiesTheServerByTheLastFourCharacters) {
    const std::pair<const char*, const char*> cases[] = {
        {"ABCD0012", "0012"}, {"0012", "0012"}, {"012", "012"}};
    for (const auto& [serverSystemId, expected] : cases) {
        std::string id;
        EXPECT_EQ(makeOperations(ServerSystemIdRecord{.serverSystemId = serverSystemId})
                      .getSystemId(id)
                      .getEventCount(),
                  0u);
        EXPECT_EQ(id, expected);
    }
}

TEST(SystemConfigurationOperationsTest, ReadsTheProductName) {
    std::string name;
    EXPECT_EQ(makeOperations(SystemRecord{.productName = "Server"}).getProductName(name).getEventCount(), 0u);
    EXPECT_EQ(name, "Server");
}

TEST(SystemConfigurationOperationsTest, LeavesTheTextWhenTheTableHasNone) {
    std::string text = "before";
    EXPECT_EQ(makeOperations(SystemRecord()).getSystemId(text).getEventCount(), 0u);
    EXPECT_EQ(makeOperations(ServerSystemIdRecord()).getProductName(text).getEventCount(), 0u);

    SMBIOS_Record damaged = ServerSystemIdRecord{.serverSystemId = ""};
    damaged.bytes[4] = 1;
    const EventStatus status = makeOperations(damaged).getSystemId(text);
    ASSERT_EQ(status.getEventCount(), 2u);
    EXPECT_FALSE(status.getEventByIndex(0).getDetails().empty()) << "the table's own event comes first";
    EXPECT_EQ(status.getEventByIndex(1), Evt::invalidSMBIOS_StringReference);
    EXPECT_EQ(text, "before");
}

}  // namespace
