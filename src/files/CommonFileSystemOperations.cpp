#include "files/CommonFileSystemOperations.h"

#include <boost/make_shared.hpp>
#include <boost/regex.hpp>

#include <sys/stat.h>

#include <algorithm>

#include "events/Errors.h"
#include "foundation/Debugger.h"
#include "foundation/Utility.h"

namespace {

const char OS_DIRECTORY_SEPARATOR[] = "/";
const char OS_DIRECTORY_ENDER[] = "";

std::vector<std::string> makePaths(const std::string& directory, const std::string& separator,
                                   const std::string& ender, std::vector<std::string> names) {
    for (std::string& name : names) name = directory + separator + name + ender;
    return names;
}

/// "a/b/c": "a" and "b/c".
std::pair<std::string, std::string> splitPathRegEx(const std::string& pattern) {
    const std::size_t separator = pattern.find(OS_DIRECTORY_SEPARATOR);
    if (separator == std::string::npos) return {pattern, OS_DIRECTORY_ENDER};
    return {pattern.substr(0, separator), pattern.substr(separator + 1)};
}

}  // namespace

FileSystemOperationsPtr FileSystemOperationsFactory::create() const {
    return boost::make_shared<CommonFileSystemOperations>(
        boost::make_shared<UnixLikeFileSystemOperationsHelper>());
}

CommonFileSystemOperations::CommonFileSystemOperations(FileSystemOperationsHelperPtr helper)
    : helper(helper) {
    if (!helper)
        throw err::SoftwareAssertionError(
            "CommonFileSystemOperations::CommonFileSystemOperations(FileSystemOperationsHelperPtr)",
            "Invalid FileSystemOperationsHelper pointer in ctor.");
}

TextFileAccessorPtr CommonFileSystemOperations::createTextFileAccessor(const std::string& path) const {
    return boost::make_shared<TextFileAccessor>(path);
}

TextFileAccessorPtr CommonFileSystemOperations::createTextFileAccessor(
    const std::vector<std::string>& paths) const {
    std::string missing;
    for (const std::string& path : paths) {
        const TextFileAccessorPtr accessor = createTextFileAccessor(path);
        if (accessor->fileExists()) return accessor;
        missing += (missing.empty() ? "" : ", ") + path;
    }
    const std::string message =
        "virtual TextFileAccessorPtr CommonFileSystemOperations::createTextFileAccessor(const "
        "std::vector<std::__cxx11::basic_string<char> >&) const" +
        (paths.empty() ? " empty file list." : " missing " + missing + " file(s).");
    dbg::err(0) << message << std::endl;
    dbg::info(0) << message << std::endl;
    return createTextFileAccessor("__file_does_not_exist__");
}

BinaryFileAccessorPtr CommonFileSystemOperations::createBinaryFileAccessor(const std::string& path) const {
    return createBinaryFileAccessor(path, BinaryFileAccessor::BUFFERED);
}

BinaryFileAccessorPtr CommonFileSystemOperations::createBinaryFileAccessor(
    const std::string& path, BinaryFileAccessor::BufferMode mode) const {
    return boost::make_shared<BinaryFileAccessor>(path, mode);
}

std::vector<std::string> CommonFileSystemOperations::getDirectoryEntries(const std::string& directory) const {
    return helper->getDirectoryEntries(directory);
}

std::vector<std::string> CommonFileSystemOperations::getEntriesOrNone(const std::string& directory) const {
    try {
        return getDirectoryEntries(directory);
    } catch (const err::DirectoryOpenError&) {
        return {};
    }
}

std::vector<std::string> CommonFileSystemOperations::getSubdirectoryEntries(
    const std::string& directory) const {
    return getSubdirectoryEntries(directory, OS_DIRECTORY_SEPARATOR, OS_DIRECTORY_ENDER);
}

std::vector<std::string> CommonFileSystemOperations::getSubdirectoryEntriesRegEx(
    const std::string& directory, const std::string& pattern) const {
    return getSubdirectoryEntriesRegEx(directory, OS_DIRECTORY_SEPARATOR, OS_DIRECTORY_ENDER, pattern);
}

std::vector<std::string> CommonFileSystemOperations::getSubdirectoryEntries(const std::string& directory,
                                                                            const std::string& separator,
                                                                            const std::string& ender) const {
    return makePaths(directory, separator, ender, getEntriesOrNone(directory));
}

std::vector<std::string> CommonFileSystemOperations::getSubdirectoryEntriesRegEx(
    const std::string& directory, const std::string& separator, const std::string& ender,
    const std::string& pattern) const {
    const std::vector<std::string> names = getEntriesOrNone(directory);
    return makePaths(directory, separator, ender, Utility::filterContainer(names, boost::regex(pattern)));
}

void CommonFileSystemOperations::gatherDirectoryEntriesRecursively(const std::string& path,
                                                                   const std::set<std::string>& excluded,
                                                                   std::set<std::string>& found) const {
    DirectoryTrail trail;
    walk(path, excluded, trail, found);
}

void CommonFileSystemOperations::walk(const std::string& path, const std::set<std::string>& excluded,
                                      DirectoryTrail& trail, std::set<std::string>& found) const {
    if (excluded.count(path) != 0) return;
    // A link back into its own path is a leaf: entering it would never end.
    struct stat status;
    const bool known = ::stat(path.c_str(), &status) == 0;
    const std::pair<UINT64, UINT64> identity =
        known ? std::pair<UINT64, UINT64>(status.st_dev, status.st_ino) : std::pair<UINT64, UINT64>();
    const bool cycle = known && std::find(trail.begin(), trail.end(), identity) != trail.end();
    const std::vector<std::string> children =
        cycle ? std::vector<std::string>()
              : getSubdirectoryEntries(path, OS_DIRECTORY_SEPARATOR, OS_DIRECTORY_ENDER);
    if (children.empty()) {
        found.insert(path);
        return;
    }
    if (known) trail.push_back(identity);
    for (const std::string& child : children) walk(child, excluded, trail, found);
    if (known) trail.pop_back();
}

void CommonFileSystemOperations::gatherDirectoryEntriesRecursivelyEx(const std::string& directory,
                                                                     const std::string& pattern,
                                                                     std::set<std::string>& found) const {
    const auto [first, rest] = splitPathRegEx(pattern);
    for (const std::string& match :
         getSubdirectoryEntriesRegEx(directory, OS_DIRECTORY_SEPARATOR, OS_DIRECTORY_ENDER, first)) {
        if (rest.empty())
            found.insert(match);
        else
            gatherDirectoryEntriesRecursivelyEx(match, rest, found);
    }
}

std::string CommonFileSystemOperations::readLink(const std::string& path) const {
    return helper->readLink(path);
}

std::string CommonFileSystemOperations::readTextFileContents(const std::string& path) const {
    try {
        std::string text = createTextFileAccessor(path)->readContents();
        Utility::trimWhitespace(text);
        return text;
    } catch (const std::exception&) {
        dbg::err(0) << "CommonFileSystemOperations::readContents() : " << path
                    << " file doesn't exist or could not be read" << std::endl;
        return "";
    }
}
