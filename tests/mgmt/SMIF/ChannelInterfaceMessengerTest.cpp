// Messenger and connection, over a client library that lives in the test.
#include "mgmt/SMIF/ChannelInterfaceMessenger.h"

#include <gtest/gtest.h>
#include <boost/make_shared.hpp>

#include <unistd.h>

#include <map>

#include "events/Errors.h"
#include "support/FakeInterprocessOperations.h"
#include "support/FakeTimeOperations.h"

using namespace Tavo;

namespace {

/// Answers every packet, by itself or after replies to something else.
struct ClientLibrary {
    std::map<std::string, int> calls;
    std::map<std::string, int> statuses;  // of functions that fail
    bool isMissing = false;
    std::vector<ByteVector> sent;
    int staleReplies = 0;
    long waitTime = -1;  // of the last call; -1 for a null pointer

    int call(const char* function, const long* wait = nullptr) {
        ++calls[function];
        waitTime = wait ? *wait : -1;
        return statuses[function];
    }
};
ClientLibrary* library;

int initialize(void*) {
    return library->call("initialize");
}
int create(void*, void** channel, long, long, long, long, int, long* wait) {
    *channel = library;
    return library->call("create", wait);
}
int close(void* channel) {
    EXPECT_EQ(channel, library);
    return library->call("close");
}
int send(void* channel, UINT8* packet, long length, int* status, long* wait) {
    EXPECT_EQ(channel, library);
    library->sent.emplace_back(packet, packet + length);
    *status = library->call("send", wait);
    return 5;
}
int receive(void* channel, UINT8* packet, long capacity, int* status, long* wait) {
    EXPECT_EQ(channel, library);
    ByteVector reply = library->sent.back();
    reply.resize(8);
    if (library->staleReplies > 0) {
        --library->staleReplies;
        ++reply[2];
        reply.resize(capacity, 0xEE);
    }
    std::copy_n(reply.begin(), std::min<long>(reply.size(), capacity), packet);
    *status = library->call("recv", wait);
    return 6;
}

class LibraryFactory : public DynamicLibraryConnectionFactory {
public:
    DynamicLibraryConnectionPtr createDynamicLibraryConnection(const std::string& name) override {
        EXPECT_EQ(name, "libzorviksrv-x64-1.so");
        if (library->isMissing) throw err::OperatingSystemError("LibraryFactory", "missing");
        return boost::make_shared<Connection>();
    }

private:
    struct Connection : DynamicLibraryConnection {
        void* getFunctionAddress(const std::string& name) override {
            const std::map<std::string, void*> functions = {
                {"TrxCiInitialize", reinterpret_cast<void*>(initialize)},
                {"TrxCiCreate", reinterpret_cast<void*>(create)},
                {"TrxCiSend", reinterpret_cast<void*>(send)},
                {"TrxCiRecv", reinterpret_cast<void*>(receive)},
                {"TrxCiClose", reinterpret_cast<void*>(close)}};
            return functions.at(name);
        }
    };
};

class ChannelInterfaceTest : public testing::Test {
protected:
    ChannelInterfaceTest() { library = &clientLibrary; }

    void exchange(ChannelInterfaceMessageHeader header = {.length = 8, .command = 2}) {
        WrappingByteBuffer request(header);
        messenger->sendReceive(request, response, true);
    }
    int getCalls(const char* function) { return clientLibrary.calls[function]; }

