// How the state keeps fans, power supplies and events: a list has a line for each thing, with "|" between the
// fields.
#pragma once

#include <sstream>
#include <string>
#include <vector>

namespace simulator {

/// The lines of a list, each with its fields.
inline std::vector<std::vector<std::string>> readList(const std::string& text) {
    std::vector<std::vector<std::string>> list;
    std::istringstream lines(text);
    for (std::string line; std::getline(lines, line);) {
        std::istringstream fields(line);
        list.emplace_back();
        for (std::string field; std::getline(fields, field, '|');) list.back().push_back(field);
    }
    return list;
}

}  // namespace simulator
