#include "mgmt/SMIF/ChannelInterfaceMessenger.h"

#include <boost/make_shared.hpp>

#include <algorithm>
#include <cstring>

#include "events/Errors.h"
#include "events/OperationGuard.h"
#include "foundation/Debugger.h"

namespace Tavo {

namespace {

constexpr long NUMBER_OF_CHANNEL_SEND_PACKETS = 3;
constexpr long CHANNEL_SEND_PACKET_SIZE = 4096;
constexpr long NUMBER_OF_CHANNEL_RECEIVE_PACKETS = 3;
constexpr long CHANNEL_RECEIVE_PACKET_SIZE = 4096;
constexpr long DEFAULT_WAIT_TIME = 15000;

constexpr unsigned int MAXIMUM_SENDS = 4;
constexpr unsigned int RECEIVES_PER_SEND = 3;
constexpr unsigned int PAUSE_AFTER_SEND = 300;
constexpr unsigned int PAUSE_WITHOUT_REPLY = 10000;

constexpr char SEND_RECEIVE[] =
    "virtual void Tavo::ChannelInterfaceMessenger::sendReceive(ByteBuffer&, ByteBuffer&, bool)";

/// Bytes that a short buffer lacks are 0.
ChannelInterfaceMessageHeader readHeader(const ByteBuffer& packet) {
    ChannelInterfaceMessageHeader header;
    if (!packet.empty()) std::memcpy(&header, packet.getArray(), std::min(sizeof header, packet.size()));
    return header;
}

void writeHeader(const ChannelInterfaceMessageHeader& header, ByteBuffer& packet) {
    if (!packet.empty()) std::memcpy(packet.getArray(), &header, std::min(sizeof header, packet.size()));
}

}  // namespace

ChannelInterfaceMessenger::ChannelInterfaceMessenger()
    : ChannelInterfaceMessenger(boost::make_shared<ChannelInterfaceConnection>(),
                                boost::make_shared<CommonTimeOperations>(),
                                boost::make_shared<RandomNumberGenerator<UINT16>>(0, 0, 0xFFFF),
                                boost::make_shared<InterprocessOperations>()) {}

ChannelInterfaceMessenger::ChannelInterfaceMessenger(const ChannelInterfaceConnectionPtr& connection,
                                                     const TimeOperationsPtr& timeOperations,
                                                     const RandomNumberGeneratorUINT16_Ptr& sequenceNumbers,
                                                     const InterprocessOperationsPtr& interprocessOperations)
    : connection(connection),
      timeOperations(timeOperations),
      sequenceNumbers(sequenceNumbers),
      interprocessOperations(interprocessOperations) {
    if (!connection)
        throw err::SoftwareAssertionError(
            "void Tavo::ChannelInterfaceMessenger::Init(Tavo::ChannelInterfaceConnectionPtr, "
            "TimeOperationsPtr, RandomNumberGeneratorUINT16_Ptr, InterprocessOperationsPtr)",
            "Invalid ChannelInterfaceConnectionPtr pointer in ChannelInterfaceMessenger::ctor.");
}

ChannelInterfaceMessenger::~ChannelInterfaceMessenger() {
    EventStatus unread;
    guardOperation("virtual Tavo::ChannelInterfaceMessenger::~ChannelInterfaceMessenger()", unread,
                   [this] { closeChannel(); });
}

void ChannelInterfaceMessenger::createChannel() {
    constexpr char WHERE[] = "void Tavo::ChannelInterfaceMessenger::createChannel()";
    if (channel) return;
    if (const int status = connection->initialize())
        throwChannelError(WHERE, "Unable to initialize channel interface, status = ", status);
    if (const int status = connection->create(channel, NUMBER_OF_CHANNEL_SEND_PACKETS,
                                              CHANNEL_SEND_PACKET_SIZE, NUMBER_OF_CHANNEL_RECEIVE_PACKETS,
                                              CHANNEL_RECEIVE_PACKET_SIZE, 0, DEFAULT_WAIT_TIME)) {
        channel = nullptr;  // whatever the library left there is no channel
        throwChannelError(WHERE, "Unable to create channel interface, status = ", status);
    }
}

void ChannelInterfaceMessenger::closeChannel() {
    if (!channel) return;
    connection->close(channel);
    channel = nullptr;
}

void ChannelInterfaceMessenger::reopenChannel(UINT32 pauseMilliseconds) {
    closeChannel();
    timeOperations->sleepMilliseconds(pauseMilliseconds);
    createChannel();
}

void ChannelInterfaceMessenger::throwChannelError(const char* where, const char* problem, int status) const {
    throw err::DeviceDriverError(where, problem + std::to_string(status), connection->getLibraryName());
}

void ChannelInterfaceMessenger::send(const ByteBuffer& packet, bool wait) {
    createChannel();
    OwningByteBuffer copy(packet.size());
    std::copy(packet.begin(), packet.end(), copy.begin());
    int status;
    connection->send(channel, copy, static_cast<long>(copy.size()), status, wait ? DEFAULT_WAIT_TIME : 0);
    if (status)
        throwChannelError("virtual void Tavo::ChannelInterfaceMessenger::send(const ByteBuffer&, bool)",
                          "Unable to send SMIF packet to channel interface, status = ", status);
}

void ChannelInterfaceMessenger::receive(ByteBuffer& packet, bool wait) {
    createChannel();
    int status;
    connection->recv(channel, packet, static_cast<long>(packet.size()), status, wait ? DEFAULT_WAIT_TIME : 0);
    if (status)
        throwChannelError("virtual void Tavo::ChannelInterfaceMessenger::receive(ByteBuffer&, bool)",
                          "Unable to receive SMIF packet from channel interface, status = ", status);
}

void ChannelInterfaceMessenger::sendReceive(ByteBuffer& request, ByteBuffer& response, bool wait) {
    const std::unique_ptr<InterprocessScopedLock> held = lock.take(*interprocessOperations);
    const ByteVector prepared(response.begin(), response.end());
    for (unsigned int sends = 1; sends <= MAXIMUM_SENDS; ++sends) {
        if (sends > 1) dbg::info(1) << SEND_RECEIVE << " Trying Request. Try #" << sends - 1 << std::endl;
        ChannelInterfaceMessageHeader header = readHeader(request);
        header.sequence = sequenceNumbers->getRandomNumber();
        if (header.service == SMIF_PACKET) header.flags = 0;
        writeHeader(header, request);
        send(request, wait);
        timeOperations->sleepMilliseconds(PAUSE_AFTER_SEND);

        UINT16 received = 0;
        for (unsigned int receives = 0; receives < RECEIVES_PER_SEND; ++receives) {
            // Nothing of a longer reply to something else may stay behind the right one.
            std::copy(prepared.begin(), prepared.end(), response.begin());
            receive(response, wait);
            received = readHeader(response).sequence;
            if (received != header.sequence) continue;
            dbg::info(1) << "Tavo::ChannelInterfaceMessenger::sendReceive(): Succeeded after sending command "
                         << sends << " times." << std::endl;
            return;
        }
        timeOperations->sleepMilliseconds(PAUSE_WITHOUT_REPLY);
        dbg::info(1) << "Tavo::ChannelInterfaceMessenger::sendReceive():" << std::endl;
        dbg::info(2) << "    request.sequence = " << header.sequence << std::endl;
        dbg::info(2) << "    response.sequence = " << received << std::endl;
    }
    throw err::FirmwareError(SEND_RECEIVE, "Ran out of retries and sends while sending SMIF packets");
}

}  // namespace Tavo
