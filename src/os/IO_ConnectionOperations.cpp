#include "os/IO_ConnectionOperations.h"

#include <boost/make_shared.hpp>

#include "files/FileSystemOperations.h"
#include "os/UnixLikeIO_Connection.h"

IO_ConnectionPtr UnixLikeIO_ConnectionOperations::createIO_Connection(
    const std::string& path, IO_Connection::CreationOptions options) {
    return boost::make_shared<UnixLikeIO_Connection>(path, options,
                                                     boost::make_shared<CommonTimeOperations>());
}

IO_ConnectionPtr UnixLikeIO_ConnectionOperations::createIO_Connection(const int& fileDescriptor) {
    return boost::make_shared<UnixLikeIO_Connection>(fileDescriptor,
                                                     boost::make_shared<CommonTimeOperations>());
}

std::set<std::string> UnixLikeIO_ConnectionOperations::getAllPossibleDevicePaths() const {
    const std::set<std::string> excluded = {"/dev/fd",     "/dev/shm", "/dev/stderr", "/dev/stdin",
                                            "/dev/stdout", "/dev/X0R", "/dev/fb"};
    std::set<std::string> paths;
    FileSystemOperationsFactory().create()->gatherDirectoryEntriesRecursively("/dev", excluded, paths);
    return paths;
}

std::set<std::string> UnixLikeIO_ConnectionOperations::getPracticallyPossibleDevicePaths(
    const std::set<std::string>& patterns) const {
    const std::string root = "/dev/";
    const FileSystemOperationsPtr fileSystem = FileSystemOperationsFactory().create();
    std::set<std::string> paths;
    for (const std::string& pattern : patterns)
        if (pattern.starts_with(root))
            fileSystem->gatherDirectoryEntriesRecursivelyEx("/dev", pattern.substr(root.size()), paths);
    return paths;
}

boost::shared_ptr<IO_ConnectionOperations> IO_ConnectionOperationsFactory::create() {
    return boost::make_shared<UnixLikeIO_ConnectionOperations>();
}
