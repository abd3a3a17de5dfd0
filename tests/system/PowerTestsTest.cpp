// The tests that change how a server works, from the host's command to the verdict: on sound servers, where
// the user may cancel, and on faulty ones.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <ranges>
#include <semaphore>
#include <sstream>
#include <thread>

#include "LoadedComponent.h"
#include "simulator/management_processor/State.h"
#include "support/HostsPython.h"
#include "support/RunCommand.h"
#include "support/RunDirectory.h"
#include "support/SavedDevices.h"

namespace {

namespace fs = std::filesystem;
using testing::HasSubstr;

struct Fault {
    std::vector<std::string> state;  // names of values that make it
    std::string failure;
};

struct Case {
    std::string name;
    std::string serverOptions;
    std::string test;
    std::vector<Fault> faults;
    std::vector<std::string> writes = {};  // the requests that set what the management processor holds
    std::string change = "";               // what the reply tells when they are refused at the end
};

void PrintTo(const Case& row, std::ostream* output) {
    *output << row.name;
}

/// All that the tests change, as text.
std::string readSettings() {
    const simulator::State state;
    std::ostringstream settings;
    settings << state.get(simulator::POWER_CAP) << " W, " << state.get("regulator");
    for (const fs::directory_entry& processor : fs::directory_iterator("/sys/devices/system/cpu")) {
        for (const char* const file : {"scaling_governor", "scaling_min_freq", "scaling_max_freq"}) {
            std::string value;
            if (std::ifstream(processor.path() / "cpufreq" / file) >> value) settings << ", " << value;
        }
    }
    return settings.str();
}

class PowerTestsTest : public testing::TestWithParam<Case> {
protected:
    static bool isOnServer() { return std::getenv("UMOCKDEV_DIR"); }
    /// The same test again, on the row's server.
    static void runOnItsServer() {
        const testing::TestInfo& test = *testing::UnitTest::GetInstance()->current_test_info();
        runOnSimulatedServer(
            std::string("system_tests --gtest_filter=") + test.test_suite_name() + "." + test.name(),
            "--state powerCap=350 --state regulator=OSControl " + GetParam().serverOptions);
    }

    void startComponent() const {
        fs::current_path(directory.getPath());
        static const LoadedComponent loaded(LoadedComponent::builtLibrary());
        component = &loaded;
        for (const char* const language : {"de", "en"}) component->InitializeTCTranslator(language);
        EXPECT_ANY_THROW(component->InitializeTCTranslator("refused"));
        component->Initialize("<testComponent component='cpu'/>");
        // Never released; kept where the leak check sees it.
        [[maybe_unused]] static const char* const answer = component->SetCallback(callback);
        component->execute("<id tcSaveFilename='" + devices + "'/>");
        changeSavedDevices(devices, {{"vendor_ID", "GenuineIntel"}, {"supportsPowerCapping", "Yes"}});
        settings = readSettings();
    }
    /// The reply to `runTest`. What the host does on a change it does in each callback as long as the server
    /// isn't as it was.
    std::string run(const std::string& test, void (*doOnChange)() = nullptr) const {
        onChange = doOnChange;
        return component->execute("<runTest tcLoadFilename='" + devices + "' " + test + "/>");
    }
    /// After which the server is as it was.
    std::string runAndCompare(const std::string& test, void (*doOnChange)() = nullptr) const {
        const std::string reply = run(test, doOnChange);
        EXPECT_EQ(readSettings(), settings);
        return reply;
    }
    static void refuse(int times) {
        for (const std::string& request : GetParam().writes)
            simulator::State().set("refused." + request, times);
    }
    static void cancel() { component->ExecuteXMLCommand("<cancelTest/>"); }  // throws

    static inline const LoadedComponent* component;

private:
    static char* callback(char const*) {
        if (onChange && readSettings() != settings) onChange();
        return nullptr;
    }

    static inline std::string settings;  // at the start
    static inline void (*onChange)();

