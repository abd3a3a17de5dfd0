#include "mgmt/SMIF/GetNVMeBackplaneInfoCommand.h"

#include <algorithm>

#include "events/Errors.h"
#include "foundation/Debugger.h"

namespace Tavo::SMIF {

namespace {

constexpr std::size_t MAX_BP_INFO_COUNT = 16;

struct GetNVMeBackplaneInfoRequest {
    ChannelInterfaceMessageHeader header = makeHeader<GetNVMeBackplaneInfoRequest>(0x12A);
};

struct BackplaneInfo {
    UINT8 firstByte = 0;
    UINT8 entryBytes[6] = {};
    UINT8 unused = 0;
    char backplaneID[16] = {};
    UINT8 reserved[64] = {};
};
static_assert(sizeof(BackplaneInfo) == 88);

struct GetNVMeBackplaneInfoResponse {
    ChannelInterfaceMessageHeader header;
    UINT32 errorCode = 0;
    UINT32 backplaneCount = 0;
    BackplaneInfo backplanes[MAX_BP_INFO_COUNT];
};
static_assert(sizeof(GetNVMeBackplaneInfoResponse) == 1424);

}  // namespace

GetNVMeBackplaneInfoCommand::GetNVMeBackplaneInfoCommand(ChannelInterfaceMessenger& messenger,
                                                         const TimeOperationsPtr& timeOperations)
    : messenger(messenger), timeOperations(timeOperations) {
    if (!timeOperations)
        throw err::SoftwareInvalidArgument("GetNVMeBackplaneInfoCommand", "NULL pointer", "timeOperationsPtr",
                                           "NULL");
}

EventStatus GetNVMeBackplaneInfoCommand::execute() {
    constexpr char SIGNATURE[] = "virtual EventStatus Tavo::SMIF::GetNVMeBackplaneInfoCommand::execute()";
    dbg::info(1) << ">>>> GetNVMeBackplaneInfoCommand::execute()" << std::endl;
    valid = false;
    GetNVMeBackplaneInfoRequest request;
    GetNVMeBackplaneInfoResponse response;
    const EventStatus status = exchange(SIGNATURE, messenger, request, response, pausing(*timeOperations));
    logSequences(SIGNATURE, WrappingByteBuffer(request), WrappingByteBuffer(response));

    errorCode = response.errorCode;
    backplanes.clear();
    valid = response.backplaneCount <= MAX_BP_INFO_COUNT;
    for (UINT32 i = 0; valid && i < response.backplaneCount; ++i) {
        const BackplaneInfo& entry = response.backplanes[i];
        NVMeBackplaneInfo backplane;
        backplane.firstByte = entry.firstByte;
        std::copy(std::begin(entry.entryBytes), std::end(entry.entryBytes), backplane.entryBytes);
        backplane.entryText = readText(entry.backplaneID) + ";";
        backplanes.push_back(backplane);
    }
    dbg::info(1) << "<<<< GetNVMeBackplaneInfoCommand::execute()" << std::endl;
    return status;
}

UINT32 GetNVMeBackplaneInfoCommand::getErrorCode() {
    checkValid("virtual UINT32 Tavo::SMIF::GetNVMeBackplaneInfoCommand::getErrorCode()");
    return errorCode;
}

UINT32 GetNVMeBackplaneInfoCommand::getBackplaneCount() {
    checkValid("virtual UINT32 Tavo::SMIF::GetNVMeBackplaneInfoCommand::getBackplaneCount()");
    return static_cast<UINT32>(backplanes.size());
}

GetNVMeBackplaneInfoCommand::NVMeBackplaneInfo GetNVMeBackplaneInfoCommand::getBackplaneInfo(
    std::size_t index) {
    checkValid(
        "virtual Tavo::SMIF::GetNVMeBackplaneInfoCommand::NVMeBackplaneInfo "
        "Tavo::SMIF::GetNVMeBackplaneInfoCommand::getBackplaneInfo(std::size_t)");
    if (backplanes.empty()) throw std::logic_error("Invalid backplane index specified, 0 backplanes found.");
    if (index < backplanes.size()) return backplanes[index];
    throw std::invalid_argument("Invalid backplane index specified: " + std::to_string(index) +
                                ", index must be in the range of 0-" + std::to_string(backplanes.size() - 1) +
                                "\n");
}

GetNVMeBackplaneInfoCommand::BackplaneInfoList GetNVMeBackplaneInfoCommand::getBackplaneInfoList() {
    checkValid(
        "virtual Tavo::SMIF::GetNVMeBackplaneInfoCommand::BackplaneInfoList "
        "Tavo::SMIF::GetNVMeBackplaneInfoCommand::getBackplaneInfoList()");
    return backplanes;
}

}  // namespace Tavo::SMIF
