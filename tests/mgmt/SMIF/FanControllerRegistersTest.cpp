// Fan blowout on both roads, against the simulated fan controller.
#include "mgmt/FanControllerRegisters.h"

#include <gtest/gtest.h>
#include <boost/make_shared.hpp>

#include "events/Errors.h"
#include "events/Evt.h"
#include "mgmt/SMIF/APML_Command.h"
#include "simulator/management_processor/FanController.h"
#include "support/FakeTimeOperations.h"
#include "support/MessageOf.h"
#include "support/ScriptedMessenger.h"

using namespace Tavo;
using simulator::FanController;

namespace {

// The kinds differ in what the controller has done by then. With NOT_SENT and REFUSED it hasn't
// seen the request, with NO_REPLY and CUT_REPLY it has already carried it out and only the answer
// suffers.
enum Fault { NOT_SENT, NO_REPLY, CUT_REPLY, REFUSED };

/// A channel to the fan controller, on which one exchange can fail, or all from then on.
class FanChannel : public ChannelInterfaceMessenger {
public:
    void send(const ByteBuffer& packet, bool) override {
        // Recorded before a failure is looked for, because the number of requests is the number of
        // the current exchange, and a request that fails must count too.
        requests.emplace_back(packet.begin(), packet.end());
        if (fails(NOT_SENT)) throw err::FirmwareError("FanChannel", "not sent");
        if (fails(REFUSED)) {
            // The length is little-endian, so 16 in the second byte stands for 4096. The 5 at
            // offset 8 is the error code.
            reply.assign(4096, 0);
            reply[1] = 4096 >> 8;
            reply[8] = 5;  // no part of a reply of the fan controller
        } else {
            reply = controller.answer(requests.back());
        }
        if (fails(CUT_REPLY)) {
            reply.resize(reply.size() / 6);  // two of four fans
            // The length is rewritten to match the cut, so the reply is consistent in itself and
            // the missing fans can't be told from a wrong length.
            simulator::put(reply, 0, static_cast<UINT16>(reply.size()));
        }
        // Runs last, so a test can replace whatever reply the steps above have made.
        if (changeReply) changeReply(reply);
    }
    void receive(ByteBuffer& packet, bool) override {
        if (fails(NO_REPLY)) throw err::FirmwareError("FanChannel", "no reply");
        // A reply shorter than the packet leaves the rest of the packet as it was.
        std::copy_n(reply.begin(), std::min(reply.size(), packet.size()), packet.begin());
    }
    void sendReceive(ByteBuffer& request, ByteBuffer& response, bool wait) override {
        send(request, wait);
        receive(response, wait);
    }

    FanController controller;
    std::vector<ByteVector> requests;
    // At 0 no exchange fails, since there is at least one request by the time of the check, unless
    // staysBroken is set: then all of them do.
    std::size_t failingExchange = 0;  // counted from 1
    Fault fault = NOT_SENT;
    bool staysBroken = false;
    boost::function<void(ByteVector&)> changeReply;

private:
    // Receiving adds no request, so sending and receiving of one exchange are checked against the
    // same number.
    bool fails(Fault kind) const {
        return fault == kind &&
               (requests.size() == failingExchange || (staysBroken && requests.size() > failingExchange));
    }

    ByteVector reply;
};

enum Road { PASS_THROUGH, APML };

/// The same fans and commands on either road.
struct Server {
    // Each Server has its own controller, channel and clock, so nothing that one trial breaks
    // reaches the next.
    explicit Server(Road road) : road(road) {}

    EventStatus setBlowout(bool blowout) {
        // The numbers of exchanges start anew with each command. A failing exchange is thus
        // counted from the start of the command under test, not from an earlier lock.
        channel.requests.clear();
        if (road == PASS_THROUGH)
            return FanControllerRegisters::SetPWM_RegistersCommand(
                       boost::make_shared<SMIF::FanControllerRegistersHelper>(channel, time), blowout)
                .execute();
        return FanControllerRegisters::SetAPML_RegistersCommand(
                   boost::make_shared<SMIF::FanControllerAPML_RegistersHelper>(channel, time), blowout)
            .execute();
    }
    // Looks at the first four slots, the fans that are present. With some locked and some not, it
    // is false for either argument.
    bool hasFans(bool locked) {
        return std::all_of(fans().begin(), fans().begin() + 4,
                           [&](const auto& fan) { return FanController::isLocked(fan) == locked; });
    }
    std::array<FanController::Fan, 16>& fans() { return channel.controller.fans; }

