// The exchange that every SMIF command makes: send, look at the error word of the reply, try again.
//
// A command is two packets, a rule for refusals and getters:
//
//     struct Request {
//         ChannelInterfaceMessageHeader header = makeHeader<Request>(0x6B);
//     };
//     struct Response {
//         ChannelInterfaceMessageHeader header;
//         UINT32 errorCode = 0;
//         ...
//     };
//
//     EventStatus ThisCommand::execute() {
//         valid = false;
//         Request request;
//         Response response;
//         const EventStatus status =
//             exchange("virtual EventStatus ...::execute()", messenger, request, response, upToFiveTimes());
//         valid = true;
//         ...
//     }
#pragma once

#include <boost/function.hpp>

#include <cstring>
#include <string>

#include "events/EventStatus.h"
#include "mgmt/SMIF/ChannelInterfaceMessenger.h"
#include "mgmt/Tavo_Command.h"

namespace Tavo::SMIF {

/// What happens when the management processor refuses a request: when the reply's error word isn't 0.
///
/// What a reply lacks reads as 0, which will do for values that are shown. A command whose values are
/// written back or decide something says how much it needs. A reply that ends before that, or before its
/// error word, counts as refused, and as a failure if it is the last one.
struct RefusalRule {
    unsigned int exchanges = 1;                      // at most
    const TimeOperations* timeOperations = nullptr;  // waits a second after each refusal; logs how it ended
    bool logsRefusals = false;
    bool isFailure = false;           // the last refusal becomes Evt::didNotReceiveValidResponse
    std::size_t errorCodeOffset = 8;  // of the 32-bit word in the reply
    std::size_t neededLength = 0;     // of the reply
};

/// Four exchanges with a pause after each refusal; the last one is a failure.
inline RefusalRule pausing(const TimeOperations& timeOperations) {
    return {.exchanges = 4, .timeOperations = &timeOperations, .logsRefusals = true, .isFailure = true};
}
/// Five exchanges without pause. The caller asks for the error code.
inline RefusalRule upToFiveTimes(bool logsRefusals = false) {
    return {.exchanges = 5, .logsRefusals = logsRefusals};
}

/// The header of a request whose packet type is `Packet`.
template <typename Packet>
ChannelInterfaceMessageHeader makeHeader(UINT16 command, ServiceIdentifiers service = SMIF_PACKET) {
    return {.length = sizeof(Packet), .command = command, .service = static_cast<UINT8>(service)};
}

/// Clears the reply before each exchange, so that nothing of a refused one stays. `afterEach` sees every
/// reply, refused ones too, before the pause, and may report.
EventStatus exchangeBytes(const char* signature, ChannelInterfaceMessenger& messenger, ByteBuffer& request,
                          ByteBuffer& response, const RefusalRule& rule,
                          const boost::function<void(EventStatus&)>& afterEach = {});

template <typename Request, typename Response>
EventStatus exchange(const char* signature, ChannelInterfaceMessenger& messenger, Request& request,
                     Response& response, const RefusalRule& rule,
                     const boost::function<void(EventStatus&)>& afterEach = {}) {
    WrappingByteBuffer requestBytes(request);
    WrappingByteBuffer responseBytes(response);
    return exchangeBytes(signature, messenger, requestBytes, responseBytes, rule, afterEach);
}

/// How long the whole packet is, as its header says.
std::size_t getLength(const ByteBuffer& packet);

/// The sequence numbers and the error word, for the debug log.
void logSequences(const char* signature, const ByteBuffer& request, const ByteBuffer& response);

/// Both packets, for the dump stream. Not for packets with passwords.
void dumpPackets(const ByteBuffer& request, const ByteBuffer& response);

/// Most replies to a command that only sets something.
struct ErrorCodeResponse {
    ChannelInterfaceMessageHeader header;
    UINT32 errorCode = 0;
};

/// Throws err::SoftwareInvalidArgument for more bytes than the request has room for.
void copyIntoRequest(const char* where, const ByteBuffer& data, UINT8* area, std::size_t size);
template <std::size_t SIZE>
void copyIntoRequest(const char* where, const ByteBuffer& data, UINT8 (&area)[SIZE]) {
    copyIntoRequest(where, data, area, SIZE);
}

/// A text field of a reply, up to its first zero byte.
template <std::size_t SIZE>
std::string readText(const char (&field)[SIZE]) {
    return std::string(field, strnlen(field, SIZE));
}
/// An empty field leaves what an earlier reply told.
template <std::size_t SIZE>
void keepText(const char (&field)[SIZE], std::string& text) {
    if (field[0] != '\0') text = readText(field);
}

}  // namespace Tavo::SMIF
