/*
 * Checks which debug streams reach a log file at each level, and what a crash report stream hands
 * over when it ends. The tests of the initializer run in a child process through logFileOf, which
 * matches the child's standard error against a pattern and returns the text of the file. The crash
 * report stream writes to a target that it is given, so it is tested within the process itself.
 */
#include "foundation/DebuggerInitializer.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <boost/function.hpp>

#include <filesystem>
#include <fstream>
#include <iterator>
#include <sstream>

#include "foundation/CrashReportStream.h"
#include "foundation/Debugger.h"
#include "support/TemporaryDirectory.h"

namespace {

/// What a log file holds after a process of its own has written to it: destinations stay attached.
std::string logFileOf(const boost::function<void(const std::string&)>& write,
                      const std::string& onStandardError) {
    const TemporaryDirectory directory;
    // The file starts with a line of its own, so that the result shows whether the log was
    // appended to or overwritten.
    const std::string filename = directory.write("debug", "kept\n");
    // Only the file and standard error come back from the child, so the statement can't set
    // variables for the parent. _exit runs no destructors of static objects and writes out no
    // buffers, so the text must have been flushed before.
    EXPECT_EXIT(
        {
            write(filename);
            _exit(0);
        },
        testing::ExitedWithCode(0), onStandardError);
    std::ostringstream text;
    text << std::ifstream(filename).rdbuf();
    return text.str();
}

TEST(DebuggerInitializerTest, TheLevelDecidesWhatReachesTheFile) {
    // Each level adds one stream to the file: errors at 1, information at 2, dumps at 3. Standard
    // error gets all three whatever the level, so its pattern stays the same.
    const char* const expected[] = {"kept\nerror\n", "kept\nerror\ninfo\n", "kept\nerror\ninfo\ndump\n"};
    for (UINT16 level = 1; level <= 3; ++level) {
        const auto write = [&](const std::string& filename) {
            StandardDebuggerInitializer().initialize(filename, level);
            dbg::err(0) << "error" << std::endl;
            dbg::info(0) << "info" << std::endl;
            dbg::dump(0) << "dump" << std::endl;
        };
        EXPECT_EQ(logFileOf(write, "error\ninfo\ndump\n"), expected[level - 1]);
    }
}

TEST(DebuggerInitializerTest, ALogThatStartsAgainOpensNoSecondFile) {
    const auto write = [](const std::string& filename) {
        const auto start = [&] {
            StandardDebuggerInitializer().initialize(filename, 1, false);
            // The iterator holds a descriptor too, but it does so in both counts and drops out of
            // the difference.
            const std::filesystem::directory_iterator descriptors("/proc/self/fd");
            return std::distance(begin(descriptors), end(descriptors));
        };
        const auto before = start();
        const auto after = start();
        // Written once, this line stands in the file twice after two starts with the same name,
        // while the number of descriptors has grown by 0.
        dbg::err(0) << after - before << std::endl;
    };
    EXPECT_EQ(logFileOf(write, ""), "kept\n0\n0\n");
}

TEST(CrashReportStreamTest, ReportsTheLastPiecesUnlessShutDown) {
    const auto report = [](bool shutdown) {
        std::ostringstream target;
        {
            // The report is written when the stream is destroyed, hence the inner block before the
            // target is read. With room for 2 pieces, "a" has made way for "b" and "c".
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
