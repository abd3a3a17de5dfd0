#pragma once

#include <string>
#include <utility>
#include <vector>

namespace Tavo {

/// A fan as the management processor describes it; all are its own words.
struct Fan {
    Fan() = default;
    Fan(std::string label, std::string zone, std::string status, std::string speed)
        : label(std::move(label)),
          zone(std::move(zone)),
          status(std::move(status)),
          speed(std::move(speed)) {}

    std::string label;
    std::string zone;
    std::string status;
    std::string speed;
};

typedef std::vector<Fan> Fans;

}  // namespace Tavo
