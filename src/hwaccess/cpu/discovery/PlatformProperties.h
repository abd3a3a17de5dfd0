// What processors report about the server they are in.
#pragma once

#include "events/UserMessageStringifier.h"
#include "hwaccess/cpu/discovery/DevicePropertyOperation.h"
#include "smbios/SMBIOS_TableOperations.h"

namespace cpu {

/// A server whose table has no system identifier is one.
class IsPexa100_PropertyOperation : public DevicePropertyOperation {
public:
    IsPexa100_PropertyOperation(SMBIOS_TableOperations& smbiosTableOperations,
                                UserMessageStringifier& stringifier)
        : smbiosTableOperations(smbiosTableOperations), stringifier(stringifier) {}
    Property getProperty() override;

private:
    SMBIOS_TableOperations& smbiosTableOperations;
    UserMessageStringifier& stringifier;
};

/// No server supports it yet.
class PowerCappingSupportedPropertyOperation : public DevicePropertyOperation {
public:
    PowerCappingSupportedPropertyOperation();
    ~PowerCappingSupportedPropertyOperation() override;
    Property getProperty() override;
};

}  // namespace cpu
