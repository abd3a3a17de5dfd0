// What the management processor decides about power, as tests read and change it.
#pragma once

#include "hwaccess/cpu/tests/OwedSettings.h"
#include "mgmt/Tavo_Operations.h"

namespace cpu {

/// Runs the body. In front of its failure comes the event, which tells what couldn't be done, and what must
/// be installed and answer for it.
EventStatus explain(const Event& event, const boost::function<void(EventStatus&)>& body);

/// In watts; 0 is none.
ServerSetting powerCapOf(const Tavo::Tavo_OperationsPtr& operations);
/// By the names of the settings.
ServerSetting powerRegulatorOf(const Tavo::Tavo_OperationsPtr& operations);
/// The same on the guard's road, which needs no session of the management library.
ServerSetting powerRegulatorOf(const Tavo::ProcessorPowerRegulatorSettingSetAndRestorePtr& guard);

/// The lowest cap that the server takes, never 0.
EventStatus readLowestPowerCap(Tavo::Tavo_Operations& operations, UINT32& watts);
/// The verdict on processors under a cap. If it fails and the cap was never in force, that is told instead.
EventStatus judgeUnderPowerCap(const EventStatus& verdict, const ServerSetting& powerCap,
                               OwedSettings& owedSettings);

}  // namespace cpu
