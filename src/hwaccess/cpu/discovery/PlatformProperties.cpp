/*
 * Supplies two server-wide properties. One asks the SMBIOS table for the system identifier inside
 * a guard and words the result through the stringifier; the other reads nothing, returns a fixed
 * text and logs its construction, its use and its destruction.
 */
#include "hwaccess/cpu/discovery/PlatformProperties.h"

#include "events/Msg.h"
#include "events/OperationGuard.h"
#include "foundation/Debugger.h"
#include "model/DevicePropertyNames.h"

namespace cpu {

Property IsPexa100_PropertyOperation::getProperty() {
    // Set before the guarded read, so the answer is yes only after an identifier was read and
    // found empty.
    bool isPexa100 = false;
    // A table that can't be read is no event of this property.
    guardOperation("virtual Property cpu::IsPexa100_PropertyOperation::getProperty()",
                   [&](EventStatus&) { isPexa100 = smbiosTableOperations.getServerSystemId().empty(); });
    return Property(DevicePropertyNames::IS_Pexa100, stringifier.getString(isPexa100 ? Msg::yes : Msg::no));
}

PowerCappingSupportedPropertyOperation::PowerCappingSupportedPropertyOperation() {
    dbg::info(0) << "PowerCappingSupportedPropertyOperation instance has been created." << std::endl;
}

PowerCappingSupportedPropertyOperation::~PowerCappingSupportedPropertyOperation() {
    dbg::info(0) << "PowerCappingSupportedPropertyOperation instance has been destroyed." << std::endl;
}

Property PowerCappingSupportedPropertyOperation::getProperty() {
    dbg::info(0) << "Power Capping is NOT SUPPORTED on Velk10 for now" << std::endl;
    return Property(DevicePropertyNames::SUPPORTS_POWER_CAPPING, "No");
}

}  // namespace cpu
