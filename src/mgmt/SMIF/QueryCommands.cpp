#include "mgmt/SMIF/QueryCommands.h"

#include "foundation/Debugger.h"
#include "foundation/Utility.h"

namespace Tavo::SMIF {

namespace {

#pragma pack(push, 1)
struct GetTAVO_EventLogRequest {
    ChannelInterfaceMessageHeader header = makeHeader<GetTAVO_EventLogRequest>(0x0F);
    UINT8 unused[6] = {};
};
struct GetTAVO_EventLogResponse {
    ChannelInterfaceMessageHeader header;
    UINT32 errorCode = 0;
    UINT16 entryCount = 0;
    UINT8 unused1[6] = {};
    UINT32 latestEntryTime = 0;
    UINT8 unused2[21592] = {};
};

struct FlashCommandRequest {
    ChannelInterfaceMessageHeader header = makeHeader<FlashCommandRequest>(0x50);
    UINT32 function = 0;
};
struct FlashCommandResponse {
    ChannelInterfaceMessageHeader header;
    UINT32 errorCode = 0;
    UINT8 unused1[86] = {};
    UINT8 cpldVersion = 0;
    UINT8 unused2[90] = {};
};

struct GetPowerPicRequest {
    ChannelInterfaceMessageHeader header = makeHeader<GetPowerPicRequest>(0x126);
};
struct GetPowerPicResponse {
    ChannelInterfaceMessageHeader header;
    UINT32 errorCode = 0;
    UINT16 firmwareVersion = 0;  // from the highest bit on: 4 bits major, 4 minor, 8 build
    UINT16 picType = 0;
    UINT8 unused[118] = {};
};
#pragma pack(pop)
static_assert(sizeof(GetTAVO_EventLogRequest) == 14 && sizeof(GetTAVO_EventLogResponse) == 21616);
static_assert(sizeof(FlashCommandRequest) == 12 && sizeof(FlashCommandResponse) == 189);
static_assert(sizeof(GetPowerPicResponse) == 134);

template <typename Request, typename Response>
EventStatus exchangeAndDump(const char* signature, ChannelInterfaceMessenger& messenger, Request& request,
                            Response& response, const TimeOperations& timeOperations) {
    const EventStatus status = exchange(signature, messenger, request, response, pausing(timeOperations));
    if (response.errorCode == 0) dumpPackets(WrappingByteBuffer(request), WrappingByteBuffer(response));
    return status;
}

}  // namespace

EventStatus GetTAVO_EventLogCommand::execute() {
    valid = false;
    GetTAVO_EventLogRequest request;
    GetTAVO_EventLogResponse response;
    const EventStatus status =
        exchangeAndDump("virtual EventStatus Tavo::SMIF::GetTAVO_EventLogCommand::execute()", messenger,
                        request, response, *timeOperations);
    if (response.errorCode == 0) {
        errorCode = 0;
        entryCount = response.entryCount;
        latestEntryTime = response.latestEntryTime;
    }
    valid = true;
    return status;
}

UINT32 GetTAVO_EventLogCommand::getErrorCode() {
    checkValid("virtual UINT32 Tavo::SMIF::GetTAVO_EventLogCommand::getErrorCode()");
    return errorCode;
}

UINT16 GetTAVO_EventLogCommand::getTotalNumberOfEntriesInEventLog() {
    checkValid("virtual UINT16 Tavo::SMIF::GetTAVO_EventLogCommand::getTotalNumberOfEntriesInEventLog()");
    return entryCount;
}

UINT32 GetTAVO_EventLogCommand::getEventDateAndTimeOfLatestLogEntry() {
    checkValid("virtual UINT32 Tavo::SMIF::GetTAVO_EventLogCommand::getEventDateAndTimeOfLatestLogEntry()");
    return latestEntryTime;
}

EventStatus FlashCommand::execute() {
    valid = false;
    FlashCommandRequest request;
    request.function = function;
    FlashCommandResponse response;
    const EventStatus status = exchangeAndDump("virtual EventStatus Tavo::SMIF::FlashCommand::execute()",
                                               messenger, request, response, *timeOperations);
    errorCode = response.errorCode;
    cpldVersion = response.cpldVersion;
    valid = errorCode == 0;
    return status;
}

UINT32 FlashCommand::getErrorCode() {
    checkValid("virtual UINT32 Tavo::SMIF::FlashCommand::getErrorCode()");
    return errorCode;
}

UINT8 FlashCommand::getTAVO_CPLD_Version() {
    checkValid("virtual UINT8 Tavo::SMIF::FlashCommand::getTAVO_CPLD_Version()");
    return cpldVersion;
}

EventStatus GetPowerPicInfoCommand::execute() {
    constexpr char SIGNATURE[] = "virtual EventStatus Tavo::SMIF::GetPowerPicInfoCommand::execute()";
    valid = false;
    GetPowerPicRequest request;
    GetPowerPicResponse response;
    const auto keepReply = [&](EventStatus&) {
        errorCode = response.errorCode;
        const UINT16 version = response.firmwareVersion;
        picType = response.picType;
        firmwareVersion =
            Utility::formatText("%1%.%2%.%3%", version >> 12, version >> 8 & 0x0F, version & 0xFF);
        logSequences(SIGNATURE, WrappingByteBuffer(request), WrappingByteBuffer(response));
        dbg::info(2) << "  response.firmwareVersion = " << version << std::endl;
        dbg::info(2) << "  PIC Firmware Version: " << firmwareVersion << std::endl;
        dbg::info(2) << "  response.picType = " << picType << std::endl;
    };
    const EventStatus status =
        exchange(SIGNATURE, messenger, request, response,
                 {.exchanges = 5, .isFailure = true, .neededLength = offsetof(GetPowerPicResponse, unused)},
                 keepReply);
    valid = true;
    return status;
}

UINT32 GetPowerPicInfoCommand::getErrorCode() {
    checkValid("virtual UINT32 Tavo::SMIF::GetPowerPicInfoCommand::getErrorCode()");
    return errorCode;
}

std::string GetPowerPicInfoCommand::getFirmwareVersion() {
    checkValid("virtual std::__cxx11::string Tavo::SMIF::GetPowerPicInfoCommand::getFirmwareVersion()");
    return firmwareVersion;
}

std::string GetPowerPicInfoCommand::getPowerPicType() {
    checkValid("virtual std::__cxx11::string Tavo::SMIF::GetPowerPicInfoCommand::getPowerPicType()");
    switch (picType) {
        case 0:
            return "Bellweth";
        case 1:
            return "Tamsin";
        case 3:
            return "Muldew";
        case 4:
            return "Orrin";
        case 5:
            return "Hasby";
        case 26:
            return "Dunlow";
        default:
            return Utility::formatText("Unknown: %1%", picType);
    }
}

}  // namespace Tavo::SMIF
