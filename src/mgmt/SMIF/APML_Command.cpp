#include "mgmt/SMIF/APML_Command.h"

#include <algorithm>

namespace Tavo::SMIF {

EventStatus APML_Command::execute() {
    valid = false;
    responseData.clear();
    APML_Request request;
    request.header.operation = static_cast<UINT16>(operation);
    request.header.dataSize = APML_REQUEST_BUFFER_SIZE;
    request.header.recordId = requestRecordId;
    request.header.option = 0x40;
    std::copy_n(data.begin(), std::min(data.size(), APML_REQUEST_BUFFER_SIZE), request.data);

    APML_Response response;
    const EventStatus status = exchange("virtual EventStatus Tavo::SMIF::APML_Command::execute()", messenger,
                                        request, response, RefusalRule());
    responseData.assign(response.data, response.data + std::min<std::size_t>(response.header.dataLength,
                                                                             APML_RESPONSE_BUFFER_SIZE));
    responseRecordId = response.header.recordId;
    errorCode = response.header.errorCode;
    valid = true;
    return status;
}

UINT32 APML_Command::getErrorCode() {
    checkValid("virtual UINT32 Tavo::SMIF::APML_Command::getErrorCode()");
    return errorCode;
}

ByteVector APML_Command::getData() {
    checkValid("virtual ByteVector Tavo::SMIF::APML_Command::getData()");
    return responseData;
}

UINT16 APML_Command::getRecordId() {
    checkValid("virtual UINT16 Tavo::SMIF::APML_Command::getRecordId()");
    return responseRecordId;
}

}  // namespace Tavo::SMIF
