/*
 * Repeats a request until a reply is accepted or the rule's number of exchanges is used up, and
 * turns the outcome into an EventStatus. exchangeBytes is the loop, and the typed exchange
 * template ends up in it. The small functions around it read header fields without running past
 * the packet, log packets, and fill a request's data area. Nothing is kept between calls: what
 * differs between commands comes in with the rule, the packets and the callback.
 */
#include "mgmt/SMIF/Exchange.h"

#include <algorithm>

#include "events/Errors.h"
#include "events/Evt.h"
#include "foundation/Debugger.h"
#include "foundation/Utility.h"

namespace Tavo::SMIF {

namespace {

constexpr unsigned int PAUSE_AFTER_REFUSAL = 1000;

// Copies instead of casting, as a field in a packet needn't be aligned. A field that isn't wholly
// inside reads as 0: 4 bytes at offset 8 need a packet of 12.
template <typename Field>
Field readField(const ByteBuffer& packet, std::size_t offset) {
    Field value = 0;
    if (offset + sizeof value <= packet.size()) std::memcpy(&value, packet.getArray() + offset, sizeof value);
    return value;
}

}  // namespace

std::size_t getLength(const ByteBuffer& packet) {
    return readField<UINT16>(packet, offsetof(ChannelInterfaceMessageHeader, length));
}

void logSequences(const char* signature, const ByteBuffer& request, const ByteBuffer& response) {
    constexpr std::size_t SEQUENCE = offsetof(ChannelInterfaceMessageHeader, sequence);
    dbg::info(1) << signature << ":" << std::endl;
    dbg::info(2) << "  request.sequence = " << readField<UINT16>(request, SEQUENCE) << std::endl;
    dbg::info(2) << "  response.sequence = " << readField<UINT16>(response, SEQUENCE) << std::endl;
    dbg::info(2) << "  response.errorCode = "
                 << readField<UINT32>(response, sizeof(ChannelInterfaceMessageHeader)) << std::endl;
}

void dumpPackets(const ByteBuffer& request, const ByteBuffer& response) {
    const std::string requestText = Utility::hexdump(request.begin(), request.end(), true, 16);
    const std::string responseText = Utility::hexdump(response.begin(), response.end(), true, 16);
    dbg::dump(0) << "Hexdump of reqBuffer\n" << requestText << std::endl;
    dbg::dump(0) << "Hexdump of responseBuffer\n" << responseText << std::endl;
}

EventStatus exchangeBytes(const char* signature, ChannelInterfaceMessenger& messenger, ByteBuffer& request,
                          ByteBuffer& response, const RefusalRule& rule,
                          const boost::function<void(EventStatus&)>& afterEach) {
    // Even a rule that asks for nothing needs the error word: with the default offset that is
    // max(0, 8 + 4) = 12 bytes.
    const std::size_t neededLength = std::max(rule.neededLength, rule.errorCodeOffset + sizeof(UINT32));
    EventStatus status;
    bool accepted = false;
    bool isCut = false;
    for (unsigned int count = 1; count <= rule.exchanges && !accepted; ++count) {
        response.clearAll();
        messenger.sendReceive(request, response, true);
        const bool isRefused = readField<UINT32>(response, rule.errorCodeOffset) != 0;
        // Goes by the length in the reply's header, not by the size of the buffer. A refusal may
        // be short without counting as cut.
        isCut = !isRefused && getLength(response) < neededLength;
        accepted = !isRefused && !isCut;
        if (accepted && rule.timeOperations)
            dbg::info(1) << signature << ": Succeeded after sending command " << count << " times."
                         << std::endl;
        if (afterEach) afterEach(status);
        if (!accepted && rule.logsRefusals) logSequences(signature, request, response);
        if (!accepted && rule.timeOperations) rule.timeOperations->sleepMilliseconds(PAUSE_AFTER_REFUSAL);
    }
    if (accepted) return status;
    if (rule.timeOperations)
        dbg::info(1) << signature << ": Did not receive a valid reply after " << 3 << " retries."
                     << std::endl;
    // isCut tells of the last exchange alone. A plain refusal without isFailure gives no event
    // here, so such a caller has to look at the error code itself.
    if (rule.isFailure || isCut) status.append(Evt::didNotReceiveValidResponse);
    return status;
}

void copyIntoRequest(const char* where, const ByteBuffer& data, UINT8* area, std::size_t size) {
    // Checked before the first byte is copied. Shorter data leaves the rest of the area as it was.
    if (data.size() > size)
        throw err::SoftwareInvalidArgument(where, "More data than a request has room for.", "data.size()",
                                           std::to_string(data.size()));
    std::copy(data.begin(), data.end(), area);
}

}  // namespace Tavo::SMIF
