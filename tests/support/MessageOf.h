// What an exception says, for comparison in one line.
#pragma once

#include <string>

/// The text of the `Error` that the action throws. Other exceptions pass.
template <typename Error, typename Action>
std::string messageOf(const Action& action) {
    try {
        action();
    } catch (const Error& error) {
        return error.what();
    }
    return "nothing thrown";
}
