// An open device file. Controls and waits that the driver answers with "try again" are repeated.
#pragma once

#include <boost/function.hpp>

#include "os/IO_ConnectionOperations.h"
#include "os/TimeOperations.h"

class UnixLikeIO_Connection : public IO_Connection {
public:
    /// Opens read-write, or read-only on a read-only file system. Throws
    /// err::DeviceOrDriverFileDoesNotExistError.
    UnixLikeIO_Connection(const std::string& devicePath, CreationOptions options,
                          const TimeOperationsPtr& timeOperations);
    UnixLikeIO_Connection(int fileDescriptor, const TimeOperationsPtr& timeOperations);
    ~UnixLikeIO_Connection() override;

    std::size_t read(UINT64 offset, ByteBuffer& buffer) override;
    std::size_t write(UINT64 offset, const ByteBuffer& buffer) override;
    void ioctl(UINT32 request, int& result) override;
    void ioctl(UINT32 request, const ByteBuffer& in, ByteBuffer& out) override;
    void ioctl(UINT32 request, UINT8 value) override;
    void poll(int timeoutMilliseconds) override;

protected:
    // The system's calls: -1 and errno on failure.
    virtual int callIoctl(UINT32 request, unsigned long argument);
    virtual int callPoll(int timeoutMilliseconds);

private:
    struct Outcome {
        int value;
        int error;
        /// How often the call had failed with the error that was retried last.
        unsigned int retries;
    };

    /// `call` is repeated until it fails `limit` times with one of the errors in `retried`.
    Outcome callWithRetries(const std::string& name, const std::set<int>& retried, unsigned int limit,
                            unsigned int pauseMilliseconds, const boost::function<int()>& call);
    std::string explain(const std::string& operation, const std::string& complaint, int error,
                        const std::string& mode = "");

    int fileDescriptor = -1;
    TimeOperationsPtr timeOperations;
};