    const RunDirectory directory;
    const std::string devices = directory / "devices.xml";
};

TEST_P(PowerTestsTest, TellSoundServersFromFaultyOnesAndLeaveThemAsTheyWere) {
    if (!isOnServer()) return runOnItsServer();
    startComponent();
    const Case& row = GetParam();
    EXPECT_THAT(runAndCompare(row.test, cancel), HasSubstr("currentState=\"canceled\""));
    EXPECT_THAT(runAndCompare(row.test), HasSubstr("currentState=\"passed\""));
    const simulator::State state;
    for (const Fault& fault : row.faults) {
        for (const std::string& name : fault.state) state.set(name, 1);
        EXPECT_THAT(runAndCompare(row.test + " retries='0'"),
                    AllOf(HasSubstr("currentState=\"failed\""), HasSubstr(fault.failure)));
        for (const std::string& name : fault.state) state.set(name, 0);
    }
}

TEST_P(PowerTestsTest, AHostThatExitsInTheMiddleLeavesTheServerAsItWas) {
    if (!isOnServer()) return runOnItsServer();
    const std::string before = readSettings();
    EXPECT_EXIT(
        {
            startComponent();
            run(GetParam().test, [] { std::exit(7); });
        },
        testing::ExitedWithCode(7), "");
    EXPECT_EQ(readSettings(), before);
    EXPECT_EQ(simulator::State().getNumber("sessions", -1), 0);
}

TEST_P(PowerTestsTest, WhenPythonEndsInTheMiddleTheServerIsAsItWas) {
    if (!isOnServer()) return runOnItsServer();
    const std::string before = readSettings();
    const auto end = [&] {
        startComponent();
        const HostsPython python;
        static std::counting_semaphore changed(0);
        std::thread([&] {
            const int state = python.takeLock();
            run(GetParam().test, [] {
                component->InitializeTCTranslator("en");  // the test goes on in the component before
                changed.release();
            });
            python.releaseLock(state);
        }).detach();
        changed.acquire();
        python.takeLock();
        python.end();
        std::_Exit(7);  // without exit handlers, like a program that Ctrl-C ends
    };
    EXPECT_EXIT(end(), testing::ExitedWithCode(7), "");
    EXPECT_EQ(readSettings(), before);
    EXPECT_EQ(simulator::State().getNumber("sessions", -1), 0);
}

class PowerTestsTestWithRefusals : public PowerTestsTest {};

TEST_P(PowerTestsTestWithRefusals, WhatStaysChangedIsToldAndPutBackByTheNextCommand) {
    if (!isOnServer()) return runOnItsServer();
    startComponent();
    EXPECT_THAT(run(GetParam().test + " retries='0'", [] { refuse(99); }),
                AllOf(HasSubstr("currentState=\"failed\""), HasSubstr(GetParam().change)));
    refuse(0);
    EXPECT_THAT(runAndCompare("test='FloatingPointOperation' device='processorPackage1'"),
                AllOf(HasSubstr("currentState=\"passed\""), Not(HasSubstr("warning"))));
}

// On a server that regulates its processors backwards, noise can't pass for a slow-down.
const Fault WITHOUT_EFFECT = {{simulator::SLOWED_BACKWARDS},
                              "A processor is not faster in its high power state than in its low one"};
const std::string NOT_THROTTLED = "A processor did not slow down when its power was limited";

const Case CASES[] = {
    {"ThrottleCheck",
     "--time-lapse 30",
     "test='ThrottleCheck' device='processorSubsystem1' durationInMinutes='1'",
     {{{simulator::TOO_HOT}, "A processor became too hot and slowed down"},
      {{simulator::TOO_HOT, simulator::HEAT_ONLY_COUNTED}, "A processor became too hot and slowed down"}},
     {"SET_HOST_POWER_SAVER"},
     "Power regulator: now Max, before the test OSControl"},
    {"Frequency",
     "--time-lapse 20 --state faultyProcessor=0",
     "test='PowerStateSwitching' device='processorPackage1'",
     {WITHOUT_EFFECT}},
    {"Regulator",
     "--time-lapse 20 --no-ipmi --state refused.set_power_regulator_mode=999",  // by quilbo alone
     "test='PowerStateSwitching' device='processorPackage1'",
     {WITHOUT_EFFECT},
     {"set_power_regulator_mode", "SET_HOST_POWER_SAVER"},
     "Power regulator: now Max, before the test OSControl"},
    {"Throttling",
     "--time-lapse 0.5",  // its stresses are too short for a busy machine
     "test='ForcePowerReduction' device='processorPackage1'",
     {{{simulator::TOO_HOT}, "A processor slowed down before its power was limited"},
      {{simulator::NEVER_THROTTLED}, NOT_THROTTLED},
      {{simulator::SETTINGS_KEPT}, "The server accepted a power limit, but does not apply it"},
      {{"refused.set_limit_in_watts", "refused.SET_POWER_CAP"}, "Command or element: SET_POWER_CAP"}},
     {"commit_all_data", "SET_POWER_CAP"},
     "Power limit in watts (0: none): now 180, before the test 350"},
    {"DutyCycle",
     "--time-lapse 10 --system-id 1A2B",
     "test='ForcePowerReduction' device='processorPackage1'",
     {{{simulator::DUTY_CYCLE_FROZEN}, NOT_THROTTLED}}},
};
INSTANTIATE_TEST_SUITE_P(Servers, PowerTestsTest, testing::ValuesIn(CASES),
                         testing::PrintToStringParamName());

auto refusing = std::views::filter(CASES, [](const Case& row) { return !row.writes.empty(); });
INSTANTIATE_TEST_SUITE_P(Servers, PowerTestsTestWithRefusals,
                         testing::ValuesIn(refusing.begin(), refusing.end()),
                         testing::PrintToStringParamName());

}  // namespace