    ClientLibrary clientLibrary;
    boost::shared_ptr<FakeTimeOperations> time = boost::make_shared<FakeTimeOperations>();
    ChannelInterfaceConnectionPtr connection =
        boost::make_shared<ChannelInterfaceConnection>(boost::make_shared<LibraryFactory>(), time);
    boost::shared_ptr<FakeInterprocessOperations> locks = boost::make_shared<FakeInterprocessOperations>();
    boost::shared_ptr<ChannelInterfaceMessenger> messenger = boost::make_shared<ChannelInterfaceMessenger>(
        connection, time, boost::make_shared<RandomNumberGenerator<UINT16>>(1, 0, 0xFFFF), locks);
    OwningByteBuffer response{20};
};

TEST_F(ChannelInterfaceTest, CallsAreRepeatedUntilTheySucceed) {
    EXPECT_EQ(connection->initialize(), 0);
    EXPECT_EQ(getCalls("initialize"), 1);
    EXPECT_EQ(time->getMilliseconds(), 100);
    clientLibrary.statuses["initialize"] = 7;
    EXPECT_EQ(connection->initialize(), 7);
    EXPECT_EQ(getCalls("initialize"), 11);
    EXPECT_EQ(time->getMilliseconds(), 1100);
}

TEST_F(ChannelInterfaceTest, WithoutTheLibraryNothingIsSent) {
    clientLibrary.isMissing = true;
    int status = 0;
    EXPECT_THROW(connection->send(library, response, 20, status, 0), err::OperatingSystemError);
    EXPECT_NE(status, 0);
    EXPECT_THROW(exchange(), err::OperatingSystemError);
    EXPECT_EQ(locks->held, 0);
    clientLibrary.isMissing = false;
    EXPECT_NO_THROW(exchange());
}

TEST_F(ChannelInterfaceTest, ExchangesShareOneChannelAndTakeTheLockInTurn) {
    exchange();
    exchange();
    EXPECT_EQ(getCalls("initialize"), 1);
    EXPECT_EQ(getCalls("create"), 1);
    EXPECT_EQ(getCalls("send"), 2);
    EXPECT_EQ(getCalls("recv"), 2);
    EXPECT_EQ(clientLibrary.waitTime, 15000);
    EXPECT_EQ(locks->opened, std::vector<std::string>({"vtuc_bxst_dtcvdkckb"}));
    EXPECT_EQ(locks->waits, std::vector<unsigned int>({300, 300}));
    EXPECT_EQ(locks->held, 0);
    messenger.reset();
    EXPECT_EQ(getCalls("close"), 1);
}

TEST_F(ChannelInterfaceTest, AForkedChildLeavesTheChannelToItsParent) {
    exchange();
    EXPECT_EXIT(
        {
            messenger.reset();
            ::_exit(getCalls("close"));
        },
        testing::ExitedWithCode(0), "");
    messenger.reset();
    EXPECT_EQ(getCalls("close"), 1);
}

TEST_F(ChannelInterfaceTest, NothingOfAStaleReplyStays) {
    clientLibrary.staleReplies = 1;
    exchange();
    EXPECT_EQ(getCalls("send"), 1);
    EXPECT_EQ(getCalls("recv"), 2);
    EXPECT_EQ(ByteVector(response.begin() + 8, response.end()), ByteVector(12));
}

TEST_F(ChannelInterfaceTest, GivesUpWhenNoReplyBelongsToTheRequest) {
    clientLibrary.staleReplies = 12;
    EXPECT_THROW(exchange(), err::FirmwareError);
    EXPECT_EQ(getCalls("recv"), 12);
    // The pauses of 18 calls to the library, those after 4 sends, and those without a reply.
    EXPECT_EQ(time->getMilliseconds(), 18 * 100 + 4 * 300 + 4 * 10000);
    EXPECT_EQ(std::set<ByteVector>(clientLibrary.sent.begin(), clientLibrary.sent.end()).size(), 4u);
    EXPECT_EQ(locks->held, 0);
}

TEST_F(ChannelInterfaceTest, AFailingChannelEndsTheExchange) {
    for (const char* const function : {"initialize", "create", "send", "recv"}) {
        clientLibrary.statuses = {{function, 3}};
        clientLibrary.calls.clear();
        EXPECT_THROW(exchange(), err::DeviceDriverError) << function;
        EXPECT_EQ(getCalls(function), 10) << function;
        EXPECT_EQ(locks->held, 0) << function;
    }
}

TEST_F(ChannelInterfaceTest, WhatFailedToOpenIsNoChannel) {
    clientLibrary.statuses["create"] = 3;
    EXPECT_THROW(exchange(), err::DeviceDriverError);
    clientLibrary.statuses.clear();
    exchange();
    EXPECT_EQ(getCalls("create"), 11);
}

TEST_F(ChannelInterfaceTest, OnlyOtherServicesKeepTheirFlags) {
    exchange({.length = 8, .service = SMIF_PACKET, .flags = 9});
    exchange({.length = 8, .service = SPECIAL_FANCLUB_PASSTHRU, .flags = 9});
    EXPECT_EQ(clientLibrary.sent[0][7], 0);
    EXPECT_EQ(clientLibrary.sent[1][7], 9);
    messenger->send(response, false);
    EXPECT_EQ(clientLibrary.waitTime, -1);
}

}  // namespace
