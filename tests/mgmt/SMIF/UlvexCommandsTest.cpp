/*
 * Checks the commands that have the firmware translate memory addresses, on scripted replies.
 * makeReply fills in the part that all replies share, and each test sets the fields of its own
 * packet before it queues the reply and executes the command. The tests look at the layout of the
 * request, at the events that come from flags, error codes and invalid parameters, and at what is
 * printed to the standard output.
 */
#include "mgmt/SMIF/UlvexCommands.h"

#include <gtest/gtest.h>

#include <iostream>

#include "events/Errors.h"
#include "events/Evt.h"
#include "support/ScriptedMessenger.h"

using namespace Tavo::SMIF;

namespace {

template <typename Payload>
Ulvex_AccessResponse<Payload> makeReply(UINT32 supported, UINT32 errorCode = 0) {
    Ulvex_AccessResponse<Payload> reply;
    reply.errorCode = errorCode;
    ulvex_shared_mem_struct& standard = reply.Ulvex_Standard;
    // One value goes to all five flags, so 0 makes a reply in which each of them is reported: five
    // events.
    standard.revision_supported = standard.feature_supported = standard.function_supported =
        standard.function_revision_supported = standard.function_successful = supported;
    return reply;
}

TEST(UlvexCommandsTest, AnAddressIsTranslatedInOneExchange) {
    ScriptedMessenger messenger;
    auto reply = makeReply<ulvex_pkt_01_0a>(1);
    reply.packet.results[79] = 5;
    messenger.addReply(reply);
    Ulvex_AccessCommand command(messenger, 0x123456789ABCull);
    EXPECT_THROW(command.getStructure(), err::SoftwareAssertionError);
    EXPECT_EQ(command.execute().getEventCount(), 0u);
    EXPECT_EQ(command.getStructure().results[79], 5);

    const ByteVector& request = messenger.requests.at(0);
    ASSERT_EQ(request.size(), 140u);
    EXPECT_EQ(ByteVector(request.begin() + 4, request.begin() + 12),
              ByteVector({0x10, 0x01, 0, 0, 'V', 'L', 'U', '$'}));
    EXPECT_EQ(request[28], 0x0A);
    EXPECT_EQ(request[36], 1);
    // The address is stored with its low byte first, so 0x123456789ABC begins with 0xBC.
    EXPECT_EQ(request[48], 0xBC);
}

TEST(UlvexCommandsTest, WhatTheFirmwareLacksIsReported) {
    ScriptedMessenger messenger;
    // This error code is reported as a time-out. The invalid parameter set below adds no event, as
    // the count of six shows.
    auto reply = makeReply<NormalizedToPhysicalAddressTranslationVelk10>(0, 0xFFFFFFFF);
    reply.packet.invalidParameter = 7;
    messenger.addReply(reply);
    NormalizedToPhysicalCommandVelk10 command(messenger, 1, 2, 3, 4);
    const EventStatus status = command.execute();
    EXPECT_EQ(status.getEventCount(), 6u) << "five that aren't supported, and the time-out";
    EXPECT_TRUE(status.hasEventWithKeyOf(Evt::Ulvex_BiosInterfaceTimeout));
    EXPECT_EQ(messenger.requests.at(0).size(), 84u);
    EXPECT_EQ(messenger.requests[0][36], 2);
    EXPECT_EQ(messenger.requests[0][60], 3);
}

TEST(UlvexCommandsTest, ARefusalIsAFailureAlsoWithoutAReason) {
    // A reason takes the place of the general failure and isn't added to it: either way there is
    // exactly one event.
    const std::pair<UINT32, const Event&> cases[] = {{0, Evt::didNotReceiveValidResponse},
                                                     {1, Evt::Ulvex_InvalidMemoryAddress}};
    for (const auto& [invalidAddress, event] : cases) {
        ScriptedMessenger messenger;
        auto reply = makeReply<ulvex_pkt_01_0a>(1, 5);
        reply.packet.invalid_address = invalidAddress;
        messenger.addReply(reply);
        EXPECT_EQ(Ulvex_AccessCommand(messenger, 1).execute().getAllEvents(), std::vector<Event>{event});
    }
}

TEST(UlvexCommandsTest, TheFirstInvalidParameterIsNamedAndTheHostsOutputStaysDecimal) {
    ScriptedMessenger messenger;
    auto reply = makeReply<NormalizedToPhysicalAddressTranslation>(1);
    // 6 has two bits set, 2 and 4, but just one event is expected, the one for the lower bit.
    reply.packet.invalidParameter = 6;
    messenger.addReply(reply);
    testing::internal::CaptureStdout();
    const EventStatus status = NormalizedToPhysicalCommand(messenger, 0xABC, 2, 3).execute();
    // The command prints the address in hexadecimal, and that setting of a stream lasts until it
    // is changed. Were it left on, 255 would come out as "ff".
    std::cout << 255;
    const std::string output = testing::internal::GetCapturedStdout();
    EXPECT_EQ(status.getEventCount(), 1u);
    EXPECT_TRUE(status.hasEventWithKeyOf(Evt::Ulvex_InvalidProcessorNumber));
    EXPECT_NE(output.find("Normalized Address to Translate: abc\n"), std::string::npos);
    EXPECT_EQ(output.substr(output.size() - 3), "255");
}

}  // namespace
