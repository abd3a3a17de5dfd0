// Replies that end early, with the largest numbers in all of their fields.
#include <gtest/gtest.h>
#include <boost/make_shared.hpp>

#include "events/Errors.h"
#include "foundation/Utility.h"
#include "mgmt/SMIF/APML_Command.h"
#include "mgmt/SMIF/ConfigurationCommands.h"
#include "mgmt/SMIF/GetNVMeBackplaneInfoCommand.h"
#include "mgmt/SMIF/GetNetworkConfigurationCommand.h"
#include "mgmt/SMIF/MemoryModuleAccessCommand.h"
#include "mgmt/SMIF/QueryCommands.h"
#include "support/FakeTimeOperations.h"
#include "support/ScriptedMessenger.h"

using namespace Tavo::SMIF;

namespace {

// The bar after each value keeps neighbours apart: without it, "ab" and "c" would join to the same
// text as "a" and "bc", and a byte that moved from one field to the next would go unnoticed.
template <typename... Values>
std::string join(const Values&... values) {
    Utility::TextStream text;
    ((text << values << '|'), ...);
    return text.str();
}

// Takes raw bytes as they are. For a single ByteVector this overload is preferred to the template,
// since a plain function wins over an equally good template.
std::string join(const ByteVector& bytes) {
    return std::string(bytes.begin(), bytes.end());
}

const TimeOperationsPtr TIME = boost::make_shared<FakeTimeOperations>();

// Like the other readers, it ignores the status of execute and returns what the getters give. A
// getter that throws for a short reply thus fails the test.
std::string readNetwork(ScriptedMessenger& messenger) {
    GetNetworkConfigurationCommand command(messenger);
    command.execute();
    return join(command.getMAC_Address(), command.getDNS_ServerIP(), command.getDNS_Name(),
                command.getNIC_ProductName(), command.getHTTPS_ServerPort(), command.getTelnetPortStatus());
}

std::string readOptions(ScriptedMessenger& messenger) {
    GetMiscellaneousConfigurationCommand command(messenger, TIME);
    command.execute();
    return join(command.getPostErrorCode(), command.getTrustCimOption(), command.getServerName(),
                command.getServerID(), command.getUSB_Status());
}

std::string readPowerPIC(ScriptedMessenger& messenger) {
    GetPowerPicInfoCommand command(messenger);
    command.execute();
    return join(command.getFirmwareVersion(), command.getPowerPicType());
}

std::string readBackplanes(ScriptedMessenger& messenger) {
    GetNVMeBackplaneInfoCommand command(messenger, TIME);
    command.execute();
    std::string text;
    // A reply cut before the count lists nothing and gives an empty text.
    for (const auto& backplane : command.getBackplaneInfoList())
        text += join(backplane.firstByte, backplane.entryBytes[5], backplane.entryText);
    return text;
}

std::string readPlatformDefinition(ScriptedMessenger& messenger) {
    const ByteVector nothing;
    APML_Command command(messenger, APML_Command::APML_OPERATION_DOWNLOAD_PLATDEF_HEADER, 0, nothing);
    command.execute();
    return join(command.getData()) + join(command.getRecordId());
}

// The method is a template argument, not a parameter, so that each instance is a plain function
// that fits the read pointer of the table.
template <EventStatus (MemoryModuleAccessCommand::*execute)()>
std::string readModule(ScriptedMessenger& messenger) {
    MemoryModuleAccessCommand command(messenger, TIME, 0, 1, 0);
    (command.*execute)();
    return join(command.getDimmSpd()) + join(command.getErrorString(), command.getSerialNumber(),
                                             command.getModulePartNumber(), command.getModuleRevisionCode(),
                                             command.getDramStepping());
}

TEST(CutRepliesTest, WhatIsMissingReadsAsZero) {
    constexpr std::size_t DEVICE_TYPE = 104;
    struct Case {
        const char* name;
        std::string (*read)(ScriptedMessenger& messenger);
        std::size_t size;
        std::vector<std::pair<std::size_t, UINT8>> bytes;  // all others are 0xFF
    };
    // The backplane count is set to 16 because 0xFF in all of its bytes would be more than a reply
    // can hold, and the list would then be refused. The byte at 104 has to tell DDR4 from DDR5,
    // which 0xFF wouldn't.
    const Case cases[] = {
        {"Network", readNetwork, 276, {}},
        {"Options", readOptions, 104, {}},
        {"PowerPIC", readPowerPIC, 134, {}},
        {"Backplanes", readBackplanes, 1424, {{12, 16}, {13, 0}, {14, 0}, {15, 0}}},
        {"PlatformDefinition", readPlatformDefinition, 4122, {}},
        {"DDR4", readModule<&MemoryModuleAccessCommand::execute>, 614, {{DEVICE_TYPE, 0x0C}}},
        {"DDR5", readModule<&MemoryModuleAccessCommand::execute_Tavo6>, 1126, {{DEVICE_TYPE, 0x12}}},
    };
    for (const Case& row : cases) {
        // With 0xFF everywhere, a byte taken from beyond the cut, or one wrongly dropped before
        // it, differs from the zeros it is compared with. The error code must be 0, or the reply
        // would count as a refusal. The row's own bytes are set last so that they win.
        ByteVector whole(row.size, 0xFF);
        std::fill_n(whole.begin() + 8, 4, UINT8(0));  // no error
        for (const auto& [offset, byte] : row.bytes) whole[offset] = byte;
        // Long replies are cut here and there.
        for (std::size_t length = 0; length <= row.size; length += 1 + length / 100) {
            ByteVector reply(whole.begin(), whole.begin() + static_cast<std::ptrdiff_t>(length));
            ScriptedMessenger cut, filled;
            cut.addReply(reply);
            // The cut reply is queued before this line. Growing the same vector then appends
            // zeros, which makes the reply that the cut one has to equal.
            reply.resize(row.size);
            filled.addReply(reply);
            EXPECT_EQ(row.read(cut), row.read(filled)) << row.name << " of " << length << " bytes";
        }
    }
}

}  // namespace
