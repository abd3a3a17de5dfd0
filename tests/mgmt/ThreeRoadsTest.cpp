// The component's three roads to the management processor, on the simulated server: they lead to one state,
// and the server acts on it.
#include <gtest/gtest.h>

#include <cstdlib>
#include <ctime>
#include <filesystem>

#include "mgmt/RIS/PowerSystemManager.h"
#include "mgmt/RIS/RISManager.h"
#include "mgmt/RIS/System.h"
#include "mgmt/Tavo_OperationsFactory.h"
#include "os/TimeOperations.h"
#include "support/RunCommand.h"
#include "support/RunDirectory.h"

namespace {

/// Works for a while, and gives the processor time that it took by the thread's clock. That of the process
/// doesn't know whether the processors are slow.
boost::posix_time::time_duration work() {
    const CommonTimeOperations time;
    const auto start = time.getThreadProcessorTime();
    const std::clock_t end = std::clock() + CLOCKS_PER_SEC / 2;
    while (std::clock() < end) {
    }
    return time.getThreadProcessorTime() - start;
}

TEST(ThreeRoadsTest, ACapSetOnOneShowsOnTheOthersAndAtWork) {
    if (!std::getenv("UMOCKDEV_DIR")) {
        runOnSimulatedServer("mgmt_tests --gtest_filter=ThreeRoadsTest.*", "--time-lapse 10");
        return;
    }
    const RunDirectory directory;  // scripts are written there
    std::filesystem::current_path(directory.getPath());
    // Without a session: scripts and packages remain.
    const Tavo::Tavo_OperationsPtr operations = Tavo::Tavo_OperationsFactory(false).create(false);
    UINT32 lowest = 0;
    EXPECT_FALSE(operations->getMinPowerCap(lowest).hasFailureEvents());

    const auto uncapped = work();
    RISManager library(false, true);
    EXPECT_TRUE(library.getSystem()->getPowerSystemManager()->setPowerCap(static_cast<int>(lowest)));
    EXPECT_TRUE(library.commitAllData());
    UINT32 cap = 0;
    EXPECT_FALSE(operations->getPowerCap(cap).hasFailureEvents());
    EXPECT_EQ(cap, lowest);
    UINT16 dutyCycle = 1;
    EXPECT_FALSE(operations->getAveragePowerCapDutyCycleLSW(dutyCycle).hasFailureEvents());
    EXPECT_EQ(dutyCycle, 0u);
    EXPECT_GT(work(), uncapped * 2);
    EXPECT_FALSE(operations->getAveragePowerCapDutyCycleLSW(dutyCycle).hasFailureEvents());
    EXPECT_GT(dutyCycle, 0u);
}

}  // namespace
