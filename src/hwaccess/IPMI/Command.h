// What every request to a management controller has in common.
//
// A command is made for one request: execute it, look at the status, then read the getters. They answer from
// the last response and throw err::SoftwareAssertionError unless that was a good one.
//
//     EventStatus ThisCommand::execute() {
//         WrappingByteBuffer request(sensorNumber), answer(response);
//         return exchange("IPMI::ThisCommand::execute", SENSOR_NETFN, THIS_COMMAND_CODE, request, answer);
//     }
#pragma once

#include <boost/function.hpp>

#include "hwaccess/IPMI/CommandCodes.h"
#include "hwaccess/IPMI/Transport.h"

namespace IPMI {

class Command : boost::noncopyable {
public:
    virtual ~Command() {}
    /// Throws err::SoftwareAssertionError before the first answer.
    virtual UINT8 getCompletionCode() const;
    /// A completion code other than 0 becomes a failure event. Exceptions of the transport pass.
    virtual EventStatus execute() = 0;
    virtual TransportPtr getTransportPtr() const { return transport; }

protected:
    /// Throws err::SoftwareInvalidArgument without a transport. `signature` is that of the constructor.
    Command(const char* signature, const TransportPtr& transport);

    /// Nothing of an earlier response stays, however short the new one is. `examine` looks at every answer;
    /// one that it doesn't accept is a refusal, whatever the completion code says. What a short answer lacks
    /// reads as 0: where that would mislead, `examine` looks at the length too.
    EventStatus exchange(const char* call, UINT8 netFn, UINT8 command, const ByteBuffer& request,
                         ByteBuffer& response, const boost::function<bool()>& examine = {});
    void checkValid(const std::string& caller) const;
    /// Where the transport can't tell, all of the response counts.
    std::size_t getResponseLength() const { return responseLength; }

private:
    enum State { NOT_EXECUTED = 0, REFUSED = 1, ANSWERED = 2 };

    UINT8 completionCode = 1;
    State state = NOT_EXECUTED;
    std::size_t responseLength = 0;
    TransportPtr transport;
};

/// Throws err::SoftwareInvalidArgument.
void requireTransport(const std::string& signature, const TransportPtr& transport);

}  // namespace IPMI
