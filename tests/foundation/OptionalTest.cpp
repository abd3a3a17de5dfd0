/*
 * Checks an optional value that refuses to be read until it has been asked whether it is valid.
 * The helper readFailure turns a read into the text of its exception, or into an empty text if the
 * read succeeds, which tells a value that wasn't asked from one that is absent.
 */
#include "foundation/Optional.h"

#include <gtest/gtest.h>

#include <boost/format.hpp>

namespace {

template <typename T>
std::string readFailure(const Optional<T>& optional) {
    try {
        optional.get();
    } catch (const std::logic_error& error) {
        return error.what();
    }
    return "";
}

const char UNTESTED[] = "Optional<T> type conversion called without testing object for validity";
const char ABSENT[] = "Optional<T> type conversion called with invalid object";

TEST(OptionalTest, CanBeReadOnlyAfterItWasAsked) {
    Optional<UINT16> value;
    EXPECT_EQ(readFailure(value), UNTESTED);
    EXPECT_FALSE(value.valid());
    EXPECT_EQ(readFailure(value), ABSENT);

    // A new value cancels the earlier question, so the next read fails until valid() is called
    // again.
    value = 5;
    EXPECT_EQ(readFailure(value), UNTESTED);
    ASSERT_TRUE(value.valid());
    EXPECT_EQ(value, 5);
    EXPECT_EQ(readFailure(Optional<UINT16>(value)), UNTESTED) << "a copy must be asked again";

    value = Optional<UINT16>();
    EXPECT_FALSE(value.valid());
}

TEST(OptionalTest, PrintsItsValueOrInvalid) {
    Optional<UINT8> byte;
    EXPECT_EQ((boost::format("%1%") % byte).str(), "invalid");
    // The byte is printed as the number 65, not as the letter A.
    byte = 65;
    EXPECT_EQ((boost::format("%1%") % byte).str(), "65");
}

}  // namespace
