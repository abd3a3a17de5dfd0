#include "support/FakeFileSystem.h"

#include <boost/make_shared.hpp>

#include <algorithm>
#include <set>

#include "events/Errors.h"

namespace {

std::string contentsOrThrow(const std::string* contents, const std::string& path) {
    if (!contents)
        throw err::FileOpenError("FakeFileSystemOperations", "No such file or directory", path, err::READ);
    return *contents;
}

class FakeTextFileAccessor : public TextFileAccessor {
public:
    FakeTextFileAccessor(const std::string& path, const std::string* contents)
        : TextFileAccessor(path), contents(contents) {}
    std::string readContents() const override { return contentsOrThrow(contents, getFilename()); }
    bool fileExists() const override { return contents != nullptr; }

private:
    const std::string* contents;
};

class FakeBinaryFileAccessor : public BinaryFileAccessor {
public:
    FakeBinaryFileAccessor(const std::string& path, const std::string* contents)
        : BinaryFileAccessor(path), contents(contents) {}
    ByteVector readContents() const override {
        const std::string bytes = contentsOrThrow(contents, getFilename());
        return ByteVector(bytes.begin(), bytes.end());
    }
    ByteVector readBytes(std::size_t offset, std::size_t numberOfBytes) const override {
        const ByteVector bytes = readContents();
        const std::size_t first = std::min(offset, bytes.size());
        const std::size_t last = std::min(first + numberOfBytes, bytes.size());
        return ByteVector(bytes.begin() + first, bytes.begin() + last);
    }
    bool fileExists() const override { return contents != nullptr; }

private:
    const std::string* contents;
};

}  // namespace

class FakeFileSystemOperations::Helper : public FileSystemOperationsHelper {
public:
    explicit Helper(FakeFileSystemOperations& tree) : tree(tree) {}

    std::vector<std::string> getDirectoryEntries(const std::string& directory) const override {
        tree.listed.push_back(directory);
        const std::string prefix = directory + (directory.ends_with('/') ? "" : "/");
        std::set<std::string> names;
        bool exists = false;
        for (const auto* paths : {&tree.files, &tree.links})
            for (auto entry = paths->lower_bound(prefix);
                 entry != paths->end() && entry->first.starts_with(prefix); ++entry) {
                exists = true;
                const std::string name =
                    entry->first.substr(prefix.size(), entry->first.find('/', prefix.size()) - prefix.size());
                if (!name.empty() && name[0] != '.') names.insert(name);
            }
        if (!exists)
            throw err::DirectoryOpenError("FakeFileSystemOperations", "No such file or directory", directory);
        return std::vector<std::string>(names.begin(), names.end());
    }
    std::string readLink(const std::string& path) const override {
        const auto found = tree.links.find(path);
        return found == tree.links.end() ? "" : found->second;
    }

private:
    FakeFileSystemOperations& tree;
};

FakeFileSystemOperations::FakeFileSystemOperations()
    : CommonFileSystemOperations(boost::make_shared<Helper>(*this)) {}

const std::string* FakeFileSystemOperations::find(const std::string& path) const {
    const auto found = files.find(path);
    return found == files.end() ? nullptr : &found->second;
}

TextFileAccessorPtr FakeFileSystemOperations::createTextFileAccessor(const std::string& path) const {
    return boost::make_shared<FakeTextFileAccessor>(path, find(path));
}

BinaryFileAccessorPtr FakeFileSystemOperations::createBinaryFileAccessor(
    const std::string& path, BinaryFileAccessor::BufferMode) const {
    return boost::make_shared<FakeBinaryFileAccessor>(path, find(path));
}
