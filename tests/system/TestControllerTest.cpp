// What a user of the test controller sees of long tests, of Ctrl-C and of edited devices.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <csignal>

#include "Progress.h"
#include "support/MessageOf.h"
#include "support/RunCommand.h"
#include "support/TemporaryDirectory.h"

namespace {

using testing::AllOf;
using testing::ContainsRegex;
using testing::HasSubstr;
using testing::Not;

TEST(RemainingTimeTest, SteadyTestsAreForetold) {
    const struct {
        unsigned int slices;  // of 15 s each
        unsigned int completed;
        const char* text;
    } cases[] = {
        {80, 2, ""},
        {80, 4, "about 18 min left"},
        {80, 79, "about 13 s left"},
        {80, 80, ""},
        {4000, 20, "more than 8 h 15 min left"},
        {4000, 40, "about 16 h 18 min left"},
    };
    for (const auto& row : cases) {
        RemainingTime time;
        for (unsigned int slice = 0; slice <= row.completed; ++slice)
            time.report(slice * 100 / row.slices, slice * 15 + slice % 2 * 0.1);
        EXPECT_EQ(time.describe(), row.text) << row.completed << " of " << row.slices;
    }
}

TEST(RemainingTimeTest, OfOthersNothingIsSaid) {
    RemainingTime time;
    const std::pair<unsigned int, double> reports[] = {{0, 0},   {14, 0.01}, {28, 0.3}, {42, 1.5},
                                                       {57, 11}, {71, 11.3}, {85, 38}};
    for (const auto& [percent, seconds] : reports) {
        time.report(percent, seconds);
        EXPECT_EQ(time.describe(), "") << percent;
    }
}

TEST(ProgressTest, EachFurtherAttemptIsNamed) {
    testing::internal::CaptureStdout();
    Progress progress;
    for (const unsigned int percent : {0, 0, 40, 100, 0, 5}) progress.show(percent);
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "  The test has failed and is tried again\n");
}

/// All that the controller says, and its exit status.
std::string runOnInterruptedComponent(const std::string& arguments, int signal = SIGINT) {
    const std::string programs = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    // Under nohup the tests ignore a lost terminal.
    return runCommand("{ env --default-signal=HUP SIGNAL=" + std::to_string(signal) + " " + programs +
                      "/test_controller --library " + programs + "/libinterrupted_component.so " + arguments +
                      "; echo status $?; } 2>&1");
}

TEST(TestControllerTest, CtrlC_KillAndALostTerminalCancel) {
    for (const int signal : {SIGINT, SIGTERM, SIGHUP})
        EXPECT_THAT(runOnInterruptedComponent("test First Second", signal),
                    AllOf(HasSubstr("canceled    First\nnot run     Second\n"), HasSubstr("status 1\n")));
    EXPECT_THAT(runOnInterruptedComponent("hang"), HasSubstr("status 130\n"));
}

TEST(TestControllerTest, HelpIsNoMistakeButAWordForANumberIs) {
    EXPECT_THAT(runOnInterruptedComponent("--help"), AllOf(HasSubstr("Usage: "), HasSubstr("status 0\n")));
    EXPECT_THAT(runOnInterruptedComponent("--cancel x id"),
                AllOf(HasSubstr("('x') for option '--cancel' is invalid"), HasSubstr("status 1\n")));
}

TEST(TestControllerTest, DevicesAreTestedAsTheirFileSays) {
    const TemporaryDirectory directory;
    const std::string file = directory.write("devices.xml", "<discoveredDevices/>");  // finds them again
    const std::string options = "--devices " + file + " --set retries=0 test FloatingPointOperation";
    EXPECT_THAT(runTestController(options), HasSubstr("on Processor 1 (Proc 1)\n"));
    runCommand("sed -i s/processorPackage1/edited/ " + file);
    EXPECT_THAT(runTestController(options), HasSubstr("on edited (Proc 1)\n  passed"));
    EXPECT_THROW(runTestController("--set retry=0 test FloatingPointOperation"), std::runtime_error);
}

TEST(TestControllerTest, NothingButDevicesIsReplaced) {
    const TemporaryDirectory directory;
    for (const char* const contents :
         {"<sysconf/>", "<discoveredDevices><devise/></discoveredDevices>", "<discoveredDevices><device>"}) {
        const std::string file = directory.write("file.xml", contents);
        EXPECT_THROW(runTestController("--devices " + file + " test FloatingPointOperation"),
                     std::runtime_error)
            << contents;
        EXPECT_EQ(runCommand("cat " + file), contents);
    }
}

TEST(TestControllerTest, WhatDidNotPassStandsInTheSummary) {
    const struct {
        const char* serverOptions;
        const char* test;
        const char* output;
    } cases[] = {
        {"--second-socket", "FloatingPointOperation",
         "\n\nfailed      The BIOS lists a different number of processors than were found\n"
         "passed      FloatingPointOperation\n"},
        {"--no-table", "FloatingPointOperation", "No processors found\n"},
        {"", "Float", "\nnot offered Float\n\nThese are offered: FloatingPointOperation "},
    };
    for (const auto& row : cases)
        EXPECT_THAT(messageOf<std::runtime_error>([&] {
                        runOnSimulatedServer(std::string("test_controller test ") + row.test,
                                             row.serverOptions);
                    }),
                    HasSubstr(row.output));
}

TEST(TestControllerTest, WhatAllProcessorsSayIsShownOnce) {
    EXPECT_THAT(messageOf<std::runtime_error>([] {
                    runOnSimulatedServer("test_controller --set retries=0 test TemperatureCheck",
                                         "--temperature 110");
                }),
                AllOf(HasSubstr("error: "), Not(ContainsRegex("error: .*error: "))));
}

}  // namespace
