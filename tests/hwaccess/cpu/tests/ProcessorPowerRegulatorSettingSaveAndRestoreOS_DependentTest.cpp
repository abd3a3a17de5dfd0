// The frequencies of all processors change with the test alone, whatever the kernel and its users do.
#include <gtest/gtest.h>

#include "hwaccess/cpu/tests/PowerTestsBench.h"

namespace cpu {
namespace {

TEST(FrequencyControlTest, GovernorsAreChangedOnlyWhenAllCanBePutBack) {
    const std::string processor = "/sys/devices/system/cpu/cpu2/";
    const struct {
        const char* name;
        std::map<std::string, std::string> files;
        bool passes;
    } cases[] = {
        {"SwitchedOff", {{"online", "0\n"}}, true},
        {"Missing", {{"online", "1\n"}}, false},
        {"Empty", {{"cpufreq/scaling_governor", "\n"}}, false},
        {"NoWord", {{"cpufreq/scaling_governor", "performance; reboot\n"}}, false},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.name);
        Bench bench;
        for (const auto& [name, contents] : row.files)
            bench.frequencies->files->write(processor + name, contents);
        bench.test = CPUFREQ.make(bench);
        RecordingFacade facade;
        bench.run(facade);
        EXPECT_EQ(facade.events.hasFailureEvents(), !row.passes);
        EXPECT_EQ(bench.server.calls["echo"] != 0, row.passes);
        EXPECT_TRUE(bench.isAsBefore());
    }
}

TEST(FrequencyControlTest, FrequenciesChangeOnEveryDriverAndWithEveryLimit) {
    const struct {
        const char* name;
        const char* governors;
        bool hasModule;
        const char* minimum;
        const char* minimumOfDriver;
    } cases[] = {
        {"MinimumRaised", "performance powersave userspace", true, "9", "1"},
        {"MinimumOfDriverRaised", "performance powersave userspace", true, "1", "9"},
        {"GovernorInAModule", "performance powersave", true, "1", "1"},
        {"NoGovernorForIt", "performance powersave", false, "1", "1"},
        {"NoGovernorForItAndMinimumRaised", "performance powersave", false, "9", "1"},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.name);
        Bench bench;
        bench.frequencies->write("scaling_available_governors", row.governors);
        bench.frequencies->write("scaling_min_freq", row.minimum);
        bench.frequencies->hasModule = row.hasModule;
        bench.frequencies->minimumOfDriver = row.minimumOfDriver;
        const auto settings = bench.getSettings();
        bench.test = CPUFREQ.make(bench);
        RecordingFacade facade;
        bench.run(facade);
        EXPECT_FALSE(facade.events.hasFailureEvents());
        EXPECT_EQ(bench.getSettings(), settings);
        EXPECT_FALSE(bench.frequencies->isLoaded);
    }
}

TEST(FrequencyControlTest, AProgramThatSetsTheLimitsBackIsNamedAsAReason) {
    Bench bench;
    bench.server.onCall = [&](const std::string& operation) {
        if (operation != "stress") return;
        bench.frequencies->files->write(FrequencyFiles::MAXIMUM, "9\n");
        bench.server.frequency = 9;
    };
    bench.test = CPUFREQ.make(bench);
    RecordingFacade facade;
    bench.run(facade);
    EXPECT_EQ(facade.events.getAllEvents(),
              std::vector<Event>{Evt::powerStateTransitionFailure + Msg::frequencyLimitsChanged});
}

TEST(FrequencyControlTest, AGovernorIsPutBackAsItWasTuned) {
    Bench bench;
    const std::map<std::string, std::string> tuning = {
        {"/sys/devices/system/cpu/cpufreq/performance/up_threshold", "40"},        // of all processors
        {"/sys/devices/system/cpu/cpu1/cpufreq/powersave/rate_limit_us", "7000"},  // of one
    };
    const auto tune = [&](const std::string& file, const std::string& value) {
        bench.frequencies->files->write(file, value + "\n");
    };
    for (const auto& [file, value] : tuning) tune(file, value);
    // Linux forgets it once no processor has the governor.
    bench.server.onCall = [&](const std::string&) {
        if (bench.frequencies->getGovernors() == "userspace userspace")
            for (const auto& [file, value] : tuning) tune(file, "1");
    };
    bench.test = CPUFREQ.make(bench);
    RecordingFacade facade;
    bench.run(facade);
    EXPECT_FALSE(facade.events.hasFailureEvents());
    for (const auto& [file, value] : tuning)
        EXPECT_EQ(bench.frequencies->files->readTextFileContents(file), value) << file;
}

