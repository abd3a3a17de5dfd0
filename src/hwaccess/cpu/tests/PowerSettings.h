// What the management processor decides about power, as tests read and change it.
#pragma once

#include "hwaccess/cpu/tests/OwedSettings.h"
#include "mgmt/Tavo_Operations.h"

namespace cpu {

/// In watts; 0 is none.
ServerSetting powerCapOf(const Tavo::Tavo_OperationsPtr& operations);
/// By the names of the settings.
ServerSetting powerRegulatorOf(const Tavo::Tavo_OperationsPtr& operations);
/// The same on the guard's road, which needs no session of the management library.
ServerSetting powerRegulatorOf(const Tavo::ProcessorPowerRegulatorSettingSetAndRestorePtr& guard);

/// The lowest cap that the server takes.
EventStatus readLowestPowerCap(Tavo::Tavo_Operations& operations, UINT32& watts);

}  // namespace cpu
