// For tests of what can end or stop a host.
#pragma once

#include <gtest/gtest.h>

#include <unistd.h>

#include <cstdlib>

/// Runs the body, which tells whether all went well, in a process whose interpreter hasn't started. One that
/// hangs is ended.
template <typename Body>
void expectInNewProcess(const Body& body) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    EXPECT_EXIT((::alarm(30), std::_Exit(body() ? 0 : 1)), testing::ExitedWithCode(0), "");
}
