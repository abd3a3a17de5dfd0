// Makes file accessors, lists directories, reads links and small files.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include <set>
#include <string>
#include <vector>

#include "files/FileAccessors.h"

class FileSystemOperations : boost::noncopyable {
public:
    virtual ~FileSystemOperations() {}

    virtual TextFileAccessorPtr createTextFileAccessor(const std::string& path) const = 0;
    /// The first path that exists; else an accessor of a file that doesn't.
    virtual TextFileAccessorPtr createTextFileAccessor(const std::vector<std::string>& paths) const = 0;
    virtual BinaryFileAccessorPtr createBinaryFileAccessor(const std::string& path) const = 0;
    virtual BinaryFileAccessorPtr createBinaryFileAccessor(const std::string& path,
                                                           BinaryFileAccessor::BufferMode mode) const = 0;

    /// Names without hidden entries, in byte order. Throws err::DirectoryOpenError; the listings below don't.
    virtual std::vector<std::string> getDirectoryEntries(const std::string& directory) const = 0;

    // Paths: the directory, the separator, a name and the ender. The pattern must match a name whole.
    virtual std::vector<std::string> getSubdirectoryEntries(const std::string& directory) const = 0;
    virtual std::vector<std::string> getSubdirectoryEntriesRegEx(const std::string& directory,
                                                                 const std::string& pattern) const = 0;
    virtual std::vector<std::string> getSubdirectoryEntries(const std::string& directory,
                                                            const std::string& separator,
                                                            const std::string& ender) const = 0;
    virtual std::vector<std::string> getSubdirectoryEntriesRegEx(const std::string& directory,
                                                                 const std::string& separator,
                                                                 const std::string& ender,
                                                                 const std::string& pattern) const = 0;

    /// All leaves below a path; links are followed, the excluded paths aren't entered.
    virtual void gatherDirectoryEntriesRecursively(const std::string& path,
                                                   const std::set<std::string>& excluded,
                                                   std::set<std::string>& found) const = 0;
    /// One regular expression for each level: "cpu[0-9]+/cpufreq".
    virtual void gatherDirectoryEntriesRecursivelyEx(const std::string& directory, const std::string& pattern,
                                                     std::set<std::string>& found) const = 0;

    /// Empty when the path is no link.
    virtual std::string readLink(const std::string& path) const = 0;
    /// Without white space at its ends; empty when the file can't be read.
    virtual std::string readTextFileContents(const std::string& path) const = 0;
};

typedef boost::shared_ptr<FileSystemOperations> FileSystemOperationsPtr;

class FileSystemOperationsFactory : boost::noncopyable {
public:
    virtual ~FileSystemOperationsFactory() {}
    virtual FileSystemOperationsPtr create() const;
};
