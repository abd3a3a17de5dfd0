// The diagnostics info file: sections of keys with values, read and written whole.
#pragma once

#include <map>
#include <string>

#include "files/FileAccessors.h"

inline constexpr char diagInfoPath[] = "/diaginfo/";
inline constexpr char diagInfoFilename[] = "diaginfo.ini";

class DiagInfo {
public:
    typedef std::map<std::string, std::map<std::string, std::string>> Data;

    virtual ~DiagInfo() {}
    void add(const std::string& section, const std::string& key, const std::string& value) {
        data[section][key] = value;
    }
    /// Values by key, by section.
    Data getData() const { return data; }

private:
    Data data;
};

class DiagInfoFileAccessor {
public:
    explicit DiagInfoFileAccessor(TextFileAccessorPtr file) : file(file) {}
    virtual ~DiagInfoFileAccessor() {}
    /// Ignores lines that are neither "[section]" nor "key = value". Keys before the first section belong to
    /// "".
    virtual DiagInfo read() const;
    void write(const DiagInfo& info) const;

private:
    TextFileAccessorPtr file;
};
