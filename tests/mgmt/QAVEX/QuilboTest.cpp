// The commands against the simulated management processor.
#include <gtest/gtest.h>

#include "events/Errors.h"
#include "events/Evt.h"
#include "mgmt/CommandFactory.h"
#include "mgmt/ProcessorPowerRegulatorSettingSetAndRestore.h"
#include "mgmt/QAVEX/GetEmbeddedHealthCommand.h"
#include "mgmt/QAVEX/GetOMBERLogCommand.h"
#include "mgmt/QAVEX/PowerCommands.h"
#include "simulator/management_processor/State.h"
#include "support/FakeInterprocessOperations.h"
#include "support/FakeQuilbo.h"

namespace Tavo::QAVEX {
namespace {

class QuilboTest : public testing::Test {
protected:
    QuilboTest() {
        quilbo.useBuiltProgram();
        setState("lowestPowerCap", "200");
        ::setenv(simulator::State::VARIABLE, (quilbo.directory / "state").c_str(), 1);
    }
    ~QuilboTest() override { ::unsetenv(simulator::State::VARIABLE); }

    void setState(const std::string& name, const std::string& value) {
        quilbo.directory.write("state/" + name, value);
    }

    FakeQuilbo quilbo;
    QAVEX_Transport transport{boost::make_shared<FakeInterprocessOperations>()};
};

TEST_F(QuilboTest, WhatIsSetReadsBack) {
    GetMinPowerCapCommand lowest(transport);
    EXPECT_EQ(lowest.execute().getEventCount(), 0u);
    EXPECT_EQ(lowest.getMinPowerCapValue(), 200u);
    for (const UINT32 watts : {200, 0}) {
        EXPECT_EQ(SetPowerCapCommand(transport, watts).execute().getEventCount(), 0u);
        GetPowerCapCommand cap(transport);
        EXPECT_EQ(cap.execute().hasEventWithKeyOf(Evt::powerCapDisabled), watts == 0);
        EXPECT_EQ(cap.getPowerCapValue(), watts);
    }
    for (const ProcessorPowerRegulatorSetting setting : {OSControl, Min, Dynamic, Max}) {
        EXPECT_EQ(SetHostPowerSaverCommand(transport, setting).execute().getEventCount(), 0u);
        GetHostPowerSaverCommand saver(transport);
        saver.execute();
        EXPECT_EQ(saver.getProcessorPowerRegulatorSetting(), setting);
    }
}

TEST_F(QuilboTest, TheRegulatorIsPutBackUnlessSomebodyElseSeesToIt) {
    const auto factory = boost::make_shared<CommandFactory>(
        nullptr, nullptr,
        boost::make_shared<QAVEX_TransportFactory>(boost::make_shared<FakeInterprocessOperations>()), TAVO_5);
    const auto getRegulator = [&] {
        GetHostPowerSaverCommand saver(transport);
        saver.execute();
        return saver.getProcessorPowerRegulatorSetting();
    };
    const std::string logins = "test_components/cpu_ManagementProcessor.xml";
    const std::string valid = TextFileAccessor(quilbo.directory / logins).readContents();
    const auto allowWriting = [&](bool allowed) {
        const std::size_t write = valid.find("password=", valid.find("mode=\"write\"")) + 10;
        quilbo.directory.write(logins, allowed ? valid : std::string(valid).insert(write, "no"));
    };
    ASSERT_EQ(SetHostPowerSaverCommand(transport, Dynamic).execute().getEventCount(), 0u);

    allowWriting(false);
    {
        ProcessorPowerRegulatorSettingSetAndRestore guard(factory, Max);
        EXPECT_TRUE(guard.getEventStatus().hasFailureEvents());
        EXPECT_TRUE(guard.write(Max).hasFailureEvents());
    }
    allowWriting(true);
    {
        const ProcessorPowerRegulatorSettingSetAndRestore guard(factory, Max);
        EXPECT_EQ(getRegulator(), Max);
    }
    EXPECT_EQ(getRegulator(), Dynamic);
    ProcessorPowerRegulatorSettingSetAndRestore(factory, Max).release();
    EXPECT_EQ(getRegulator(), Max);
}

TEST_F(QuilboTest, DescribesTheServer) {
    GetPowerReadingsCommand readings(transport);
    EXPECT_EQ(readings.execute().getEventCount(), 0u);
    EXPECT_GT(readings.getMaxPowerReading(), readings.getMinPowerReading());
    GetPowerRegulatorCapabilitiesCommand capabilities(transport);
    EXPECT_EQ(capabilities.execute().getEventCount(), 0u);
    GetHostPWRMicroVerCommand microcontroller(transport);
    microcontroller.execute();
    std::string version;
    EXPECT_TRUE(microcontroller.getVersion(version));

    setState("fans", "Fan 1|System|Failed|0\nFan 2|System|OK|24\n");
    GetEmbeddedHealthCommand health(transport);
    health.execute();
    EXPECT_FALSE(health.isFanStatusOK(1));
    EXPECT_TRUE(health.isFanStatusOK(2));
    EXPECT_TRUE(health.isSupplyElementsDetected());
    GetOMBERLogCommand log(transport);
    log.execute();
    EXPECT_TRUE(log.isEventElementDetected());
}

TEST_F(QuilboTest, RefusesAndFallsSilentOnRequest) {
    SetPowerCapCommand command(transport, 250);
    setState("refused.SET_POWER_CAP", "1");
    EXPECT_TRUE(command.execute().hasFailureEvents());
    setState("quilboSilent", "1");
    EXPECT_THROW(command.execute(), err::FileOpenError);
    EXPECT_FALSE(command.execute().hasFailureEvents());

    quilbo.directory.write("test_components/cpu_ManagementProcessor.xml",
                           "<a><login mode='write' user='admin' password='guessed'/></a>");
    EXPECT_TRUE(command.execute().hasFailureEvents());
}

}  // namespace
}  // namespace Tavo::QAVEX
