// What operations report, and leave alone, when the management processor refuses or has found a fault.
#include <gtest/gtest.h>

#include "events/Evt.h"
#include "events/Msg.h"
#include "mgmt/CommandFactory.h"
#include "mgmt/Tavo_Texts.h"
#include "support/FakeQuilbo.h"
#include "support/FakeTimeOperations.h"
#include "support/ScriptedMessenger.h"
#include "support/SimulatedLibrary.h"

namespace Tavo {
namespace {

/// What outputs hold before an operation.
template <typename Output>
const Output KEPT = Output(7);
template <>
const std::string KEPT<std::string> = "kept";
template <>
const std::map<std::string, std::string> KEPT<std::map<std::string, std::string>> = {{"kept", "On"}};

typedef boost::function<EventStatus(Tavo_Operations&)> Request;

/// Calls the operation, which must not write its outputs.
template <typename... Outputs>
Request read(EventStatus (Tavo_Operations::*operation)(Outputs&...)) {
    return [operation](Tavo_Operations& tavo) {
        std::tuple<Outputs...> outputs(KEPT<Outputs>...);
        const EventStatus status =
            std::apply([&](Outputs&... output) { return (tavo.*operation)(output...); }, outputs);
        EXPECT_EQ(outputs, std::tuple<Outputs...>(KEPT<Outputs>...));
        return status;
    };
}

EventStatus readFanPerformanceMode(Tavo_Operations& tavo) {
    bool performanceMode = false;
    const EventStatus status = tavo.getFanPerformanceMode(1, performanceMode);
    EXPECT_FALSE(performanceMode);
    return status;
}

class FailuresTest : public testing::Test {
protected:
    FailuresTest() { fanSettings->enabled = true; }

