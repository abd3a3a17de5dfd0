// Open device files, and finding them.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include <cstddef>
#include <set>
#include <string>

#include "foundation/ByteBuffer.h"

/// Failures are std::runtime_errors that name device, operation and error.
class IO_Connection : boost::noncopyable {
public:
    enum CreationOptions : int { NON_BLOCKING = 0, BLOCKING = 1 };

    explicit IO_Connection(const std::string& devicePath) : devicePath(devicePath) {}
    virtual ~IO_Connection() {}

    // Both return the number of bytes: a short transfer is no error here, and the caller's to judge.
    virtual std::size_t read(UINT64 offset, ByteBuffer& buffer) = 0;
    virtual std::size_t write(UINT64 offset, const ByteBuffer& buffer) = 0;

    /// No argument, no retry; the call's return value.
    virtual void ioctl(UINT32 request, int& result) = 0;
    /// The driver reads and writes the storage of `in`; `out` isn't used.
    virtual void ioctl(UINT32 request, const ByteBuffer& in, ByteBuffer& out) = 0;
    virtual void ioctl(UINT32 request, UINT8 value) = 0;
    /// Waits until the file is readable or the time is over, and doesn't tell which.
    virtual void poll(int timeoutMilliseconds) = 0;
    /// Empty for a connection made from a descriptor.
    virtual std::string getDevicePath() { return devicePath; }

private:
    std::string devicePath;
};

typedef boost::shared_ptr<IO_Connection> IO_ConnectionPtr;

class IO_ConnectionOperations : boost::noncopyable {
public:
    virtual ~IO_ConnectionOperations() {}
    virtual IO_ConnectionPtr createIO_Connection(const std::string& path,
                                                 IO_Connection::CreationOptions options) = 0;
    /// Takes the descriptor over and closes it in the end.
    virtual IO_ConnectionPtr createIO_Connection(const int& fileDescriptor) = 0;
    virtual std::set<std::string> getAllPossibleDevicePaths() const = 0;
    /// Each component of a pattern below "/dev/" is a regular expression: "/dev/ipmi[0-9]".
    virtual std::set<std::string> getPracticallyPossibleDevicePaths(
        const std::set<std::string>& patterns) const = 0;
};

class UnixLikeIO_ConnectionOperations : public IO_ConnectionOperations {
public:
    IO_ConnectionPtr createIO_Connection(const std::string& path,
                                         IO_Connection::CreationOptions options) override;
    IO_ConnectionPtr createIO_Connection(const int& fileDescriptor) override;
    std::set<std::string> getAllPossibleDevicePaths() const override;
    std::set<std::string> getPracticallyPossibleDevicePaths(
        const std::set<std::string>& patterns) const override;
};

class IO_ConnectionOperationsFactory : boost::noncopyable {
public:
    virtual ~IO_ConnectionOperationsFactory() {}
    virtual boost::shared_ptr<IO_ConnectionOperations> create();
};
