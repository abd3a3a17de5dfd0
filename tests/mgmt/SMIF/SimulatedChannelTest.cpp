// The whole road of packets, from the commands to the simulated management processor.
#include <gtest/gtest.h>
#include <boost/make_shared.hpp>

#include <set>

#include "events/Errors.h"
#include "events/Evt.h"
#include "mgmt/AccessWords.h"
#include "mgmt/FanControllerRegisters.h"
#include "mgmt/SMIF/HalvernTransactionCommand.h"
#include "mgmt/SMIF/I2C_TransactionCommands.h"
#include "mgmt/SMIF/IOBitsAccessCommand.h"
#include "mgmt/SMIF/StatusCommands.h"
#include "simulator/management_processor/Health.h"
#include "simulator/management_processor/SMIF_Commands.h"
#include "support/BuiltClientLibrary.h"
#include "support/FakeTimeOperations.h"
#include "support/TemporaryDirectory.h"

using namespace Tavo;

namespace {

class SimulatedChannelTest : public testing::Test {
protected:
    // The body runs after all members have been made, the channel included, so the variable holds
    // from here until the destructor but not while the channel is created.
    SimulatedChannelTest() { ::setenv(simulator::State::VARIABLE, folder.getPath().c_str(), 1); }
    ~SimulatedChannelTest() override { ::unsetenv(simulator::State::VARIABLE); }

    EventStatus readPowerPIC(UINT8 registerNumber, unsigned int& value) {
        UINT16 address = 0x30;
        UINT8 bus = 3;
        UINT8 writeCount = 2;
        UINT8 readCount = 3;
        // The register number is followed by its two's complement, so that both add up to 0 in a
        // byte: 0x0C goes with 0xF4.
        UINT8 request[] = {registerNumber, static_cast<UINT8>(-registerNumber)};
        WrappingByteBuffer data(request);
        SMIF::I2C_TransactionRequestCommand command(
            messenger, boost::make_shared<RandomNumberGenerator<UINT16>>(1, 0, 0xFFFF), time, address, bus,
            writeCount, readCount, data, false);
        const EventStatus status = command.execute();
        // Three bytes are read, but the value is made of the first two, high byte first.
        value = command.getReadData().at(0) << 8 | command.getReadData().at(1);
        return status;
    }
    // The counter has 32 bits in two registers of 16, the high half in 0x0E and the low half in
    // 0x0C. A count of 300 reads as 0 and 300.
    unsigned int getDutyCycle() {
        unsigned int high = 0;
        unsigned int low = 0;
        EXPECT_EQ(readPowerPIC(0x0E, high).getEventCount(), 0u);
        EXPECT_EQ(readPowerPIC(0x0C, low).getEventCount(), 0u);
        return high << 16 | low;
    }
    UINT8 accessIO_Bits(UINT32 operation, UINT32 index, UINT8 value = 0) {
        SMIF::IOBitsAccessCommand command(messenger, operation, index, value);
        EXPECT_EQ(command.execute().getEventCount(), 0u);
        return command.getIOBitsValue();
    }

