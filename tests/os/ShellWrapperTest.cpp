#include "os/ShellWrapper.h"

#include <gtest/gtest.h>
#include <sys/resource.h>
#include <unistd.h>

#include <csignal>
#include <cstdlib>
#include <thread>

namespace {

struct Case {
    const char* name;
    const char* commandLine;
    int status;
};

class ExitStatusTest : public testing::TestWithParam<Case> {};

TEST_P(ExitStatusTest, IsTheCommandsOwn) {
    // The system drops the exit codes of a host that ignores the signal.
    for (const auto handler : {SIG_DFL, SIG_IGN}) {
        const auto previous = std::signal(SIGCHLD, handler);
        EXPECT_EQ(ShellWrapper().run(GetParam().commandLine), GetParam().status);
        std::signal(SIGCHLD, previous);
    }
}

const Case CASES[] = {
    {"Success", "true", 0},
    {"ExitCode", "exit 3", 3},
    {"Empty", "", 0},
    {"Remark", "false # it's", 1},
    {"SyntaxError", "if", 2},
    {"FullDevice", "echo 1 2>/dev/null >/dev/full", 1},
    {"NumbersAsOutput", "printf 0; exit 5", 5},
    {"UnknownCommand", "/no/such/command 2>/dev/null", 127},
    {"Killed", "kill -9 $$", 128 + 9},
    {"Interrupted", "kill -HUP $$; kill -INT $$; kill -TERM $$; exit 6", 6},
    {"MoreOutputThanAPipeHolds", "head -c 300000 /dev/zero; exit 4", 4},
};
INSTANTIATE_TEST_SUITE_P(, ExitStatusTest, testing::ValuesIn(CASES),
                         [](const auto& info) { return info.param.name; });

/// As a terminal sends it: to the host, which handles it, and to all that it has started.
[[noreturn]] void runUnderCtrlC() {
    setpgid(0, 0);
    std::signal(SIGINT, [](int) {});
    std::thread([] {
        while (true) kill(0, SIGINT);
    }).detach();
    int status = 0;
    for (int i = 0; i < 10; ++i) status |= ShellWrapper().run("true");
    std::_Exit(status);
}

TEST(ShellWrapperTest, CtrlC_EndsNoCommandThatBegins) {
    EXPECT_EXIT(runUnderCtrlC(), testing::ExitedWithCode(0), "");
}

TEST(ShellWrapperTest, TellsThatTheShellCannotBeRun) {
    ShellWrapper shell;
    ASSERT_EQ(shell.run("true"), 0);  // the sanitizer needs files for its first look at a class
    struct rlimit limit;
    getrlimit(RLIMIT_NOFILE, &limit);
    const struct rlimit none = {0, limit.rlim_max};
    setrlimit(RLIMIT_NOFILE, &none);
    const int status = shell.run("true");
    setrlimit(RLIMIT_NOFILE, &limit);
    EXPECT_EQ(status, -1);
}

}  // namespace
