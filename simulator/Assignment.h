// NAME=VALUE, as the programs' options take it.
#pragma once

#include <istream>
#include <iterator>
#include <string>
#include <utility>

struct Assignment : std::pair<std::string, std::string> {};

inline std::istream& operator>>(std::istream& text, Assignment& assignment) {
    std::getline(text, assignment.first, '=');
    if (text.eof()) text.setstate(std::ios_base::failbit);
    assignment.second.assign(std::istreambuf_iterator<char>(text), {});
    return text;
}
