// Tests of a processor from the host's command to the verdict.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "support/RunCommand.h"
#include "support/TemporaryDirectory.h"

namespace {

using testing::HasSubstr;

TEST(ProcessorTestsTest, TheHostGetsTheVerdictAndCanCancel) {
    const TemporaryDirectory directory;
    const std::string file = directory / "devices.xml";
    runTestController("'<id tcSaveFilename=\"" + file + "\"/>'");

    const struct {
        const char* options;
        const char* test;
        const char* verdict;
    } cases[] = {
        {"", "Integer64Operation", "currentState=\"passed\""},
        {"--cancel 2", "Integer64Operation", "currentState=\"canceled\""},
        {"", "NoSuchTest", "currentState=\"failed\""},
    };
    for (const auto& run : cases)
        EXPECT_THAT(
            runTestController(std::string(run.options) + " '<runTest tcLoadFilename=\"" + file +
                              "\" test=\"" + run.test + "\" device=\"processorPackage1\" retries=\"0\"/>'"),
            HasSubstr(run.verdict))
            << run.options << " " << run.test;
}

TEST(ProcessorTestsTest, ServersNeedNoManagementProcessor) {
    // Throws when a test doesn't pass.
    runOnSimulatedServer(
        "test_controller --set retries=0 --set durationInMinutes=1"
        " test FloatingPointOperation TemperatureCheck ThrottleCheck",
        "--no-management --time-lapse 20");
}

}  // namespace
