// The one implementation of FileSystemOperations, over the two calls that touch directories and links.
#pragma once

#include "files/FileSystemOperations.h"

class FileSystemOperationsHelper : boost::noncopyable {
public:
    virtual ~FileSystemOperationsHelper() {}
    virtual std::vector<std::string> getDirectoryEntries(const std::string& directory) const = 0;
    virtual std::string readLink(const std::string& path) const = 0;
};

typedef boost::shared_ptr<FileSystemOperationsHelper> FileSystemOperationsHelperPtr;

class UnixLikeFileSystemOperationsHelper : public FileSystemOperationsHelper {
public:
    std::vector<std::string> getDirectoryEntries(const std::string& directory) const override;
    /// Targets are cut to 1023 bytes.
    std::string readLink(const std::string& path) const override;
};

/// Listings, walks and searches call the virtual operations: replacing getDirectoryEntries changes them all.
class CommonFileSystemOperations : public FileSystemOperations {
public:
    explicit CommonFileSystemOperations(FileSystemOperationsHelperPtr helper);

    TextFileAccessorPtr createTextFileAccessor(const std::string& path) const override;
    TextFileAccessorPtr createTextFileAccessor(const std::vector<std::string>& paths) const override;
    BinaryFileAccessorPtr createBinaryFileAccessor(const std::string& path) const override;
    BinaryFileAccessorPtr createBinaryFileAccessor(const std::string& path,
                                                   BinaryFileAccessor::BufferMode mode) const override;
    std::vector<std::string> getDirectoryEntries(const std::string& directory) const override;
    std::vector<std::string> getSubdirectoryEntries(const std::string& directory) const override;
    std::vector<std::string> getSubdirectoryEntriesRegEx(const std::string& directory,
                                                         const std::string& pattern) const override;
    std::vector<std::string> getSubdirectoryEntries(const std::string& directory,
                                                    const std::string& separator,
                                                    const std::string& ender) const override;
    std::vector<std::string> getSubdirectoryEntriesRegEx(const std::string& directory,
                                                         const std::string& separator,
                                                         const std::string& ender,
                                                         const std::string& pattern) const override;
    void gatherDirectoryEntriesRecursively(const std::string& path, const std::set<std::string>& excluded,
                                           std::set<std::string>& found) const override;
    void gatherDirectoryEntriesRecursivelyEx(const std::string& directory, const std::string& pattern,
                                             std::set<std::string>& found) const override;
    std::string readLink(const std::string& path) const override;
    std::string readTextFileContents(const std::string& path) const override;

private:
    /// Device and inode of each directory on the way from the start of a walk.
    typedef std::vector<std::pair<UINT64, UINT64>> DirectoryTrail;

    void walk(const std::string& path, const std::set<std::string>& excluded, DirectoryTrail& trail,
              std::set<std::string>& found) const;
    std::vector<std::string> getEntriesOrNone(const std::string& directory) const;

    FileSystemOperationsHelperPtr helper;
};
