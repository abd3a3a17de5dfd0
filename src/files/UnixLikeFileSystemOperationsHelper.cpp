/*
 * Lists the visible names of a directory and reads symbolic links through the POSIX calls. A
 * listing lives in a temporary Directory object: its constructor opens the stream, getEntries
 * reads it to the end and the destructor closes it. A directory that can't be opened throws, a
 * read error is only logged, and a failed readLink gives an empty string.
 */
#include <dirent.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>
#include <iostream>

#include "events/Errors.h"
#include "files/CommonFileSystemOperations.h"
#include "foundation/Debugger.h"

namespace {

/// The root directory keeps its separator.
std::string withoutTrailingSeparators(std::string path) {
    while (path.size() > 1 && path.back() == '/') path.pop_back();
    return path;
}

class Directory : boost::noncopyable {
public:
    explicit Directory(const std::string& directory)
        : path(withoutTrailingSeparators(directory)), stream(::opendir(path.c_str())) {
        // A throw from here skips the destructor, so closedir never gets a null stream.
        if (!stream)
            throw err::DirectoryOpenError("{anonymous}::Directory::Directory(const string&)",
                                          std::strerror(errno), path);
    }
    ~Directory() {
        if (::closedir(stream) != 0)
            std::cerr << "Directory: Couldn't close directory '" << path << "'" << std::endl;
    }
    std::vector<std::string> getEntries() const;

private:
    // Must stay declared before the stream, which the constructor opens from this trimmed path.
    std::string path;
    DIR* stream;
};

std::vector<std::string> Directory::getEntries() const {
    // The set gives the byte order that callers are promised.
    std::set<std::string> names;
    for (;;) {
        // readdir returns null both at the end and on an error, and leaves errno alone at the end,
        // so only a zero set beforehand tells the two apart.
        errno = 0;
        const dirent* entry = ::readdir(stream);
        if (!entry) break;
        const std::string name = entry->d_name;
        if (!name.empty() && name[0] != '.') names.insert(name);
    }
    // Copied at once because logging may change errno. The names read so far are still returned.
    if (const int error = errno) {
        dbg::err(0) << "error reading directory: " << path << std::endl;
        dbg::err(0) << "   -- The error code is (" << error
                    << ") and the error message is: " << std::strerror(error) << std::endl;
    }
    return std::vector<std::string>(names.begin(), names.end());
}

}  // namespace

std::vector<std::string> UnixLikeFileSystemOperationsHelper::getDirectoryEntries(
    const std::string& directory) const {
    return Directory(directory).getEntries();
}

std::string UnixLikeFileSystemOperationsHelper::readLink(const std::string& path) const {
    char target[1023];
    // readlink writes no terminating zero, so the returned length alone marks the end.
    const ssize_t length = ::readlink(path.c_str(), target, sizeof target);
    return length < 0 ? "" : std::string(target, static_cast<std::size_t>(length));
}
