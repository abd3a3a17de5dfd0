// Memory addresses, translated by the server's firmware; the management processor passes the question on.
//
// Packets and addresses are also shown on the standard output.
#pragma once

#include <iosfwd>

#include "mgmt/SMIF/Exchange.h"

namespace Tavo::SMIF {

/// What the firmware is asked for, and which of it it knows: not 0 when it does.
#pragma pack(push, 1)
struct ulvex_shared_mem_struct {
    UINT32 signature = 0x24554C56;
    UINT32 feature_supported = 0;
    UINT32 revision = 1;
    UINT32 revision_supported = 0;
    UINT32 feature = 1;
    UINT32 function = 0;
    UINT32 function_supported = 0;
    UINT32 function_revision = 0;
    UINT32 function_revision_supported = 0;
    UINT32 function_successful = 0;
};
static_assert(sizeof(ulvex_shared_mem_struct) == 40);

struct ulvex_pkt_01_0a {
    UINT64 address = 0;
    UINT32 invalid_address = 0;
    UINT8 results[80] = {};  // the firmware's, for the caller
};
static_assert(sizeof(ulvex_pkt_01_0a) == 92);

struct NormalizedToPhysicalAddressTranslation {
    UINT64 normalizedAddress = 0;
    UINT32 processorNumber = 0;
    UINT64 ipid = 0;
    UINT32 invalidParameter = 0xFFFF;  // in the reply, bit 0: address, bit 1: processor, bit 2: IPID
    UINT64 physicalAddress = 0;
};
static_assert(sizeof(NormalizedToPhysicalAddressTranslation) == 32);

struct NormalizedToPhysicalAddressTranslationVelk10 {
    UINT64 normalizedAddress = 0;
    UINT32 processorNumber = 0;
    UINT32 extraParameter = 0;
    UINT64 ipid = 0;
    UINT32 invalidParameter = 0xFFFF;
    UINT64 physicalAddress = 0;
};
static_assert(sizeof(NormalizedToPhysicalAddressTranslationVelk10) == 36);

template <typename T>
struct alignas(4) Ulvex_AccessRequest {
    ChannelInterfaceMessageHeader header = makeHeader<Ulvex_AccessRequest>(0x110);
    ulvex_shared_mem_struct Ulvex_Standard;
    T packet;
};

template <typename T>
struct alignas(4) Ulvex_AccessResponse {
    ChannelInterfaceMessageHeader header;
    UINT32 errorCode = 0;
    ulvex_shared_mem_struct Ulvex_Standard;
    T packet;
};
#pragma pack(pop)

/// One exchange, whatever the firmware answers.
template <typename T>
class Ulvex_Command : public Tavo_Command {
public:
    UINT32 getErrorCode() override;
    /// Whether the firmware knows the function and carried it out. What it lacks is reported.
    virtual bool do_Ulvex_Request();
    /// The answer, as long as the command lives.
    const T& getStructure() const;

protected:
    Ulvex_Command(ChannelInterfaceMessenger& messenger, UINT32 function, UINT32 functionRevision);
    /// That the request was refused, unless something says why.
    EventStatus getEvents() const { return eventStatus.hasFailureEvents() ? eventStatus : refusal; }

    Ulvex_AccessRequest<T> request;
    Ulvex_AccessResponse<T> response;
    ChannelInterfaceMessenger& messenger;
    EventStatus eventStatus;

private:
    EventStatus refusal;
};

class Ulvex_AccessCommand : public Ulvex_Command<ulvex_pkt_01_0a> {
public:
    Ulvex_AccessCommand(ChannelInterfaceMessenger& messenger, UINT64 address);
    EventStatus execute() override;
};

/// Both forms of the translation of one processor's own address.
template <typename T>
class AddressTranslationCommand : public Ulvex_Command<T> {
public:
    EventStatus execute() override;

protected:
    using Ulvex_Command<T>::Ulvex_Command;
};

class NormalizedToPhysicalCommand : public AddressTranslationCommand<NormalizedToPhysicalAddressTranslation> {
public:
    NormalizedToPhysicalCommand(ChannelInterfaceMessenger& messenger, UINT64 normalizedAddress,
                                UINT32 processorNumber, UINT64 ipid);
};

class NormalizedToPhysicalCommandVelk10
    : public AddressTranslationCommand<NormalizedToPhysicalAddressTranslationVelk10> {
public:
    NormalizedToPhysicalCommandVelk10(ChannelInterfaceMessenger& messenger, UINT64 normalizedAddress,
                                      UINT32 processorNumber, UINT32 extraParameter, UINT64 ipid);
};

}  // namespace Tavo::SMIF