    Road road;
    FanChannel channel;
    FakeTimeOperations time;
};

class FanBlowoutTest : public testing::TestWithParam<Road> {
protected:
    Server server{GetParam()};
};

INSTANTIATE_TEST_SUITE_P(Roads, FanBlowoutTest, testing::Values(PASS_THROUGH, APML),
                         [](const testing::TestParamInfo<Road>& road) {
                             return road.param == APML ? "APML" : "PassThrough";
                         });

TEST_P(FanBlowoutTest, LocksEveryPresentFanAndReleasesIt) {
    struct Case {
        const char* name;
        UINT8 min, max, blowoutSpeed, lockSpeed;
    };
    // The lock speed is the minimum plus 60 percent of the range, in bytes, and at most the
    // blowout speed: 40 + 96 = 136, which the second fan caps at 100. For 20 to 10 the range of
    // -10 wraps to 246, and 147 + 20 = 167. For 200 to 100 it wraps to 156, and 93 + 200 = 293
    // leaves 37.
    const Case CASES[] = {{"60 percent of the range", 40, 200, 255, 136},
                          {"no faster than blowout", 40, 200, 100, 100},
                          {"a range below 0", 20, 10, 255, 167},
                          {"a speed beyond a byte", 200, 100, 255, 37}};
    for (std::size_t fan = 0; fan < std::size(CASES); ++fan) {
        server.fans()[fan][FanController::MIN] = CASES[fan].min;
        server.fans()[fan][FanController::MAX] = CASES[fan].max;
        server.fans()[fan][FanController::BLOWOUT_SPEED] = CASES[fan].blowoutSpeed;
    }
    // A copy, since fans() gives a reference to the registers that the commands change.
    const auto before = server.fans();
    EXPECT_EQ(server.setBlowout(true).getEventCount(), 0u);
    for (std::size_t fan = 0; fan < std::size(CASES); ++fan) {
        EXPECT_TRUE(FanController::isLocked(server.fans()[fan])) << CASES[fan].name;
        EXPECT_EQ(server.fans()[fan][FanController::SPEED], CASES[fan].lockSpeed) << CASES[fan].name;
    }
    EXPECT_EQ(server.setBlowout(false).getEventCount(), 0u);
    // Covers all 16 slots, so it also shows that the absent fans have kept their maximum.
    for (std::size_t fan = 0; fan < server.fans().size(); ++fan) {
        EXPECT_FALSE(FanController::isLocked(server.fans()[fan])) << fan;
        EXPECT_EQ(server.fans()[fan][FanController::MAX], before[fan][FanController::MAX]) << fan;
    }
}

// Whichever exchange fails, and however.
TEST_P(FanBlowoutTest, NoFailureLeavesFansUnmonitoredOrWronglyLocked) {
    // Each row is tried with the first exchange failing, then the second and so on, both for
    // locking and for releasing, and each trial has a new server.
    struct Case {
        const char* name;
        Fault fault;
        UINT8 slowness;  // with more than 8, a change of the monitoring isn't confirmed in time
    };
    const Case CASES[] = {{"not sent", NOT_SENT, 0},       {"no reply", NO_REPLY, 0},
                          {"cut reply", CUT_REPLY, 0},     {"refused", REFUSED, 0},
                          {"not sent, slow", NOT_SENT, 2}, {"stopped late", NOT_SENT, 9}};
    for (const Case& sample : CASES) {
        // Slowness delays changes of the monitoring, so the slow rows are run on the pass-through
        // road alone.
        if (GetParam() == APML && sample.slowness != 0) continue;
        for (const bool blowout : {true, false}) {
            // Until the command ends before the exchange that was to fail.
            std::size_t failing = 0;
            for (bool hasFailed = true; hasFailed;) {
                ++failing;
                SCOPED_TRACE(std::string(sample.name) + (blowout ? ", lock, " : ", release, ") +
                             std::to_string(failing));
                Server tried(GetParam());
                // A release needs locked fans to start from. This lock comes before slowness and
                // fault are set, so it runs undisturbed.
                if (!blowout) tried.setBlowout(true);
                tried.channel.controller.slowness = sample.slowness;
                tried.channel.fault = sample.fault;
                tried.channel.failingExchange = failing;
                bool isReportedDone = false;
                try {
                    isReportedDone = !tried.setBlowout(blowout).hasFailureEvents();
                } catch (const err::HardwareAccessError&) {
                }
                // With fewer requests than the chosen number, the failure never came. That trial
                // ran without a fault, is still checked below, and ends the loop.
                hasFailed = tried.channel.requests.size() >= failing;

                // Holds whatever failed, even when it was the request that starts the monitoring
                // again.
                EXPECT_EQ(tried.channel.controller.monitoring, FanController::RUNNING);
                for (std::size_t fan = 0; fan < 4; ++fan) {
                    EXPECT_EQ(tried.fans()[fan][FanController::MAX], 200);
                    // A fan has one of two speeds: 136 when locked, from 40 + 60 percent of 160,
                    // or its minimum of 40. Anything else would be a lock written by halves.
                    EXPECT_EQ(tried.fans()[fan][FanController::SPEED],
                              FanController::isLocked(tried.fans()[fan]) ? 136 : 40);
                }
                // Fans are released together, unless they couldn't be read or reached.
                EXPECT_TRUE(blowout || tried.hasFans(false) || tried.hasFans(true));
                // The pass-through has no way to say that it refuses to write.
                const bool isSilent = GetParam() == PASS_THROUGH && sample.fault == REFUSED && hasFailed &&
                                      tried.channel.requests[failing - 1].size() > 512;
                // A command may fail, but one that reports success must have brought all four fans
                // into the state asked for.
                EXPECT_TRUE(!isReportedDone || isSilent || tried.hasFans(blowout));
            }
            // Guards against a loop that ends too soon: an undisturbed command has to take at
            // least nine exchanges.
            EXPECT_GT(failing, 9u);
        }
    }
}

TEST_P(FanBlowoutTest, WithoutFansNothingIsLockedOrReleased) {
    // A status of 0 marks a slot as empty. With no fan left, both commands throw instead of
    // reporting success for nothing.
    for (FanController::Fan& fan : server.fans()) fan[FanController::STATUS] = 0;
    for (const bool blowout : {true, false})
        EXPECT_THROW(server.setBlowout(blowout), err::HardwareAccessError) << blowout;
}

TEST(FanControllerRegistersTest, NoFanStandsStillWhenTheChannelDies) {
    bool isDone = false;
    for (std::size_t failing = 1; !isDone; ++failing) {
        Server server(APML);
        server.setBlowout(true);
        server.channel.failingExchange = failing;
        // From the failing exchange on nothing gets through, so the command can't repair what it
        // has begun. The fans keep the state of the last write that arrived, and each such state
        // must leave them at their minimum of 40 or above.
        server.channel.staysBroken = true;
        // Not guarded by a try: on this road a dead channel has to come back as a failure event,
        // and an exception would end the test.
        isDone = !server.setBlowout(false).hasFailureEvents();
        for (std::size_t fan = 0; fan < 4; ++fan)
            EXPECT_GE(server.fans()[fan][FanController::SPEED], 40) << failing << ", fan " << fan;
    }
}

TEST(FanControllerRegistersTest, MonitoringStopsOnlyForTheWrite) {
    Server server(PASS_THROUGH);
    // With 1, the first look after a change still finds the old state, so each change takes two
    // looks.
    server.channel.controller.slowness = 1;
    server.setBlowout(true);
    std::string accesses;
    for (const ByteVector& request : server.channel.requests)
        accesses +=
            (request[4] == 0x40 ? " read " : " write ") + std::to_string(request[12] | request[13] << 8);
    // Offset 2 tells the state of the monitoring, 1 takes the request to change it, and 7456 is
    // where the fan registers start. The first line reads the fans while the monitoring runs, the
    // second stops it and writes, the third starts it again.
    EXPECT_EQ(accesses,
              " read 2 read 7456"
              " read 2 write 1 read 2 read 2 write 7456"
              " read 2 write 1 read 2 read 2");
    // One wait of 500 ms goes before each look that follows a change, two for the stop and two for
    // the start.
    EXPECT_EQ(server.time.getMilliseconds(), 4 * 500);
}

TEST(FanControllerRegistersTest, NothingIsReadWhileMonitoringDoesNotStart) {
    Server server(PASS_THROUGH);
    // These replies report no error, but their zeros never show the monitoring as running.
    server.channel.changeReply = [](ByteVector& reply) {
        reply.assign(64, 0);
        reply[0] = 64;
    };
    EXPECT_NE(messageOf<err::HardwareAccessError>([&] {
                  server.setBlowout(true);
              }).find("unable to set TAVO monitoring to: TAVO_MONITORING_STATUS_RUNNING (0x01)"),
              std::string::npos);
    // One look, one request to start, and eight more looks before it gives up. None of them reads
    // the fan registers.
    EXPECT_EQ(server.channel.requests.size(), 1u + 1 + 8);
    EXPECT_EQ(server.time.getMilliseconds(), 8 * 500);
}

TEST(FanControllerRegistersTest, AFanExemptFromBlowoutIsLeftAlone) {
    for (const bool blowout : {true, false}) {
        // Both values have bit 0x10 set. The lowest bit differs, to show that the fan is left
        // alone whichever way it stands.
        for (const UINT8 lock : {0x10, 0x11}) {
            Server server(APML);
            FanController::Fan& fan = server.fans()[2];
            fan[FanController::LOCK] = lock;
            fan[FanController::LOCK_SPEED] = 90;
            EXPECT_EQ(server.setBlowout(blowout).getEventCount(), 0u);
            EXPECT_EQ(fan[FanController::LOCK], lock) << blowout;
            EXPECT_EQ(fan[FanController::LOCK_SPEED], 90) << blowout;
            // The neighbour still follows the command, so the exempt fan is skipped by itself and
            // doesn't stop the rest.
            EXPECT_EQ(FanController::isLocked(server.fans()[3]), blowout);
        }
    }
}

TEST(FanControllerRegistersTest, ALockSpeedOf255StandsForTheBlowoutSpeed) {
    Server server(APML);
    server.fans()[2][FanController::BLOWOUT_SPEED] = 90;
    SMIF::FanControllerAPML_RegistersHelper helper(server.channel, server.time);
    OwningByteBuffer table(16 * sizeof(SMIF::PlatDefFanPWM));
    // Filling the table first means that the write below hands back the fans' own values in all
    // other registers.
    helper.readFanRegisters(0, table);
    for (std::size_t fan = 0; fan < 4; ++fan)
        table[fan * 128 + FanController::LOCK_SPEED] = fan == 2 ? 255 : 0;
    EXPECT_EQ(helper.writeFanRegisters(0, table).getEventCount(), 0u);
    EXPECT_TRUE(FanController::isLocked(server.fans()[2]));
    EXPECT_EQ(server.fans()[2][FanController::SPEED], 90);
}

TEST(FanControllerRegistersTest, OnlyAPlatformDefinitionReadToItsEndIsKept) {
    struct Case {
        const char* name;
        std::size_t exchange;  // and all later ones
        ByteVector reply;
        const char* problem;
    };
    ByteVector refusal(64), withoutLength(64), another(64);
    // The data of a reply start at 32. Both records there have type 3 and differ in the next byte,
    // the length: 0 leaves no way to the next record, while 1 is valid, but the same record comes
    // with each exchange and the end is never found.
    refusal[0] = withoutLength[0] = another[0] = 64;
    refusal[8] = 5;
    withoutLength[32] = another[32] = 3;
    another[33] = 1;
    const Case CASES[] = {{"refused half-way", 5, refusal, "reported"},
                          {"a record without length", 5, withoutLength, "has a record without length"},
                          {"no end", 1, another, "doesn't end"}};
    for (const Case& sample : CASES) {
        SCOPED_TRACE(sample.name);
        Server server(APML);
        SMIF::FanControllerAPML_RegistersHelper helper(server.channel, server.time);
        OwningByteBuffer table(16 * sizeof(SMIF::PlatDefFanPWM));
        server.channel.changeReply = [&](ByteVector& reply) {
            if (server.channel.requests.size() >= sample.exchange) reply = sample.reply;
        };
        // A refusal comes back as an event, the other two problems as exceptions. Turning the
        // event into an exception lets one check serve all three.
        const std::string problem = messageOf<err::FirmwareError>([&] {
            if (helper.readFanRegisters(0, table).hasEventWithKeyOf(Evt::invalidAPML_Response))
                throw err::FirmwareError("", "reported");
        });
        EXPECT_NE(problem.find(sample.problem), std::string::npos) << problem;

        server.channel.changeReply.clear();
        server.channel.requests.clear();
        EXPECT_EQ(helper.readFanRegisters(0, table).getEventCount(), 0u);
        // Reading the definition takes 18 exchanges and the fans 16 more. The full 18 show that
        // nothing from the broken attempt was kept.
        EXPECT_EQ(server.channel.requests.size(), 18u + 16);
        EXPECT_EQ(helper.readFanRegisters(0, table).getEventCount(), 0u);
        // The second read adds just the 16 for the fans, since the complete definition is now kept
        // by the helper.
        EXPECT_EQ(server.channel.requests.size(), 18u + 16 + 16);
        EXPECT_EQ(table[15 * sizeof(SMIF::PlatDefFanPWM) + 2], 0x1F);
        OwningByteBuffer tooSmall(15 * sizeof(SMIF::PlatDefFanPWM));
        // A table with room for 15 fans is refused, not filled as far as it goes.
        EXPECT_THROW(helper.readFanRegisters(0, tooSmall), std::out_of_range);
    }
}

TEST(APML_CommandTest, DataAreCutToTheirAreas) {
    SMIF::APML_Response reply;
    reply.header.errorCode = 7;
    // Reply and data both claim 5000 bytes, more than either side can hold: 4090 fit into a reply
    // and 4000 into a request.
    reply.header.dataLength = 5000;
    reply.header.recordId = 0x123;
    reply.data[4089] = 9;
    ScriptedMessenger messenger;
    messenger.addReply(reply);
    const ByteVector data(5000, 0xAB);
    SMIF::APML_Command command(messenger, SMIF::APML_Command::APML_OPERATION_PATCH_PLATDEF_DATA, 0x456, data);
    EXPECT_THROW(command.getData(), err::SoftwareAssertionError);
    // The error code 7 causes neither an event nor a second request. It is left to the caller, who
    // has to ask for it.
    EXPECT_EQ(command.execute().getEventCount(), 0u);
    // The total length 0x0FC0 is 4032, a header of 32 bytes and 4000 of data. The data length at
    // 16 is 0x0FA0, already cut to 4000, and the record 0x456 follows at 28.
    ByteVector request = {0xC0, 0x0F, 0, 0, 0, 2, 0, 0, 0, 0, 0, 0, 5,    0,    0,    0,
                          0xA0, 0x0F, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0x56, 0x04, 0x40, 0};
    request.resize(4032, 0xAB);
    EXPECT_EQ(messenger.requests, std::vector<ByteVector>({request}));
    EXPECT_EQ(command.getErrorCode(), 7u);
    EXPECT_EQ(command.getRecordId(), 0x123);
    EXPECT_EQ(command.getData().size(), 4090u);
    // The 9 was put into the last byte of the data area, so finding it at the end shows that the
    // cut loses nothing that fits.
    EXPECT_EQ(command.getData().back(), 9);
}

}  // namespace
