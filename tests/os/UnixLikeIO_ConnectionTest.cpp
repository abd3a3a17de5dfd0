#include "os/UnixLikeIO_Connection.h"

#include <fcntl.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <linux/ipmi.h>
#include <sys/ioctl.h>

#include <boost/make_shared.hpp>

#include <cerrno>
#include <filesystem>
#include <stdexcept>

#include "events/Errors.h"
#include "support/FakeTimeOperations.h"
#include "support/MessageOf.h"
#include "support/TemporaryDirectory.h"

using testing::HasSubstr;
using testing::StartsWith;

namespace {

typedef std::vector<int> Errors;

/// A driver that answers with one error after the other and then succeeds.
class ScriptedConnection : public UnixLikeIO_Connection {
public:
    ScriptedConnection(const Errors& errors, const TimeOperationsPtr& time)
        : UnixLikeIO_Connection(::open("/dev/null", O_RDWR), time), errors(errors) {}

    unsigned int calls = 0;

protected:
    int callIoctl(UINT32, unsigned long) override { return call(); }
    int callPoll(int) override { return call(); }

private:
    int call() {
        if (calls == errors.size()) return 0;
        errno = errors[calls++];
        return -1;
    }

    Errors errors;
};

void ioctlBuffer(IO_Connection& connection) {
    OwningByteBuffer in(4), out(4);
    connection.ioctl(7, in, out);
}
void receiveCutAnswer(IO_Connection& connection) {
    OwningByteBuffer block(sizeof(ipmi_recv));
    connection.ioctl(IPMICTL_RECEIVE_MSG_TRUNC, block, block);
}
void ioctlValue(IO_Connection& connection) {
    connection.ioctl(7, UINT8(9));
}
void poll(IO_Connection& connection) {
    connection.poll(50);
}

struct RetryCase {
    const char* name;
    void (*operation)(IO_Connection&);
    Errors errors;
    long long sleptMilliseconds;
    /// What the exception's text begins with; empty when the operation succeeds.
    std::string message;
};

Errors operator+(Errors left, const Errors& right) {
    left.insert(left.end(), right.begin(), right.end());
    return left;
}

const std::string NAME = "UnixLikeIO_Connection with devicePath \"\":\n";

const RetryCase RETRY_CASES[] = {
    {"BufferSucceedsLate", ioctlBuffer, Errors(119, EAGAIN), 119 * 250, ""},
    {"BufferGivesUp", ioctlBuffer, Errors(121, EAGAIN), 120 * 250,
     "\n\nretries: 120 / 120\nLast ioctl error was  EAGAIN\n " + NAME +
         " * ioctl( 7, const ByteBuffer&, ByteBuffer& ):\n   -- Error during UnixLike ioctl command!\n"
         "   -- ioctl() returned -1\n   -- The filehandle is valid.\n   -- The error code is 11 and the "
         "error "
         "message is: "},
    {"BufferFailsAtOnce",
     ioctlBuffer,
     {EMSGSIZE},
     0,
     "\n\nretries: 0 / 120\nLast ioctl error was not EAGAIN\n "},
    {"WhatFitsOfAnAnswerIsEnough", receiveCutAnswer, {EMSGSIZE}, 0, ""},
    {"ValueSucceedsLate", ioctlValue, Errors(4, EAGAIN), 4000, ""},
    {"ValueGivesUp", ioctlValue, Errors(6, EAGAIN), 5000,
     "\n\nretries: 5 / 5\nLast ioctl error was  EAGAIN\n" + NAME + " * ioctl( 7, UINT8 value = 9 ):\n"},
    {"ValueIsNotRepeatedWhenInterrupted", ioctlValue, {EINTR}, 0, "\n\nretries: 0 / 5\n"},
    {"PollCountsItsErrorsApart", poll, Errors(4, EAGAIN) + Errors(4, EINTR), 8000, ""},
    {"PollGivesUp", poll, Errors(4, EAGAIN) + Errors(5, EINTR), 9000,
     NAME + " * poll( 50 ):\n   -- Error during UnixLike poll command!\n   -- poll() returned -1\n"},
};

class RetryTest : public testing::TestWithParam<RetryCase> {};

TEST_P(RetryTest, RepeatsWhatTheDriverPutsOff) {
    const RetryCase& expected = GetParam();
    const auto time = boost::make_shared<FakeTimeOperations>();
    ScriptedConnection connection(expected.errors, time);
    std::string message;
    try {
        expected.operation(connection);
    } catch (const std::runtime_error& error) {
        message = error.what();
    }
    EXPECT_EQ(message.empty(), expected.message.empty());
    EXPECT_THAT(message, StartsWith(expected.message));
    EXPECT_EQ(time->getMilliseconds(), expected.sleptMilliseconds);
}

INSTANTIATE_TEST_SUITE_P(, RetryTest, testing::ValuesIn(RETRY_CASES),
                         [](const auto& info) { return info.param.name; });

TEST(FactoryModeTest, FailedControlShowsTheBuffer) {
    const TemporaryDirectory directory;
    directory.write("diagconfig.xml", "<diagconfig><factory/></diagconfig>");
    const std::filesystem::path previous = std::filesystem::current_path();
    std::filesystem::current_path(directory.getPath());
    ScriptedConnection connection({ENXIO}, boost::make_shared<FakeTimeOperations>());
    try {
        ioctlBuffer(connection);
        ADD_FAILURE() << "nothing thrown";
    } catch (const std::runtime_error& error) {
        EXPECT_THAT(error.what(), HasSubstr("\n   -- The size of the buffer sent is: 4\n"
                                            "   -- The contents of the buffer are: \n     "));
    }
    std::filesystem::current_path(previous);
}

class UnixLikeIO_ConnectionTest : public testing::Test {
protected:
    TemporaryDirectory directory;
    UnixLikeIO_ConnectionOperations operations;
};

TEST_F(UnixLikeIO_ConnectionTest, ReadsAndWritesAtOffsetsAndTellsTheCount) {
    const IO_ConnectionPtr connection =
        operations.createIO_Connection(directory.write("device", "abcdef"), IO_Connection::NON_BLOCKING);
    OwningByteBuffer buffer(8, 'x');
    EXPECT_EQ(connection->read(3, buffer), 3u);
    EXPECT_EQ(std::string(buffer.begin(), buffer.end()), "defxxxxx");

    OwningByteBuffer two(2, 'Z');
    EXPECT_EQ(connection->write(1, two), 2u);
    EXPECT_EQ(connection->read(0, buffer), 6u);
    EXPECT_EQ(std::string(buffer.begin(), buffer.end()), "aZZdefxx");
}

TEST_F(UnixLikeIO_ConnectionTest, FailedTransferNamesDeviceOperationAndError) {
    const IO_ConnectionPtr connection =
        operations.createIO_Connection(::open(directory.getPath().c_str(), O_RDONLY | O_DIRECTORY));
    EXPECT_EQ(connection->getDevicePath(), "");
    OwningByteBuffer buffer(1);
    EXPECT_EQ(messageOf<std::runtime_error>([&] { connection->read(16, buffer); }),
              NAME +
                  " * read( 16, ByteBuffer& ):\n   -- Error during UnixLike read command!\n"
                  "   -- The filehandle is valid.\n   -- The error code is 21 and the error "
                  "message is: Is a directory");
    EXPECT_THROW(connection->write(0, buffer), std::runtime_error);
}

TEST_F(UnixLikeIO_ConnectionTest, RefusesWhatItCantOpen) {
    const std::string missing = directory / "missing";
    EXPECT_THROW(operations.createIO_Connection(missing, static_cast<IO_Connection::CreationOptions>(2)),
                 std::invalid_argument);
    EXPECT_THROW(operations.createIO_Connection(missing, IO_Connection::BLOCKING),
                 err::DeviceOrDriverFileDoesNotExistError);
    try {
        operations.createIO_Connection(directory.getPath(), IO_Connection::BLOCKING);
        FAIL() << "nothing thrown";
    } catch (const std::runtime_error& error) {
        EXPECT_THAT(error.what(),
                    HasSubstr("\" (O_RDWR):\n * Constructor():\n   -- Unable to open file handle!\n"
                              "   -- The filehandle is invalid.\n"));
    }
}

TEST_F(UnixLikeIO_ConnectionTest, ClosesTheDescriptorItTookOver) {
    const int descriptor = ::open("/dev/null", O_RDONLY);
    operations.createIO_Connection(descriptor);
    EXPECT_EQ(::fcntl(descriptor, F_GETFD), -1);
}

TEST_F(UnixLikeIO_ConnectionTest, FindsDeviceFiles) {
    EXPECT_EQ(
        operations.getPracticallyPossibleDevicePaths({"/dev/nul[l]", "/dev/nul", "null", "/proc/version"}),
        std::set<std::string>{"/dev/null"});
    const std::set<std::string> all = operations.getAllPossibleDevicePaths();
    EXPECT_EQ(all.count("/dev/null"), 1u);
    EXPECT_EQ(all.count("/dev/stdout"), 0u);
}

}  // namespace
