// A text file that isn't there: it holds what it was given or what was written last.
#pragma once

#include <string>

#include "files/FileAccessors.h"

class TextFileInMemory : public TextFileAccessor {
public:
    explicit TextFileInMemory(const std::string& contents, const std::string& filename = "memory.xml")
        : TextFileAccessor(filename), contents(contents) {}
    void writeContents(const std::string& text) override { contents = text; }
    std::string readContents() const override {
        ++reads;
        return contents;
    }
    bool fileExists() const override { return true; }

    std::string contents;
    mutable int reads = 0;
};
