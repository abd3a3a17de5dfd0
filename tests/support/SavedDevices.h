// Devices as `id` saves them, changed by hand: so a machine's processors are tested as if they were others.
#pragma once

#include <boost/regex.hpp>

#include <fstream>
#include <iterator>
#include <map>
#include <string>

/// Gives properties of all devices in the file other values.
inline void changeSavedDevices(const std::string& path, const std::map<std::string, std::string>& values) {
    std::ifstream file(path);
    std::string devices{std::istreambuf_iterator<char>(file), std::istreambuf_iterator<char>()};
    for (const auto& [name, value] : values)
        devices =
            boost::regex_replace(devices, boost::regex("(name=\"" + name + "\">)[^<]*"), "${1}" + value);
    std::ofstream(path) << devices;
}
