// How the state keeps fans, power supplies and events: a list has a line for each thing, with "|" between the
// fields.
#pragma once

#include <sstream>
#include <string>
#include <vector>

#include "simulator/management_processor/State.h"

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

struct PowerSupply {
    std::string name;
    bool isPresent;
    int watts;
    std::string serialNumber;
    std::string sparePartNumber;
    std::string firmwareVersion;
};

inline std::vector<PowerSupply> listPowerSupplies(const State& state) {
    std::vector<PowerSupply> supplies;
    for (const auto& fields : readList(state.get(POWER_SUPPLIES, USUAL_POWER_SUPPLIES)))
        supplies.push_back({fields.at(0), fields.at(1) == "Yes", std::stoi(fields.at(3)), fields.at(4),
                            fields.at(5), fields.at(6)});
    return supplies;
}

}  // namespace simulator
