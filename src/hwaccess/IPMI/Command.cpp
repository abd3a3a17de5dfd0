#include "hwaccess/IPMI/Command.h"

#include <algorithm>
#include <stdexcept>

#include "hwaccess/IPMI/CallConventions.h"
#include "hwaccess/IPMI/IPMI_CompletionHandler.h"

namespace IPMI {

namespace {

constexpr UINT8 NO_ANSWER = 1;

std::size_t measureResponse(Transport& transport, const ByteBuffer& response) {
    try {
        return std::min<std::size_t>(transport.getResponseLength(), response.size());
    } catch (const std::domain_error&) {
        return response.size();
    }
}

}  // namespace

void requireTransport(const std::string& signature, const TransportPtr& transport) {
    if (!transport)
        throw err::SoftwareInvalidArgument(signature, "transportPtr is NULL", "transportPtr", "NULL");
}

Command::Command(const char* signature, const TransportPtr& transport) : transport(transport) {
    requireTransport(signature, transport);
}

UINT8 Command::getCompletionCode() const {
    if (state == NOT_EXECUTED)
        throw err::SoftwareAssertionError("checkCompletionCode",
                                          "Cannot access Completion Code before command's execution.");
    return completionCode;
}

void Command::checkValid(const std::string& caller) const {
    if (state != ANSWERED) throw err::SoftwareAssertionError(caller, "no valid data available");
}

EventStatus Command::exchange(const char* call, UINT8 netFn, UINT8 command, const ByteBuffer& request,
                              ByteBuffer& response, const boost::function<bool()>& examine) {
    return logCall(call, [&] {
        state = NOT_EXECUTED;
        completionCode = NO_ANSWER;
        response.clearAll();
        response[0] = NO_ANSWER;
        EventStatus status = transport->execute(netFn, command, request, response);
        responseLength = measureResponse(*transport, response);
        completionCode = response[0];
        const bool isAccepted = !examine || examine();
        state = isAccepted && completionCode == IPMI_NO_ERROR ? ANSWERED : REFUSED;
        if (state == REFUSED) status.append(IPMI_CompletionHandler().getEventStatus(completionCode));
        return status;
    });
}

}  // namespace IPMI
