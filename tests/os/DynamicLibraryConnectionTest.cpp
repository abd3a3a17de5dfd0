/*
 * Loads a real system library through the factory and checks that a missing library or function is
 * named in the error's reason.
 */
#include "os/DynamicLibraryConnection.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "events/Errors.h"

namespace {

// Other exceptions pass through and fail the test. The text for no exception contains neither name
// searched for, so a missing error fails too.
template <typename Action>
std::string getReason(const Action& action) {
    try {
        action();
    } catch (const err::OperatingSystemError& error) {
        return error.getReason();
    }
    return "nothing thrown";
}

TEST(DynamicLibraryConnectionTest, FindsFunctionsAndTellsWhatIsMissing) {
    DynamicLibraryConnectionFactory factory;
    const DynamicLibraryConnectionPtr library = factory.createDynamicLibraryConnection("libm.so.6");
    EXPECT_THAT(getReason([&] { library->getFunctionAddress("noSuchFunction"); }),
                testing::HasSubstr("noSuchFunction"));
    typedef double (*Function)(double);
    // The address carries no type, so the cast must match the function's real signature.
    EXPECT_EQ(reinterpret_cast<Function>(library->getFunctionAddress("floor"))(2.5), 2.0);

    EXPECT_THAT(getReason([&] { factory.createDynamicLibraryConnection("noSuchLibrary.so"); }),
                testing::HasSubstr("noSuchLibrary.so"));
}

}  // namespace
