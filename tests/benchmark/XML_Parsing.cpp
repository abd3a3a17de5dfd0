// Parses a file again and again with the component's parser and with tinyxml2, in turns, and prints the time
// that each needs to make a tree and to destroy it.
#include <tinyxml2.h>

#include <algorithm>
#include <chrono>
#include <cstdio>

#include "files/FileAccessors.h"
#include "xml/XML_ParserStub.h"

namespace {

constexpr int ROUNDS = 1000;

template <typename Parse>
double measureMicroseconds(const Parse& parse) {
    const auto start = std::chrono::steady_clock::now();
    parse();
    return std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - start).count();
}

void print(const char* parser, std::vector<double> times) {
    std::sort(times.begin(), times.end());
    std::printf("%-10s fastest %7.1f us   median %7.1f us\n", parser, times.front(), times[times.size() / 2]);
}

}  // namespace

int main(int argc, char** argv) {
    if (argc != 2) {
        std::fprintf(stderr, "usage: %s FILE\n", argv[0]);
        return 2;
    }
    const std::string text = TextFileAccessor(argv[1]).readContents();
    std::vector<double> ours, theirs;
    for (int round = 0; round < ROUNDS; ++round) {
        ours.push_back(measureMicroseconds([&] { XML_ParserStub().parseString(text); }));
        theirs.push_back(measureMicroseconds([&] {
            tinyxml2::XMLDocument document;
            document.Parse(text.c_str(), text.length());
        }));
    }
    std::printf("%zu bytes, %d rounds\n", text.length(), ROUNDS);
    print("ours", ours);
    print("tinyxml2", theirs);
}
