// A host whose locale writes 1000.5 as "1 000,5".
#pragma once

#include <boost/noncopyable.hpp>

#include <locale>
#include <string>

/// In force while it lives.
class GroupedNumbers : boost::noncopyable {
public:
    GroupedNumbers() : former(std::locale::global(std::locale(std::locale(), new Punctuation))) {}
    ~GroupedNumbers() { std::locale::global(former); }

private:
    struct Punctuation : std::numpunct<char> {
        char do_decimal_point() const override { return ','; }
        char do_thousands_sep() const override { return ' '; }
        std::string do_grouping() const override { return "\3"; }
    };

    const std::locale former;
};
