#include "hwaccess/IPMI/UnixLikeTransports.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "events/Errors.h"
#include "support/FakeIPMI_Device.h"
#include "support/FakeTimeOperations.h"
#include "support/MessageOf.h"

using testing::HasSubstr;

namespace {

class UnixLikeTransportsTest : public testing::Test {
protected:
    ByteVector execute(IPMI::Transport& transport, UINT8 command, ByteVector request = {}) {
        OwningByteBuffer response(8);
        const WrappingByteBuffer requestBytes(request.empty() ? nullptr : request.data(), request.size());
        EXPECT_EQ(transport.execute(0x04, command, requestBytes, response).getEventCount(), 0u);
        return ByteVector(response.begin(), response.end());
    }

    boost::shared_ptr<FakeIPMI_Device> device = boost::make_shared<FakeIPMI_Device>();
    boost::shared_ptr<FakeTimeOperations> time = boost::make_shared<FakeTimeOperations>();
    IPMI::UnixLikeIO_ControlFactoryPtr controls = boost::make_shared<IPMI::UnixLikeIO_ControlFactory>();
    // A fixed seed whose first numbers differ.
    RandomNumberGeneratorPtr messageIDs = boost::make_shared<RandomNumberGenerator<UINT8>>(1, 0, 255);
    IPMI::UnixLikeIPMI_Transport own{device, controls, messageIDs, time};
    IPMB::UnixLikeIPMB_Transport satellite{device, controls, messageIDs, time, 0x2C, 1, 7};
};

TEST_F(UnixLikeTransportsTest, ARequestReachesItsControllerAndTheAnswerItsCaller) {
    device->answer(0x04, 0x2D, 1, {0x00, 0x11, 0x22});
    device->answer(0x04, 0x2D, 1, {0x00, 0x33}, 0x2C);
    EXPECT_EQ(execute(own, 0x2D, {9}), (ByteVector{0, 0x11, 0x22, 0, 0, 0, 0, 0}));
    EXPECT_EQ(own.getResponseLength(), 3);
    EXPECT_EQ(execute(satellite, 0x2D, {5}), (ByteVector{0, 0x33, 0, 0, 0, 0, 0, 0}));
    EXPECT_THROW(satellite.getResponseLength(), std::domain_error);
    EXPECT_EQ(execute(own, 0x2E), (ByteVector{0xC1, 0, 0, 0, 0, 0, 0, 0}));  // for the caller to judge
    EXPECT_EQ(device->requests,
              (std::vector<FakeIPMI_Device::Request>{
                  {0x20, 0x04, 0x2D, {9}}, {0x2C, 0x04, 0x2D, {5}}, {0x20, 0x04, 0x2E, {}}}));

    const IPMB::IPMB_Request& bridged = satellite.getIPMB_Request();
    EXPECT_EQ(ByteVector(bridged.addr, bridged.addr + bridged.addr_len),
              (ByteVector{1, 0, 0, 0, 7, 0, 0x2C, 1}));
}

TEST_F(UnixLikeTransportsTest, ABusyControllerIsAskedAgain) {
    struct Case {
        UINT8 completionCode;
        std::size_t tries;
        std::size_t bridgedTries;
    };
    for (const Case& expected : {Case{0xC0, 5, 5}, {0xC4, 5, 5}, {0xD3, 5, 1}, {0xC1, 1, 1}, {0xD4, 1, 1}}) {
        SCOPED_TRACE(expected.completionCode);
        const long long start = time->getMilliseconds();
        device->requests.clear();
        device->answer(0x04, 0x2D, 0, {expected.completionCode});
        device->answer(0x04, 0x2D, 0, {expected.completionCode}, 0x2C);
        EXPECT_EQ(execute(own, 0x2D)[0], expected.completionCode);
        EXPECT_EQ(device->requests.size(), expected.tries);
        EXPECT_EQ(execute(satellite, 0x2D)[0], expected.completionCode);
        EXPECT_EQ(device->requests.size(), expected.tries + expected.bridgedTries);
        const long long pauses = (expected.tries > 1 ? expected.tries : 0) +
                                 (expected.bridgedTries > 1 ? expected.bridgedTries : 0);
        EXPECT_EQ(time->getMilliseconds() - start, pauses * 5000);
    }

    unsigned int calls = 0;
    device->answer(0x04, 0x2D, 0, [&](const ByteVector&) {
        return ++calls < 3 ? ByteVector{0xD1, 0x11, 0x22} : ByteVector{0, 0x33};
    });
    EXPECT_EQ(execute(own, 0x2D), (ByteVector{0, 0x33, 0, 0, 0, 0, 0, 0}));  // nothing of a refusal
    EXPECT_EQ(calls, 3u);
}

TEST_F(UnixLikeTransportsTest, AnAnswerToSomethingElseIsRefused) {
    device->answer(0x04, 0x2D, 0, {0x00, 0x11});
    struct Case {
        boost::function<void(FakeIPMI_Device::Answer&)> damage;
        const char* message;
    };
    const Case cases[] = {
        {[](auto& answer) { answer.messageID = answer.netFn = 0; },
         "Message ID mismatch in response.  Should be "},
        {[](auto& answer) { answer.netFn = 4; }, "netfn mismatch in response.  Should be 5 value:4"},
        {[](auto& answer) { answer.command = 1; }, "cmd mismatch in response.  Should be 45 value:1"},
    };
    for (const Case& expected : cases) {
        device->damage = expected.damage;
        EXPECT_THAT(messageOf<err::UnexpectedValueError>([&] { execute(own, 0x2D); }),
                    HasSubstr("virtual EventStatus IPMI::UnixLikeIPMI_Transport::execute(UINT8, UINT8, const "
                              "ByteBuffer&, ByteBuffer&): " +
                              std::string(expected.message)));
    }
}

TEST_F(UnixLikeTransportsTest, ALateAnswerIsNotTakenForTheNextOne) {
    device->answer(0x04, 0x2D, 0, {0x00, 0x11});
    device->answer(0x04, 0x2E, 0, {0x00, 0x22});
    device->delivery = FakeIPMI_Device::LATE;
    EXPECT_THROW(execute(own, 0x2D), std::runtime_error);
    device->delivery = FakeIPMI_Device::IN_TIME;
    EXPECT_THROW(execute(own, 0x2E), err::UnexpectedValueError);
}

TEST_F(UnixLikeTransportsTest, AnAnswerLongerThanItsBufferIsCut) {
    device->answer(0x04, 0x2D, 0, {0, 1, 2, 3, 4, 5, 6, 7, 8});
    EXPECT_EQ(execute(own, 0x2D), (ByteVector{0, 1, 2, 3, 4, 5, 6, 7}));
    EXPECT_EQ(own.getResponseLength(), 8);
}

TEST_F(UnixLikeTransportsTest, NullServicesAreRefused) {
    EXPECT_THAT(messageOf<err::SoftwareAssertionError>(
                    [&] { IPMI::UnixLikeIPMI_Transport(nullptr, nullptr, messageIDs, time); }),
                HasSubstr(": Invalid IO_ConnectionPtr pointer in UnixLikeIPMI_Transport ctor."));
    EXPECT_THAT(messageOf<err::SoftwareAssertionError>(
                    [&] { IPMB::UnixLikeIPMB_Transport(device, controls, nullptr, time, 0x2C, 0, 0); }),
                HasSubstr(": Invalid RandomNumberGeneratorPtr pointer in UnixLikeIPMB_Transport ctor."));
}

}  // namespace
