#include "foundation/DebuggerInitializer.h"

#include <gtest/gtest.h>

#include <fstream>
#include <sstream>

#include "foundation/CrashReportStream.h"
#include "foundation/Debugger.h"

namespace {

std::string logFileOfLevel(UINT16 level) {
    const std::string filename = testing::TempDir() + "level" + std::to_string(level) + ".debug";
    std::ofstream(filename) << "kept\n";

    // Each level gets a process of its own, since destinations stay attached.
    EXPECT_EXIT(
        {
            StandardDebuggerInitializer initializer;
            initializer.initialize(filename, level);
            dbg::err(0) << "error" << std::endl;
            dbg::info(0) << "info" << std::endl;
            dbg::dump(0) << "dump" << std::endl;
            _exit(0);
        },
        testing::ExitedWithCode(0), "error\ninfo\ndump\n");

    std::ostringstream text;
    text << std::ifstream(filename).rdbuf();
    return text.str();
}

TEST(DebuggerInitializerTest, TheLevelDecidesWhatReachesTheFile) {
    EXPECT_EQ(logFileOfLevel(1), "kept\nerror\n");
    EXPECT_EQ(logFileOfLevel(2), "kept\nerror\ninfo\n");
    EXPECT_EQ(logFileOfLevel(3), "kept\nerror\ninfo\ndump\n");
}

TEST(CrashReportStreamTest, ReportsTheLastPiecesUnlessShutDown) {
    const auto report = [](bool shutdown) {
        std::ostringstream target;
        {
            CrashReportStream stream(target, 2);
            stream << "a" << std::endl << "b" << std::endl << "c" << std::endl;
            if (shutdown) stream.shutdown();
        }
        return target.str();
    };
    EXPECT_EQ(report(false), "Debugger is ending with data still in the logBuffer:\nb\nc\n");
    EXPECT_EQ(report(true), "");
}

}  // namespace
