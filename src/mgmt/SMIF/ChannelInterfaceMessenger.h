// Sends packets to the management processor and finds the replies that belong to them.
#pragma once

#include "foundation/ByteBuffer.h"
#include "foundation/RandomNumberGenerator.h"
#include "mgmt/ManagementProcessorLock.h"
#include "mgmt/SMIF/ChannelInterfaceConnection.h"

namespace Tavo {

enum ServiceIdentifiers : UINT16 {
    SMIF_PACKET = 0,
    IPMI = 1,
    OPTION_ROM_COMMUNICATIONS = 2,
    CHIF_NET = 4,
    SPECIAL_FANCLUB_PASSTHRU = 0x10,
    INVALID = 0xFFFF
};

/// The first bytes of every packet. The messenger gives each request it sends a sequence number of its own.
struct ChannelInterfaceMessageHeader {
    UINT16 length = 0;  // of the whole packet
    UINT16 sequence = 0;
    UINT16 command = 0;
    UINT8 service = SMIF_PACKET;
    UINT8 flags = 0;
};
static_assert(sizeof(ChannelInterfaceMessageHeader) == 8);

/// Throws err::OperatingSystemError without the client library, err::DeviceDriverError when the channel
/// fails.
class ChannelInterfaceMessenger : boost::noncopyable {
public:
    ChannelInterfaceMessenger();
    ChannelInterfaceMessenger(const ChannelInterfaceConnectionPtr& connection,
                              const TimeOperationsPtr& timeOperations,
                              const RandomNumberGeneratorUINT16_Ptr& sequenceNumbers,
                              const InterprocessOperationsPtr& interprocessOperations);
    virtual ~ChannelInterfaceMessenger();

    // One way only, and without the lock. Not waiting leaves the time to the client library.
    virtual void send(const ByteBuffer& packet, bool wait);
    virtual void receive(ByteBuffer& packet, bool wait);

    /// Resends until the reply with the request's sequence number comes, or throws err::FirmwareError. No
    /// reply is longer than the buffer for it.
    virtual void sendReceive(ByteBuffer& request, ByteBuffer& response, bool wait);
    virtual void reopenChannel(UINT32 pauseMilliseconds);

private:
    void createChannel();
    void closeChannel();
    [[noreturn]] void throwChannelError(const char* where, const char* problem, int status) const;

    ChannelInterfaceConnectionPtr connection;
    TimeOperationsPtr timeOperations;
    RandomNumberGeneratorUINT16_Ptr sequenceNumbers;
    InterprocessOperationsPtr interprocessOperations;
    void* channel = nullptr;
    ManagementProcessorLock lock;
};

}  // namespace Tavo
