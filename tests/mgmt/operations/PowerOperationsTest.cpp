// What the power operations do when the simulated management processor refuses or fails.
#include <gtest/gtest.h>

#include <boost/algorithm/string/join.hpp>

#include "events/Evt.h"
#include "support/SimulatedManagementProcessor.h"

namespace {

using namespace Tavo;

class PowerOperationsTest : public testing::Test {
protected:
    void refuse(const std::string& request, int times = 99) { state.set("refused." + request, times); }

    SimulatedManagementProcessor processor;
    const simulator::State& state = processor.state;
    const boost::shared_ptr<Tavo_Operations> tavo = processor.createOperations();
};

TEST_F(PowerOperationsTest, APowerCapThatNoRoadSetsIsAFailure) {
    refuse("set_limit_in_watts");
    refuse("SET_POWER_CAP");
    EXPECT_TRUE(tavo->setPowerCap(200).hasFailureEvents());
    EXPECT_EQ(state.get("powerCap"), "");
}

TEST_F(PowerOperationsTest, WithoutALowestCapTheIdleServersPowerCounts) {
    UINT32 watts = 7;
    refuse("GET_MIN_POWER_CAP", 1);
    EXPECT_EQ(tavo->getMinPowerCap(watts).getEventCount(), 0u);
    EXPECT_EQ(watts, simulator::USUAL_IDLE_MAXIMUM_POWER);
    refuse("GET_MIN_POWER_CAP");
    refuse("GET_PWREG_CAPABILITIES");
    watts = 7;
    EXPECT_EQ(tavo->getMinPowerCap(watts).getEventCount(), 2u);
    EXPECT_EQ(watts, 7u);
}

TEST_F(PowerOperationsTest, ARegulatorSettingIsWaitedFor) {
    refuse("set_power_regulator_mode");
    refuse("SET_HOST_POWER_SAVER", 2);
    EXPECT_FALSE(tavo->setProcessorPowerRegulatorSetting(Min).hasFailureEvents());
    EXPECT_EQ(state.get("regulator"), "Min");

    state.set(simulator::SETTINGS_KEPT, 1);
    for (const int refusals : {99, 0}) {  // by quilbo, then by the library
        refuse("set_power_regulator_mode", refusals);
        const long long start = processor.time->getMilliseconds();
        EXPECT_TRUE(tavo->setProcessorPowerRegulatorSetting(Max).hasEventWithKeyOf(
            Evt::powerRegulatorSettingWasNotSet));
        EXPECT_EQ(processor.time->getMilliseconds() - start, 40000);
    }
    EXPECT_EQ(state.get("regulator"), "Min");
}

TEST_F(PowerOperationsTest, AfterARefusedCommitTheLibraryIsNotBelievedUntilOneWorks) {
    refuse("commit_all_data");
    refuse("SET_POWER_CAP", 1);
    EXPECT_TRUE(tavo->setPowerCap(200).hasFailureEvents());
    UINT32 watts = 1;
    EXPECT_FALSE(tavo->getPowerCap(watts).hasFailureEvents());
    EXPECT_EQ(watts, 0u);
    EXPECT_FALSE(tavo->setPowerCap(200).hasFailureEvents());
    EXPECT_EQ(state.get("powerCap"), "200");

    refuse("SET_HOST_POWER_SAVER", 1);
    EXPECT_FALSE(tavo->setProcessorPowerRegulatorSetting(Max).hasFailureEvents());
    EXPECT_EQ(state.get("regulator"), "Max");

    refuse("commit_all_data", 0);
    refuse("GET_POWER_CAP");
    EXPECT_FALSE(tavo->setPowerCap(250).hasFailureEvents());
    EXPECT_FALSE(tavo->getPowerCap(watts).hasFailureEvents());
    EXPECT_EQ(watts, 250u);
}

TEST_F(PowerOperationsTest, TheRegulatorIsPutBackAlsoWhenNobodySaysThatItWasSet) {
    state.set("regulator", std::string("Min"));
    { const auto guard = tavo->createProcessorPowerRegulatorSettingSetAndRestore(Dynamic); }
    EXPECT_EQ(state.get("regulator"), "Min");

    // Sets the regulator to 4, Max, and says nothing of it.
    processor.quilbo.program(FakeQuilbo::getBuiltProgram() +
                             R"( "$@"; ! grep -q 'POWER_SAVER="4"' "$2" || { rm -f "$4"; exit 1; })");
    EXPECT_TRUE(
        tavo->createProcessorPowerRegulatorSettingSetAndRestore(Max)->getEventStatus().hasFailureEvents());
    EXPECT_EQ(state.get("regulator"), "Min");
}

TEST_F(PowerOperationsTest, ARegulatorSettingThatNobodyKnowsStays) {
    processor.quilbo.program(FakeQuilbo::getBuiltProgram() + R"( "$@"; sed -i s/AUTO/ODD/ "$4")");
    const auto guard = tavo->createProcessorPowerRegulatorSettingSetAndRestore(Max);
    EXPECT_EQ(state.get("regulator"), "");
}

TEST_F(PowerOperationsTest, SignalsTellWhyTheProcessorsAreHot) {
    const std::string hot = "gpi.0=32";
    const struct {
        std::vector<std::string> signals;
        const char* reasons;  // their first words
        std::size_t failures;
    } cases[] = {
        {{}, "", 0},
        {{hot}, "PROCHOT_ASSERTED, Undetermined Throttling Reason", 1},
        {{hot, "gpi.7=10"}, "PROCHOT_ASSERTED, Prochot CPU0_CH345_DIMM_ALERT", 1},
        {{hot, "gpo.5=4", "register.54=3", "register.182=2"},
         "PROCHOT_ASSERTED, Prochot ForcePr, Prochot vrdOvertemp, Prochot eBrakeStatus, Prochot FPT",
         4},
        {{hot, "halvern.56=02 01 32 00 05 14 00"},
         "PROCHOT_ASSERTED, Nodes are being throttled by the Chassis Power Management Controller",
         1},
    };
    for (const auto& row : cases) {
        for (const std::string& signal : row.signals)
            state.set(signal.substr(0, signal.find('=')), signal.substr(signal.find('=') + 1));
        bool isAsserted = row.signals.empty();
        std::vector<std::string> reasons;
        const EventStatus status = tavo->getProchotReasons(isAsserted, reasons);
        for (std::string& reason : reasons) reason.erase(std::min(reason.find(':'), reason.size()));
        EXPECT_EQ(isAsserted, !row.signals.empty());
        EXPECT_EQ(boost::join(reasons, ", "), row.reasons);
        EXPECT_EQ(status.getEventsByCategory(EventCategorySet(FAILURE)).size(), row.failures) << row.reasons;
        for (const std::string& signal : row.signals) state.set(signal.substr(0, signal.find('=')), "");
    }
}

}  // namespace
