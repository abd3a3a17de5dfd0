// Static data that commands look up: one may still run on another thread when the process ends.
#pragma once

#include <utility>

/// Never destroyed.
///     static const auto& NAME = *lasting(boost::regex("cpu[0-9]+"));
template <typename Value>
const Value* lasting(Value value) {
    return new Value(std::move(value));
}
