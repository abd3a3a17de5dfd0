// A lock between the processes of a server, on a file that is there anyway.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include <string>

#include "os/OwningProcess.h"

/// Not for several threads at once. Ends with the process. Whoever can open the file can keep all others from
/// the lock.
class FileLock : boost::noncopyable {
public:
    explicit FileLock(const std::string& path) : path(path) {}
    ~FileLock() { release(); }

    /// False only while another process holds it: where the file can't be opened or locked, nobody waits.
    bool take();
    void release();

private:
    const std::string path;
    OwningProcess owner;
    int descriptor = -1;
};

typedef boost::shared_ptr<FileLock> FileLockPtr;
