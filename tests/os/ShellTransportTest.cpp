#include "os/ShellTransport.h"

#include <gtest/gtest.h>

#include "events/Errors.h"

namespace {

TEST(ShellTransportTest, RunsCommandsThroughTheFactorysWrapper) {
    EXPECT_EQ(shell::ShellTransportFactory().create()->execute("exit 3"), 3);
    EXPECT_THROW(shell::ShellTransportFactory{ShellWrapperPtr()}, err::SoftwareAssertionError);
}

}  // namespace
