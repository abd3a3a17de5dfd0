// A tree of files in memory, such as a test's own /sys and /proc.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "files/CommonFileSystemOperations.h"

class FakeFileSystemOperations : public CommonFileSystemOperations {
public:
    FakeFileSystemOperations();

    /// Makes the directories on the way. A path that ends in "/" is an empty directory.
    void write(const std::string& path, const std::string& contents = "") { files[path] = contents; }
    void link(const std::string& path, const std::string& target) { links[path] = target; }
    /// The directories listed so far, in order.
    std::vector<std::string> listed;

    using CommonFileSystemOperations::createBinaryFileAccessor;
    using CommonFileSystemOperations::createTextFileAccessor;
    TextFileAccessorPtr createTextFileAccessor(const std::string& path) const override;
    BinaryFileAccessorPtr createBinaryFileAccessor(const std::string& path,
                                                   BinaryFileAccessor::BufferMode mode) const override;

private:
    class Helper;

    /// Null for a path that isn't a file.
    const std::string* find(const std::string& path) const;

    std::map<std::string, std::string> files;
    std::map<std::string, std::string> links;
};
