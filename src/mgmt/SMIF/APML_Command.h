// APML: operations on the platform definition, the management processor's table of records about the server.
#pragma once

#include "mgmt/SMIF/Exchange.h"

namespace Tavo::SMIF {

constexpr UINT16 APML_SMIF_COMMAND = 0x200;
constexpr std::size_t APML_REQUEST_BUFFER_SIZE = 4000;
constexpr std::size_t APML_RESPONSE_BUFFER_SIZE = 4090;
constexpr std::size_t APML_HEADER_SIZE = 32;
constexpr UINT32 APML_SUCCESS = 0;

#pragma pack(push, 1)
/// Gives the length of the largest packet, however few bytes follow. So does the reply's.
struct FanGetSetRequestHeader {
    ChannelInterfaceMessageHeader header = {.length = APML_HEADER_SIZE + APML_REQUEST_BUFFER_SIZE,
                                            .command = APML_SMIF_COMMAND};
    UINT32 unused1 = 0;
    UINT16 operation = 0;
    UINT16 unused2 = 0;
    UINT32 dataSize = 0;
    UINT32 offset = 0;
    UINT32 unused3 = 0;
    UINT16 recordId = 0;
    UINT16 option = 0;
};

struct FanGetSetResponseHeader {
    ChannelInterfaceMessageHeader header = {.length = APML_HEADER_SIZE + APML_RESPONSE_BUFFER_SIZE};
    UINT32 errorCode = APML_SUCCESS;
    UINT32 unused1 = 0;
    UINT32 dataLength = 0;
    UINT64 unused2 = 0;
    UINT16 recordId = 0;
    UINT16 unused3 = 0;
};

struct APML_Request {
    FanGetSetRequestHeader header;
    UINT8 data[APML_REQUEST_BUFFER_SIZE] = {};
};

struct APML_Response {
    FanGetSetResponseHeader header;
    UINT8 data[APML_RESPONSE_BUFFER_SIZE] = {};
};
#pragma pack(pop)
static_assert(sizeof(FanGetSetRequestHeader) == APML_HEADER_SIZE);
static_assert(sizeof(FanGetSetResponseHeader) == APML_HEADER_SIZE);

/// One exchange, whatever the management processor answers.
class APML_Command : public Tavo_Command {
public:
    enum Operation : UINT32 {
        APML_OPERATION_PATCH_PLATDEF_DATA = 5,
        APML_OPERATION_DOWNLOAD_PLATDEF_RECORD = 6,
        APML_OPERATION_DOWNLOAD_PLATDEF_HEADER = 7,
        APML_OPERATION_DOWNLOAD_CHUNK_PLATDEF_DATA = 8
    };

    /// Sends the first 4000 bytes of the data, which must outlive the command.
    APML_Command(ChannelInterfaceMessenger& messenger, Operation operation, UINT16 recordId,
                 const ByteVector& data)
        : messenger(messenger), operation(operation), requestRecordId(recordId), data(data) {}

    EventStatus execute() override;
    UINT32 getErrorCode() override;
    virtual ByteVector getData();
    virtual UINT16 getRecordId();

private:
    ChannelInterfaceMessenger& messenger;
    Operation operation;
    UINT32 errorCode = 0;
    ByteVector responseData;
    UINT16 requestRecordId;
    UINT16 responseRecordId = 0;
    const ByteVector& data;
};

}  // namespace Tavo::SMIF
