#include "os/UnixLikeIO_Connection.h"

#include <fcntl.h>
#include <linux/ipmi.h>
#include <poll.h>
#include <sys/ioctl.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>
#include <filesystem>
#include <iostream>
#include <map>
#include <stdexcept>

#include "datafiles/FileReaderFactory.h"
#include "events/Errors.h"
#include "foundation/Debugger.h"
#include "foundation/Utility.h"

namespace {

constexpr unsigned int BUFFER_IOCTL_ATTEMPTS = 120;
constexpr unsigned int VALUE_IOCTL_ATTEMPTS = 5;
constexpr unsigned int POLL_ATTEMPTS = 5;

std::string summarizeRetries(unsigned int retries, unsigned int limit, int error) {
    return "\n\nretries: " + std::to_string(retries) + " / " + std::to_string(limit) +
           "\nLast ioctl error was " + (error == EAGAIN ? "" : "not") + " EAGAIN\n";
}

/// In factory mode only; nothing that goes wrong here may hide the failure that is being told.
std::string describeForFactory(const ByteBuffer& buffer) {
    try {
        if (!FileReaderFactory().createDiagConfigFileReader()->isFactoryMode()) return "";
        Utility::TextStream text;
        text << "   -- The address of the buffer sent is: " << static_cast<const void*>(buffer.getArray())
             << "\n   -- The size of the buffer sent is: " << buffer.size()
             << "\n   -- The contents of the buffer are: \n     "
             << Utility::hexdump(buffer.begin(), buffer.end(), true, 16) << "\n";
        return text.str();
    } catch (const std::exception&) {
        return "";
    }
}

}  // namespace

UnixLikeIO_Connection::UnixLikeIO_Connection(const std::string& devicePath, CreationOptions options,
                                             const TimeOperationsPtr& timeOperations)
    : IO_Connection(devicePath), timeOperations(timeOperations) {
    if (options != NON_BLOCKING && options != BLOCKING)
        throw std::invalid_argument("UnixLikeIO_Connection(): Invalid CreationOptions passed to constructor");
    if (!std::filesystem::exists(devicePath))
        throw err::DeviceOrDriverFileDoesNotExistError(
            "UnixLikeIO_Connection::UnixLikeIO_Connection(const string&, IO_Connection::CreationOptions)",
            " Driver file does not exist or device could not be opened", devicePath);

    const int flags = O_CLOEXEC | (options == NON_BLOCKING ? O_NONBLOCK : 0);
    const char* mode = "O_RDWR";
    fileDescriptor = ::open(devicePath.c_str(), O_RDWR | flags);
    if (fileDescriptor < 0 && errno == EROFS) {
        mode = "O_RDONLY";
        fileDescriptor = ::open(devicePath.c_str(), O_RDONLY | flags);
    }
    if (fileDescriptor < 0)
        throw std::runtime_error(explain("Constructor()", "Unable to open file handle!", errno, mode));
}

UnixLikeIO_Connection::UnixLikeIO_Connection(int fileDescriptor, const TimeOperationsPtr& timeOperations)
    : IO_Connection(""), fileDescriptor(fileDescriptor), timeOperations(timeOperations) {}

UnixLikeIO_Connection::~UnixLikeIO_Connection() {
    if (fileDescriptor < 0 || ::close(fileDescriptor) == 0) return;
    const int error = errno;
    try {
        std::cerr << explain("Destructor()", "Unable to close file handle!\n   -- close() returned -1", error)
                  << std::endl;
    } catch (...) {
    }
}

std::string UnixLikeIO_Connection::explain(const std::string& operation, const std::string& complaint,
                                           int error, const std::string& mode) {
    return "UnixLikeIO_Connection with devicePath \"" + getDevicePath() + "\"" +
           (mode.empty() ? "" : " (" + mode + ")") + ":\n * " + operation + ":\n   -- " + complaint +
           "\n   -- The filehandle is " + (fileDescriptor < 0 ? "in" : "") +
           "valid.\n   -- The error code is " + std::to_string(error) +
           " and the error message is: " + std::strerror(error);
}

std::size_t UnixLikeIO_Connection::read(UINT64 offset, ByteBuffer& buffer) {
    const ssize_t count =
        ::pread(fileDescriptor, buffer.getArray(), buffer.size(), static_cast<off_t>(offset));
    if (count < 0)
        throw std::runtime_error(explain("read( " + std::to_string(offset) + ", ByteBuffer& )",
                                         "Error during UnixLike read command!", errno));
    return static_cast<std::size_t>(count);
}