TEST(FrequencyControlTest, AFrequencyThatTheUserHasChosenIsPutBack) {
    Bench bench;
    bench.frequencies->choose("userspace", "5");
    bench.test = CPUFREQ.make(bench);
    RecordingFacade facade;
    bench.run(facade);
    EXPECT_EQ(bench.frequencies->getGovernors(), "performance userspace");
    EXPECT_EQ(bench.frequencies->files->readTextFileContents(FrequencyFiles::FREQUENCY), "5");
}

TEST(FrequencyControlTest, AFrequencyEndsWithTheGovernorThatLeftItToTheUser) {
    Bench bench;
    bench.frequencies->choose("userspace", "5");
    bench.server.onCall = [&](const std::string& operation) {
        if (bench.server.frequency == 1) bench.server.refused[operation] = 1 << 30;
    };
    bench.test = CPUFREQ.make(bench);
    RecordingFacade facade;
    bench.run(facade);
    EXPECT_EQ(bench.owed.getReport().getEventCount(), 1u);

    bench.server.onCall = nullptr;
    bench.server.refused.clear();
    bench.frequencies->choose("powersave", "<unsupported>");
    RecordingFacade next;
    bench.run(next);
    EXPECT_FALSE(next.events.hasFailureEvents());
    EXPECT_TRUE(bench.isAsBefore());
}

TEST(FrequencyControlTest, AGovernorThatIsPickedDuringATestKeepsNoOtherFromRunning) {
    Bench bench;
    bench.frequencies->choose("userspace", "5");
    bench.server.onCall = [&](const std::string& operation) {
        if (operation == "stress" && bench.server.frequency == 9)
            bench.frequencies->choose("powersave", "<unsupported>");
    };
    bench.test = CPUFREQ.make(bench);
    RecordingFacade facade;
    bench.run(facade);
    EXPECT_EQ(facade.events.getAllEvents(),
              std::vector<Event>{Evt::shellCommandFailure + Msg::actualExpected % 1 % 0 +
                                 Msg::command % (std::string("echo 1 > ") + FrequencyFiles::FREQUENCY)});
    EXPECT_TRUE(bench.isAsBefore());

    bench.server.onCall = nullptr;
    RecordingFacade next;
    bench.run(next);
    EXPECT_FALSE(next.events.hasFailureEvents());
    EXPECT_TRUE(bench.isAsBefore());
}

TEST(FrequencyControlTest, AChosenFrequencyIsPutBackByTheNextTestThoughALimitHasMovedIt) {
    Bench bench;
    bench.frequencies->write("scaling_min_freq", "3");
    bench.frequencies->choose("userspace", "5");
    bench.server.onCall = [&](const std::string& operation) {
        // From the putting back of the frequency on.
        if (bench.server.frequency == 3) bench.server.refused[operation] = 1 << 30;
    };
    bench.test = CPUFREQ.make(bench);
    RecordingFacade facade;
    bench.run(facade);
    EXPECT_EQ(bench.frequencies->files->readTextFileContents(FrequencyFiles::FREQUENCY), "3");

    bench.server.onCall = nullptr;
    bench.server.refused.clear();
    EXPECT_FALSE(bench.owed.pay().hasFailureEvents());
    EXPECT_EQ(bench.frequencies->files->readTextFileContents(FrequencyFiles::FREQUENCY), "5");
}

TEST(FrequencyControlTest, OnlyALimitThatSomebodyHasChosenIsPutBack) {
    const struct {
        const char* name;
        const char* chosen;
        const char* before;  // what the server allows
        const char* during;
        const char* afterwards;
        unsigned int cancelAtCall = 0;
        const char* changesWith = "stress";
    } cases[] = {
        {"Chosen", "7", "9", "9", "7"},          {"ChosenAndHotInBetween", "7", "9", "6", "7"},
        {"HotInBetween", "9", "9", "6", "9"},    {"HotAtTheStart", "9", "6", "9", "9"},
        {"HotAllTheTime", "9", "6", "6", "9"},   {"HotAndCanceledWhileFast", "9", "6", "6", "9", 3},
        {"HeldAtTheLowest", "9", "1", "1", "9"}, {"HotUntilTheFirstChange", "9", "6", "9", "9", 0, "echo"},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.name);
        Bench bench;
        bench.frequencies->highest = row.before;
        bench.frequencies->execute(std::string("echo ") + row.chosen + " > " + FrequencyFiles::MAXIMUM);
        bench.frequencies->execute(std::string("echo performance > ") + FrequencyFiles::GOVERNOR[0]);
        bench.server.onCall = [&](const std::string& operation) {
            if (operation == row.changesWith) bench.frequencies->highest = row.during;
        };
        bench.test = CPUFREQ.make(bench);
        RecordingFacade facade;
        facade.cancelAtCall = row.cancelAtCall;
        bench.run(facade);
        bench.frequencies->highest = "9";
        bench.frequencies->execute(std::string("echo performance > ") + FrequencyFiles::GOVERNOR[0]);
        EXPECT_EQ(bench.frequencies->files->readTextFileContents(FrequencyFiles::MAXIMUM), row.afterwards);
    }
}

