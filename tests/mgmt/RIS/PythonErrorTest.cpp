/*
 * Throws PythonError objects with made-up messages, has eventOfPythonError turn each into an event
 * and reads the message back out of the event's details. One test compares whole messages with
 * their masked forms; the other builds texts of 300000 characters and more and checks that the
 * secret at their end doesn't come out. Both go through show().
 */
#include "mgmt/RIS/PythonError.h"

#include <gtest/gtest.h>

namespace {

/// As the log and the event have it.
std::string show(const std::string& message) {
    try {
        // eventOfPythonError is given just the name of a function, so the error has to be the one
        // being handled when it is called.
        throw PythonError{"type", message, "none"};
    } catch (...) {
        const UserMessage detail = eventOfPythonError("f()")->getDetails().at(0);
        return boost::any_cast<std::string>(detail.getParameters().at(1).value);
    }
}

TEST(PythonErrorTest, HidesSecretsAndNothingElse) {
    // In the first row the password holds an @ itself, so the mask has to reach to the last @
    // before the path; in the second the @ comes after a slash and stays.
    const std::pair<const char*, const char*> CASES[] = {
        {"401 for https://admin:p@ss@server/v1", "401 for https://****@server/v1"},
        {"no https://server/v1#/Members@odata.count", "no https://server/v1#/Members@odata.count"},
        {"401 for {'Password': 'p, ss', 'User': 'a'}", "401 for {'Password': ****, 'User': 'a'}"},
        {R"({"password": "p\"s s", "id": 1})", R"({"password": ****, "id": 1})"},
        {R"({\"password\": \"p ss\", \"id\": 1})", R"({\"password\": ****, \"id\": 1})"},
        {"refused: pass='p ss' for admin", "refused: pass=**** for admin"},
        {"X-Auth-Token: abc= has expired", "X-Auth-Token: **** has expired"},
        {"Authorization: Basic YTpi refused", "Authorization: Basic **** refused"},
        {"{b'Authorization': b'Bearer YTpi'}", "{b'Authorization': ****}"},
        {"a cut text: secret_key='p s", "a cut text: secret_key=****"},
        {"bad credentials: certificate expired", "bad credentials: certificate expired"},
        {"{'credentials': 'p ss'}", "{'credentials': ****}"},
    };
    for (const auto& [message, shown] : CASES) EXPECT_EQ(show(message), shown);
}

/// Any of these would take hours, or break off, if the time didn't grow with the length alone.
TEST(PythonErrorTest, TakesLongMessages) {
    for (const std::string part : {"://", "token", "pass: '", R"(\\)", "a", " "}) {
        std::string text;
        while (text.size() < 300000) text += part;
        // The last two leave a URL or a quoted value open in front of the long text.
        for (const std::string start : {"", "://", "Password: \""})
            EXPECT_EQ(show(start + text + "\" password=geheim").find("geheim"), std::string::npos)
                << start << part;
    }
}

}  // namespace
