#include <gtest/gtest.h>

#include "events/Errors.h"
#include "events/Evt.h"
#include "events/Msg.h"
#include "mgmt/CommandFactory.h"
#include "mgmt/QAVEX/GetEmbeddedHealthCommand.h"
#include "mgmt/QAVEX/GetOMBERLogCommand.h"
#include "mgmt/QAVEX/PowerCommands.h"
#include "support/DebugLogRecorder.h"
#include "support/FakeInterprocessOperations.h"
#include "support/FakeQuilbo.h"
#include "support/MessageOf.h"

namespace Tavo::QAVEX {
namespace {

class QAVEX_CommandsTest : public testing::Test {
protected:
    template <typename Command>
    EventStatus execute(Command& command, const std::string& reply) {
        quilbo.answer(reply);
        return command.execute();
    }

    FakeQuilbo quilbo;
    QAVEX_Transport transport{boost::make_shared<FakeInterprocessOperations>()};
};

::Event makeFailure(const UserMessage& detail) {
    return ::Event(Evt::generalQAVEX_ScriptError.getKey(), detail);
}

TEST_F(QAVEX_CommandsTest, ScriptsCarryTheLoginOfTheirMode) {
    quilbo.answer("");
    SetPowerCapCommand(transport, 350).execute();
    EXPECT_EQ(quilbo.getScript(), R"(<QAVEX VERSION="2.0">
  <LOGIN USER_LOGIN="writer" PASSWORD="write secret">
    <SERVER_INFO MODE="write">
      <SET_POWER_CAP POWER_CAP="350"/>
    </SERVER_INFO>
  </LOGIN>
</QAVEX>
)");
    SetHostPowerSaverCommand(transport, Max).execute();
    EXPECT_NE(quilbo.getScript().find("<SET_HOST_POWER_SAVER HOST_POWER_SAVER=\"4\"/>"), std::string::npos);
    GetHostPowerSaverCommand(transport).execute();
    EXPECT_NE(quilbo.getScript().find(R"(USER_LOGIN="reader" PASSWORD="read secret">
    <SERVER_INFO MODE="read">
      <GET_HOST_POWER_SAVER_STATUS/>)"),
              std::string::npos);
}

TEST_F(QAVEX_CommandsTest, AMissingTransportIsReportedAndAskedForAgain) {
    struct LateTransportFactory : QAVEX_TransportFactory {
        LateTransportFactory() : QAVEX_TransportFactory(boost::make_shared<FakeInterprocessOperations>()) {}
        boost::shared_ptr<QAVEX_Transport> create() override {
            return ++calls == 1 ? nullptr : QAVEX_TransportFactory::create();
        }
        int calls = 0;
    };
    const auto transports = boost::make_shared<LateTransportFactory>();
    CommandFactory commands(nullptr, nullptr, transports, Tavo_Version());
    EXPECT_THROW(commands.createGetPowerCapCommand(), err::SoftwareAssertionError);
    EXPECT_TRUE(commands.createGetPowerCapCommand());
    EXPECT_TRUE(commands.createGetOMBERLogCommand());
    EXPECT_EQ(transports->calls, 2);
}

TEST_F(QAVEX_CommandsTest, AFaultyLoginFileIsNamedButNotQuoted) {
    for (const char* const contents : {"<a password='secret'", "<a/>"}) {
        quilbo.directory.write("test_components/cpu_ManagementProcessor.xml", contents);
        const std::string message =
            messageOf<err::FileError>([&] { GetPowerCapCommand(transport).execute(); });
        EXPECT_NE(message.find("cpu_ManagementProcessor.xml"), std::string::npos) << message;
        EXPECT_EQ(message.find("secret"), std::string::npos) << message;
    }
}

TEST_F(QAVEX_CommandsTest, RefusalsAreFailures) {
    const struct {
        const char* name;
        const char* reply;
        std::vector<::Event> events;
    } cases[] = {
        {"Response",
         R"(<RESPONSE STATUS="0x0000"/><RESPONSE/><RESPONSE STATUS="0x0001" MESSAGE="No"/>)",
         {makeFailure(Msg::Tavo_QAVEX_Expression % std::string("SET_POWER_CAP")) +
          (Msg::Tavo_QAVEX_ErrorDetails % std::string("No") % std::string("0x0001"))}},
        {"Comment",
         "<!-- ERROR : STATUS= 0x005F\nMESSAGE= Login failed. -->",
         {makeFailure(Msg::Tavo_QAVEX_Expression % std::string("SET_POWER_CAP")) +
          (Msg::Tavo_QAVEX_ErrorDetails % std::string("Login failed.") % std::string("0x005F"))}},
        {"InsideAnotherElement",
         R"(<SET_POWER_CAP><RESPONSE STATUS="0x0002" MESSAGE="No"/></SET_POWER_CAP>)",
         {makeFailure(Msg::Tavo_QAVEX_Expression % std::string("SET_POWER_CAP")) +
          (Msg::Tavo_QAVEX_ErrorDetails % std::string("No") % std::string("0x0002"))}},
        {"None", R"(<RESPONSE STATUS="0x0000" MESSAGE="No error"/>)", {}},
    };
    for (const auto& row : cases) {
        SetPowerCapCommand command(transport, 350);
        EXPECT_EQ(execute(command, row.reply).getAllEvents(), row.events) << row.name;
    }
}

TEST_F(QAVEX_CommandsTest, ARefusalIsFoundInAnyDepth) {
    std::string reply = R"(<RESPONSE STATUS="0x0002"/>)";
    for (const char* const tag : {"<A>", "</A>"}) {
        std::string tags;
        for (int level = 0; level < 200000; ++level) tags += tag;
        reply = tag[1] == '/' ? reply + tags : tags + reply;
    }
    SetPowerCapCommand command(transport, 350);
    EXPECT_EQ(execute(command, reply).getEventCount(), 1u);
}

TEST_F(QAVEX_CommandsTest, ReadsThePowerCap) {
    const UserMessage missing = Msg::Tavo_QAVEX_Expression % std::string("GET_POWER_CAP/POWER_CAP");
    const struct {
        const char* reply;
        std::vector<::Event> events;
        UINT32 cap;
    } cases[] = {
        {"<GET_POWER_CAP><POWER_CAP>250</POWER_CAP></GET_POWER_CAP>", {}, 250},
        {"<GET_POWER_CAP><POWER_CAP>\" OFF \"</POWER_CAP></GET_POWER_CAP>", {Evt::powerCapDisabled}, 0},
        {"<GET_POWER_CAP><POWER_CAP>250 W</POWER_CAP></GET_POWER_CAP>",
         {makeFailure(Msg::numericValueExpected % std::string("250 W"))},
         0},
        {"<GET_POWER_CAP><POWER_CAP>-1</POWER_CAP></GET_POWER_CAP>",
         {makeFailure(Msg::numericValueExpected % std::string("-1"))},
         0},
        {"<GET_POWER_CAP POWER_CAP='250'/>", {makeFailure(missing)}, 0},
    };
    for (const auto& row : cases) {
        GetPowerCapCommand command(transport);
        const EventStatus status = execute(command, row.reply);
        EXPECT_EQ(status.getAllEvents(), row.events) << row.reply;
        if (status.hasFailureEvents())
            EXPECT_NE(messageOf<err::SoftwareAssertionError>([&] {
                          command.getPowerCapValue();
                      }).find("accessor called when data is not valid"),
                      std::string::npos);
        else
            EXPECT_EQ(command.getPowerCapValue(), row.cap) << row.reply;
    }
}

TEST_F(QAVEX_CommandsTest, ReadsTheOtherPowerValues) {
    GetPowerReadingsCommand readings(transport);
    const std::string withoutMaximum = R"(<GET_POWER_READINGS><PRESENT_POWER_READING VALUE="101"/>)"
                                       R"(<MINIMUM_POWER_READING VALUE="99"/></GET_POWER_READINGS>)";
    EXPECT_EQ(
        execute(readings, withoutMaximum).getAllEvents(),
        std::vector<::Event>{makeFailure(Msg::Tavo_QAVEX_Expression %
                                         std::string("GET_POWER_READINGS/MAXIMUM_POWER_READING/@VALUE"))});
    EXPECT_EQ(readings.getPresentPowerReading(), 101u);
    EXPECT_EQ(readings.getMinPowerReading(), 0u);

    GetMinPowerCapCommand lowest(transport);
    execute(lowest, "<GET_MIN_POWER_CAP><MIN_POWER_CAP> \"180\"</MIN_POWER_CAP></GET_MIN_POWER_CAP>");
    EXPECT_EQ(lowest.getMinPowerCapValue(), 180u);

    GetPowerRegulatorCapabilitiesCommand idle(transport);
    const std::string capabilities =
        "<GET_PWREG_CAPABILITIES><IDLEMAXPWR>%1%</IDLEMAXPWR></GET_PWREG_CAPABILITIES>";
    EXPECT_TRUE(execute(idle, Utility::formatText(capabilities.c_str(), " 120")).hasFailureEvents());
    execute(idle, Utility::formatText(capabilities.c_str(), "120"));
    EXPECT_EQ(idle.getIdleMaxPowerValue(), 120u);

    GetHostPWRMicroVerCommand micro(transport);
    std::string version;
    execute(micro, "");
    EXPECT_FALSE(micro.getVersion(version));
    execute(micro, "<GET_HOST_PWR_MICRO_VER><PWR_MICRO VERSION=' 1.0.9 '/></GET_HOST_PWR_MICRO_VER>");
    EXPECT_TRUE(micro.getVersion(version));
    EXPECT_EQ(version, "1.0.9");
}

TEST_F(QAVEX_CommandsTest, ReadsThePowerSaver) {
    const std::pair<const char*, ProcessorPowerRegulatorSetting> words[] = {
        {"OFF", OSControl}, {"MIN", Min}, {"\"AUTO\"", Dynamic}, {"MAX", Max}, {"auto", NoSetting}};
    for (const auto& [word, setting] : words) {
        GetHostPowerSaverCommand command(transport);
        execute(command, Utility::formatText("<GET_HOST_POWER_SAVER HOST_POWER_SAVER='%1%'/>", word));
        EXPECT_EQ(command.getProcessorPowerRegulatorSetting(), setting) << word;
    }
}

TEST_F(QAVEX_CommandsTest, ReadsFansAndPowerSupplies) {
    GetEmbeddedHealthCommand command(transport);
    EXPECT_THROW(command.isFanElementsDetected(), err::SoftwareAssertionError);
    execute(command, R"(<GET_EMBEDDED_HEALTH_DATA>
        <FANS>
          <FAN><LABEL VALUE=" &quot;Fan 3&quot; "/><ZONE VALUE="CPU"/><STATUS VALUE="It is OK"/><SPEED VALUE="40"/></FAN>
          <FAN><LABEL VALUE="Fan 3"/><STATUS VALUE="Failed"/></FAN>
          <FAN><LABEL VALUE="Fan Block 4"/><STATUS VALUE="Failed"/></FAN>
          <FAN><LABEL VALUE="Fan 05"/><STATUS VALUE="Ok"/></FAN>
        </FANS>
        <POWER_SUPPLIES>
          <POWER_SUPPLY_SUMMARY><HIGH_EFFICIENCY_MODE VALUE="Balanced"/></POWER_SUPPLY_SUMMARY>
          <SUPPLY><LABEL VALUE="P/S 1"/><PRESENT VALUE="Yes"/><STATUS VALUE="Good"/><CAPACITY VALUE="800"/></SUPPLY>
          <SUPPLY><LABEL VALUE="P/S 2"/></SUPPLY>
        </POWER_SUPPLIES>
      </GET_EMBEDDED_HEALTH_DATA>)");
    Fan fan;
    ASSERT_TRUE(command.getFan("Fan 3", fan));
    EXPECT_EQ(fan.zone + "," + fan.status + "," + fan.speed, "CPU,It is OK,40");
    EXPECT_FALSE(command.getFan("Fan 4", fan));
    EXPECT_TRUE(command.isFanStatusOK(3));
    for (const UINT8 number : {4, 5, 6}) EXPECT_FALSE(command.isFanStatusOK(number)) << number;

    powercooling::PowerSupplies supplies;
    ASSERT_TRUE(command.getPowerSupplies(supplies));
    ASSERT_EQ(supplies.size(), 2u);
    EXPECT_TRUE(supplies[0].present);
    EXPECT_EQ(supplies[0].status + "," + supplies[0].capacity, "Good,800");
    EXPECT_FALSE(supplies[1].present);
    EXPECT_EQ(supplies[1].highEfficiencyMode, "Balanced");
    powercooling::PowerSupply supply;
    EXPECT_TRUE(command.getPowerSupply("P/S 2", supply));

    GetEmbeddedHealthCommand empty(transport);
    execute(empty, "<GET_EMBEDDED_HEALTH_DATA/>");
    EXPECT_FALSE(empty.isFanElementsDetected());
    EXPECT_FALSE(empty.isSupplyElementsDetected());
    EXPECT_FALSE(empty.getPowerSupplies(supplies));
    EXPECT_EQ(supplies.size(), 2u);
}

TEST_F(QAVEX_CommandsTest, ReadsTheEventLog) {
    GetOMBERLogCommand command(transport);
    execute(command, R"(<EVENT_LOG><EVENT SEVERITY="Caution" CLASS="POST" LAST_UPDATE="[NOT SET]"
        INITIAL_UPDATE="01/02/2024 10:00" COUNT="2" DESCRIPTION="Fan lost" EVENT_CLASS="0x2" EVENT_CODE="0xA1"/>
        <EVENT/></EVENT_LOG>)");
    EXPECT_TRUE(command.isEventElementDetected());
    const Events events = command.getEvents();
    ASSERT_EQ(events.size(), 2u);
    EXPECT_EQ(events[0].severity + "," + events[0].className + "," + events[0].initialUpdate + "," +
                  events[0].lastUpdate + "," + events[0].description + "," + events[0].eventClass + "," +
                  events[0].eventCode + "," + events[0].count,
              "Caution,POST,01/02/2024 10:00,[NOT SET],Fan lost,2,161,2");
    EXPECT_EQ(events[1].severity + events[1].eventCode, "0");

    GetOMBERLogCommand overflowing(transport);
    EXPECT_ANY_THROW(
        execute(overflowing, "<EVENT_LOG><EVENT/><EVENT EVENT_CLASS='0x10000'/><EVENT/></EVENT_LOG>"));
    EXPECT_EQ(overflowing.getEvents().size(), 1u);
    EXPECT_THROW(overflowing.isEventElementDetected(), err::SoftwareAssertionError);
}

}  // namespace
}  // namespace Tavo::QAVEX