    SimulatedLibrary library;
    const boost::shared_ptr<ScriptedMessenger> messenger = boost::make_shared<ScriptedMessenger>();
    const boost::shared_ptr<FanPerformanceModeSettings> fanSettings =
        boost::make_shared<FanPerformanceModeSettings>();
    Tavo_Operations tavo{
        boost::make_shared<CommandFactory>(boost::make_shared<FakeTimeOperations>(), messenger,
                                           boost::make_shared<QAVEX::QAVEX_TransportFactory>(
                                               boost::make_shared<FakeInterprocessOperations>()),
                                           TAVO_5),
        nullptr,
        nullptr,
        library.openSession(),
        fanSettings,
        nullptr,
        nullptr,
        false};
};

TEST_F(FailuresTest, ARefusedReplyIsReportedAndNotRead) {
    const struct {
        const char* name;
        const char* refusedMethod;  // of the library
        ::Event event;
        Request request;
    } cases[] = {
        {"SerialSpeed", "", Evt::unableToSetBaudRate,
         [](Tavo_Operations& tavo) { return tavo.setBaudRate(SMIF::SerialSpeed()); }},
        {"NetworkInterface", "", Evt::didNotReceiveValidResponse, read(&Tavo_Operations::getNIC_ProductName)},
        {"SecuritySettings", "", Evt::didNotReceiveValidResponse, read(&Tavo_Operations::getSessionTimeout)},
        {"DNS_Name", "get_active_nic", Evt::didNotReceiveValidResponse,
         read(&Tavo_Operations::getTAVO_DNSName)},
        {"Loopback", "", Evt::loopbackTestUnknownError, read(&Tavo_Operations::getNetworkLoopbackStatistics)},
        {"EnergyPack", "", Evt::unknownErrorCode, read(&Tavo_Operations::readTorvelFRU_OverHalvern)},
        {"FanPerformanceMode", "", Evt::failedOperation, readFanPerformanceMode},
        {"MaintenanceSwitches", "system_maintenance_switches", Evt::risInterfaceException,
         read(&Tavo_Operations::isSecurityJumperSetUsingRIS)},
        {"InnovationEngine", "get_innovation_engine_version", Evt::risInterfaceException,
         read(&Tavo_Operations::getTAVO_InnovationEngine)},
    };
    messenger->addReply(ByteVector(2048, 1));  // an error code of every command, and values
    for (const auto& row : cases) {
        SCOPED_TRACE(row.name);
        if (*row.refusedMethod) library.state.set(std::string("refused.") + row.refusedMethod, 1);
        EXPECT_TRUE(row.request(tavo).hasEventWithKeyOf(row.event));
    }
}

TEST_F(FailuresTest, AReplyThatEndsEarlyIsNeitherWrittenBackNorJudged) {
    const struct {
        const char* name;
        std::size_t needed;  // of the reply
        Request request;
    } cases[] = {
        {"Password", 140, [](Tavo_Operations& tavo) { return tavo.write_TavoPassword("new"); }},
        {"HealthLED", 28, [](Tavo_Operations& tavo) { return tavo.setHealthLedState(0, {}); }},
        {"SelfTest", 26, [](Tavo_Operations& tavo) { return tavo.getTavoSelfTestResults(); }},
        {"PowerCounter", 28,
         [](Tavo_Operations& tavo) {
             UINT16 count;
             return tavo.getAveragePowerCount(count);
         }},
        {"Loopback", 28,
         [](Tavo_Operations& tavo) {
             bool isRunning;
             UINT32 sent, received, bad;
             return tavo.getNetworkLoopbackStatistics(isRunning, sent, received, bad);
         }},
        {"Login", 12,
         [](Tavo_Operations& tavo) {
             bool isLoggedIn;
             return tavo.tryLogin("secret", isLoggedIn);
         }},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.name);
        for (const char* const method : {"set_health_led", "verify_self_test_result"})
            library.state.set(std::string("refused.") + method, 2);
        messenger->requests.clear();
        messenger->setReply(ByteVector(row.needed - 1));
        EXPECT_TRUE(row.request(tavo).hasEventWithKeyOf(Evt::didNotReceiveValidResponse));
        for (const ByteVector& request : messenger->requests) EXPECT_EQ(request, messenger->requests[0]);
        messenger->setReply(ByteVector(row.needed));
        EXPECT_FALSE(row.request(tavo).hasEventWithKeyOf(Evt::didNotReceiveValidResponse));
    }
}

TEST_F(FailuresTest, WhatTheLibraryRefusesIsAskedOnTheOtherRoad) {
    FakeQuilbo quilbo;
    quilbo.answer(R"(<GET_EMBEDDED_HEALTH_DATA><FANS>
                       <FAN><LABEL VALUE="Fan 1"/><STATUS VALUE="Failed"/></FAN>
                     </FANS></GET_EMBEDDED_HEALTH_DATA>
                     <EVENT_LOG><EVENT DESCRIPTION="second" EVENT_CLASS="0x0B" EVENT_CODE="0x01"/></EVENT_LOG>)");
    ByteVector networkReply(512);
    std::ranges::copy(std::string("second"), networkReply.begin() + 48);
    messenger->addReply(networkReply);
    for (const char* const method : {"temperature_fan_metrics", "get_omber_entries", "get_active_nic"})
        library.state.set(std::string("refused.") + method, 1);

    bool isGood = true;
    EXPECT_EQ(tavo.getFanStatus("Fan 1", isGood).getEventCount(), 0u);
    EXPECT_FALSE(isGood);
    Events events;
    EXPECT_EQ(tavo.getOMBERLog(events).getEventCount(), 0u);
    ASSERT_EQ(events.size(), 1u);
    EXPECT_EQ(events[0].description, "second");
    std::string name;
    EXPECT_EQ(tavo.getTAVO_DNSName(name).getEventCount(), 0u);
    EXPECT_EQ(name, "second");
}

TEST_F(FailuresTest, TheHealthLED_ChangesOnlyInOutputsThatWereRead) {
    const auto reply = [](UINT8 status, UINT8 outputs) {
        ByteVector bytes(28);
        bytes[20] = status;
        bytes[27] = outputs;
        return bytes;
    };
    constexpr UINT8 CAUTION = 1;
    const powercooling::InternalHealthLED_DeviceRecord led = {
        .criticalMask = 0x08, .criticalActiveHigh = true, .cautionMask = 0x04, .cautionActiveHigh = true};
    library.state.set("refused.set_health_led", 2);
    messenger->addReply(reply(3, 0xFF));
    EXPECT_TRUE(tavo.setHealthLedState(CAUTION, led).hasFailureEvents());
    for (const ByteVector& request : messenger->requests)
        EXPECT_EQ(request.at(8), SMIF::IOBITSACCESS_READ_GPO_COMMAND);

    messenger->addReply(reply(0, 0x0B));
    EXPECT_FALSE(tavo.setHealthLedState(CAUTION, led).hasFailureEvents()) << "the second try has worked";
    EXPECT_EQ(messenger->requests.back().at(8), SMIF::IOBITSACCESS_WRITE_GPO_COMMAND);
    EXPECT_EQ(messenger->requests.back().at(27), 0x07);
}

TEST_F(FailuresTest, AFailedSelfTestIsReportedAlsoWithoutName) {
    const auto failureOf = [](const char* test) {
        return Evt::TavoSelfTestFailureGeneric + Msg::TavoSelfTestFailureDetails % std::string(test);
    };
    const ::Event unnamed = failureOf(MSG_TAVO_ERR_SELF_TEST_FAILURE);
    // The library says that something has failed. Then it lists nothing, what is no test, or refuses.
    messenger->addReply(ByteVector(101));
    for (const char* const list : {"lambda state, answers=[[], ['?']]: answers.pop()", "lambda state: ['?']"})
        for (const int refusals : {0, 1}) {
            const InterpreterLock lock;
            boost::python::import("lumra.tavo").attr("_list_failed_tests") = boost::python::eval(list);
            library.state.set("refused.get_failed_self_test", refusals);
            EXPECT_EQ(tavo.getTavoSelfTestResults().getAllEvents(), std::vector<::Event>{unnamed});
        }

    library.state.set("refused.verify_self_test_result", 1);
    ByteVector status(101);
    status[22] = 1 << 5;
    status[23] = 1 << (13 - 8);
    status[25] = 1 << (30 - 24);
    messenger->setReply(status);
    EXPECT_EQ(
        tavo.getTavoSelfTestResults().getAllEvents(),
        (std::vector<::Event>{failureOf(MSG_TAVO_ERR_TAVO_HOOD_REMOVED_TEST_FAILURE), unnamed, unnamed}));
}

}  // namespace
}  // namespace Tavo