TEST(FrequencyControlTest, AChosenLimitIsPutBackThoughLinuxAppliesNoneLate) {
    Bench bench;
    bench.frequencies->write("scaling_max_freq", "7");
    const auto settings = bench.getSettings();
    bench.server.onCall = [&](const std::string& operation) {
        // The governor after the first "no limit".
        if (operation != "echo" || bench.server.calls[operation] != 3) return;
        bench.server.refused[operation] = 1;
        bench.frequencies->files->write(FrequencyFiles::MAXIMUM, "7\n");
    };
    bench.test = CPUFREQ.make(bench);
    RecordingFacade facade;
    bench.run(facade);
    EXPECT_EQ(bench.getSettings(), settings);
}

TEST(FrequencyControlTest, AMinimumIsPutBackThoughHeatHidesIt) {
    const std::string online = "/sys/devices/system/cpu/cpu1/online";
    Bench bench;
    bench.frequencies->files->write(online, "1\n");
    bench.server.onCall = [&](const std::string& operation) {
        if (operation == "stress" && bench.server.frequency == 9)
            bench.frequencies->files->write(online, "0\n");
    };
    bench.test = CPUFREQ.make(bench);
    RecordingFacade facade;
    bench.run(facade);
    EXPECT_EQ(bench.owed.getReport().getEventCount(), 1u);
    bench.server.onCall = nullptr;
    bench.frequencies->files->write(online, "1\n");
    bench.frequencies->highest = "6";
    bench.frequencies->execute("echo userspace > " + FrequencyFiles::GOVERNOR[1]);
    EXPECT_FALSE(bench.owed.pay().hasFailureEvents());
    EXPECT_EQ(bench.owed.getReport().getEventCount(), 0u);
    bench.frequencies->highest = "9";
    bench.frequencies->execute("echo powersave > " + FrequencyFiles::GOVERNOR[1]);
    bench.frequencies->execute("echo performance > " + FrequencyFiles::GOVERNOR[0]);
    EXPECT_EQ(bench.frequencies->getLimits(), "1919");
}

TEST(FrequencyControlTest, AProcessorThatIsSwitchedOffDuringATestHindersNoOther) {
    const std::string online = "/sys/devices/system/cpu/cpu1/online";
    Bench bench;
    bench.frequencies->files->write(online, "1\n");
    bench.server.onCall = [&](const std::string& operation) {
        if (operation == "stress" && bench.server.frequency == 1)
            bench.frequencies->files->write(online, "0\n");
    };
    bench.test = CPUFREQ.make(bench);
    const Event missing = Evt::logicalProcessorMissing + Msg::logicalProcessorN % std::string("1");
    RecordingFacade facade;
    bench.run(facade);
    EXPECT_TRUE(facade.events.hasFailureEvents());
    for (const Event& event : facade.events) EXPECT_EQ(event, missing);

    for (const Kind& kind : ALL) {
        SCOPED_TRACE(kind.name);
        bench.test = kind.make(bench);
        RecordingFacade next;
        bench.run(next);
        EXPECT_FALSE(next.events.hasFailureEvents());
        EXPECT_EQ(bench.owed.getReport().getEventCount(), 1u);
    }
    const long long start = bench.time->getMilliseconds();
    EXPECT_FALSE(bench.owed.pay().hasFailureEvents());
    EXPECT_EQ(bench.time->getMilliseconds(), start);

    bench.frequencies->files->write(online, "1\n");
    EXPECT_FALSE(bench.owed.pay().hasFailureEvents());
    EXPECT_EQ(bench.owed.getReport().getEventCount(), 0u);
    EXPECT_TRUE(bench.isAsBefore());
}

}  // namespace
}  // namespace cpu
