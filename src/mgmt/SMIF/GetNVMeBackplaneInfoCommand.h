// The server's backplanes for NVMe drives.
#pragma once

#include "mgmt/SMIF/Exchange.h"

namespace Tavo::SMIF {

/// The last reply is read even when the management processor refused, unless it names more than 16
/// backplanes.
class GetNVMeBackplaneInfoCommand : public Tavo_Command {
public:
    struct NVMeBackplaneInfo {
        UINT8 firstByte = 0;
        UINT8 entryBytes[6] = {};
        std::string entryText;  // the identification, and a semicolon
    };
    typedef std::vector<NVMeBackplaneInfo> BackplaneInfoList;

    GetNVMeBackplaneInfoCommand(ChannelInterfaceMessenger& messenger,
                                const TimeOperationsPtr& timeOperations);
    EventStatus execute() override;
    UINT32 getErrorCode() override;
    virtual UINT32 getBackplaneCount();
    /// Throws std::logic_error when there are no backplanes, std::invalid_argument behind the last one.
    virtual NVMeBackplaneInfo getBackplaneInfo(std::size_t index);
    virtual BackplaneInfoList getBackplaneInfoList();

private:
    ChannelInterfaceMessenger& messenger;
    TimeOperationsPtr timeOperations;
    UINT32 errorCode = 0;
    BackplaneInfoList backplanes;
};

}  // namespace Tavo::SMIF