std::size_t UnixLikeIO_Connection::write(UINT64 offset, const ByteBuffer& buffer) {
    const ssize_t count =
        ::pwrite(fileDescriptor, buffer.getArray(), buffer.size(), static_cast<off_t>(offset));
    if (count < 0)
        throw std::runtime_error(explain("write( " + std::to_string(offset) + ", const ByteBuffer& )",
                                         "Error during UnixLike write command!", errno));
    return static_cast<std::size_t>(count);
}

UnixLikeIO_Connection::Outcome UnixLikeIO_Connection::callWithRetries(const std::string& name,
                                                                      const std::set<int>& retried,
                                                                      unsigned int limit,
                                                                      unsigned int pauseMilliseconds,
                                                                      const boost::function<int()>& call) {
    std::map<int, unsigned int> failures;
    unsigned int retries = 0;
    for (;;) {
        const int value = call();
        const int error = value < 0 ? errno : 0;
        if (retried.count(error) == 0) return {value, error, retries};
        timeOperations->sleepMilliseconds(pauseMilliseconds);
        retries = ++failures[error];
        dbg::info(0) << (error == EINTR ? "EINTR" : "EAGAIN") << ": " << name << " " << getDevicePath()
                     << " - retry #" << retries << std::endl;
        if (retries == limit) return {value, error, retries};
    }
}

void UnixLikeIO_Connection::ioctl(UINT32 request, int& result) {
    result = callIoctl(request, 0);
}

void UnixLikeIO_Connection::ioctl(UINT32 request, const ByteBuffer& in, ByteBuffer&) {
    const auto argument = reinterpret_cast<unsigned long>(in.getArray());
    const Outcome outcome = callWithRetries("ioctl(buffer)", {EAGAIN}, BUFFER_IOCTL_ATTEMPTS, 250,
                                            [&] { return callIoctl(request, argument); });
    // The one control that delivers what fits before it complains.
    const bool isCut = request == IPMICTL_RECEIVE_MSG_TRUNC && outcome.error == EMSGSIZE;
    if (outcome.value >= 0 || isCut) return;
    std::string message = summarizeRetries(outcome.retries, BUFFER_IOCTL_ATTEMPTS, outcome.error) + " " +
                          explain("ioctl( " + std::to_string(request) + ", const ByteBuffer&, ByteBuffer& )",
                                  "Error during UnixLike ioctl command!\n   -- ioctl() returned " +
                                      std::to_string(outcome.value),
                                  outcome.error) +
                          "\n";
    dbg::info(0) << message << std::endl;
    throw std::runtime_error(message + describeForFactory(in));
}

void UnixLikeIO_Connection::ioctl(UINT32 request, UINT8 value) {
    const Outcome outcome = callWithRetries("ioctl(value)", {EAGAIN}, VALUE_IOCTL_ATTEMPTS, 1000,
                                            [&] { return callIoctl(request, value); });
    if (outcome.value >= 0) return;
    throw std::runtime_error(
        summarizeRetries(outcome.retries, VALUE_IOCTL_ATTEMPTS, outcome.error) +
        explain(
            "ioctl( " + std::to_string(request) + ", UINT8 value = " + std::to_string(value) + " )",
            "Error during UnixLike ioctl command!\n   -- ioctl() returned " + std::to_string(outcome.value),
            outcome.error));
}

void UnixLikeIO_Connection::poll(int timeoutMilliseconds) {
    const Outcome outcome = callWithRetries("poll", {EAGAIN, EINTR}, POLL_ATTEMPTS, 1000,
                                            [&] { return callPoll(timeoutMilliseconds); });
    if (outcome.value >= 0) return;
    throw std::runtime_error(
        explain("poll( " + std::to_string(timeoutMilliseconds) + " )",
                "Error during UnixLike poll command!\n   -- poll() returned " + std::to_string(outcome.value),
                outcome.error));
}

int UnixLikeIO_Connection::callIoctl(UINT32 request, unsigned long argument) {
    return ::ioctl(fileDescriptor, request, argument);
}

int UnixLikeIO_Connection::callPoll(int timeoutMilliseconds) {
    struct pollfd waiting = {fileDescriptor, POLLIN, 0};
    return ::poll(&waiting, 1, timeoutMilliseconds);
}
