// What names the server: its product name and the identifier of its model.
#pragma once

#include <string>

#include "events/EventStatus.h"
#include "smbios/SMBIOS_Operations.h"

/// The statuses begin with the events of the table. A text that the table lacks stays as it was.
class SystemConfigurationOperations {
public:
    explicit SystemConfigurationOperations(const SMBIOS_OperationsPtr& smbiosOperations)
        : smbiosOperations(smbiosOperations) {}

    EventStatus getProductName(std::string& name) const;
    /// The last four characters of the identifier: the key of the server in the system configuration file.
    EventStatus getSystemId(std::string& id) const;

private:
    SMBIOS_OperationsPtr smbiosOperations;
};