    // The order matters: the state needs the folder's path, the channel needs the clock, and the
    // reference is bound to the channel.
    TemporaryDirectory folder;
    simulator::State state{folder.getPath()};
    boost::shared_ptr<FakeTimeOperations> time = boost::make_shared<FakeTimeOperations>();
    const boost::shared_ptr<ChannelInterfaceMessenger> channel = createBuiltMessenger(time);
    ChannelInterfaceMessenger& messenger = *channel;
};

TEST_F(SimulatedChannelTest, TheLowestPowerCapShows) {
    simulator::setPowerCap(state, simulator::USUAL_LOWEST_POWER_CAP);
    EXPECT_EQ(getDutyCycle(), 0u);
    for (int i = 0; i < 300; ++i) simulator::countDutyCycle(state);
    EXPECT_EQ(getDutyCycle(), 300u);
    unsigned int watts = 0;
    readPowerPIC(0x10, watts);
    EXPECT_EQ(watts, simulator::USUAL_LOWEST_POWER_CAP);
    // Input 0 shows 0x20 while a cap is set, and a cap of 0 clears it again.
    EXPECT_EQ(accessIO_Bits(SMIF::IOBITSACCESS_READ_GPI_COMMAND, 0), 0x20);
    simulator::setPowerCap(state, 0);
    EXPECT_EQ(accessIO_Bits(SMIF::IOBITSACCESS_READ_GPI_COMMAND, 0), 0);
}

TEST_F(SimulatedChannelTest, TheServerIsDescribed) {
    SMIF::GetStatusCommand status(messenger, time);
    EXPECT_EQ(status.execute().getEventCount(), 0u);
    EXPECT_EQ(status.getApplication(), 5);
    EXPECT_EQ(accessIO_Bits(SMIF::IOBITSACCESS_WRITE_GPO_COMMAND, 3, 0xAB), 0xAB);
    EXPECT_EQ(accessIO_Bits(SMIF::IOBITSACCESS_READ_GPO_COMMAND, 3), 0xAB);

    UINT32 none = 0;
    UINT16 rotors = 2;
    UINT16 length = 0x41;
    OwningByteBuffer nothing(1024);
    SMIF::HalvernTransactionCommand command(messenger, none, rotors, length, nothing);
    command.execute();
    ByteVector block;
    command.getResponseData(block);
    EXPECT_EQ(command.getErrorCode(), 0u);
    // With n in byte 0, this is the last of n bytes that begin at offset 32. It repeats the 2 that
    // was sent.
    EXPECT_EQ(block.at(32 + block.at(0) - 1), 2);

    FanControllerRegisters::SetPWM_RegistersCommand blowout(
        boost::make_shared<SMIF::FanControllerRegistersHelper>(messenger, *time), true);
    EXPECT_EQ(blowout.execute().getEventCount(), 0u);
}

TEST_F(SimulatedChannelTest, NoByteOfARequestMayBeWrong) {
    ByteVector right = {57, 0, 0, 0, 0x72, 0, 0, 0, 0, 0, 0, 0};
    for (const char character : I2C_ACCESS_WORD) right.push_back(static_cast<UINT8>(character));
    right.insert(right.end(), {0x30, 0, 3, 2, 3, 0x0C, 0xF4});
    // Taken before the packet is filled up to 57 bytes, so the loop below changes the 27 bytes
    // with content and leaves the padding alone.
    const std::size_t end = right.size();
    right.resize(57);
    // The packet is taken by value because the buffer needs bytes that it may write to. Byte 8 of
    // the reply is the error code, and 0 means accepted.
    const auto isAccepted = [&](ByteVector packet) {
        WrappingByteBuffer request(packet.data(), packet.size());
        OwningByteBuffer reply(57);
        messenger.sendReceive(request, reply, true);
        return reply[8] == 0;
    };
    EXPECT_TRUE(isAccepted(right));
    // Neither the sequence number nor the flags, nor four bytes without meaning, nor how much is read.
    const std::set<std::size_t> free = {2, 3, 7, 8, 9, 10, 11, 24};
    for (std::size_t i = 0; i < end; ++i) {
        ByteVector wrong = right;
        // Adding 1 is enough to break a length, a character of the access word or the sum of the
        // written bytes. At position 24 it just asks for four bytes instead of three.
        ++wrong[i];
        EXPECT_EQ(isAccepted(wrong), free.count(i) != 0) << i;
    }
}

TEST_F(SimulatedChannelTest, FaultsComeOnRequest) {
    unsigned int watts = 0;
    state.set("smifStale", 1);
    // A command makes up to four exchanges, so after two refusals a later one gets through. The
    // four refusals below use them all up, and the failure then carries the reason that belongs to
    // code 105.
    state.set("refused.0x72", 2);
    EXPECT_EQ(readPowerPIC(0x10, watts).getEventCount(), 0u);
    EXPECT_EQ(watts, simulator::USUAL_PRESENT_POWER);
    state.set("refused.0x72", 4);
    state.set(simulator::REFUSAL_CODE, 105);
    EXPECT_TRUE(readPowerPIC(0x10, watts).hasEventWithKeyOf(Evt::smifNoDeviceAtTarget));
    state.set("smifSilent", 1);
    // Silence isn't reported in the status as a refusal is: the exception leaves execute, and no
    // value is read.
    EXPECT_THROW(readPowerPIC(0x10, watts), err::DeviceDriverError);
}

}  // namespace
