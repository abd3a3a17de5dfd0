// How tests save and set what the management processor decides about power.
#pragma once

#include "events/Evt.h"
#include "hwaccess/cpu/tests/ServerSettings.h"
#include "mgmt/Tavo_Operations.h"

namespace cpu {

typedef SavedSetting<Tavo::ProcessorPowerRegulatorSetting> SavedPowerRegulatorSetting;

/// A setting that has no name can't be written back: it counts as not read.
inline SavedPowerRegulatorSetting::Read readerOfPowerRegulator(const Tavo::Tavo_OperationsPtr& operations) {
    return [operations](Tavo::ProcessorPowerRegulatorSetting& setting) {
        setting = Tavo::NoSetting;
        EventStatus status = operations->getProcessorPowerRegulatorSetting(setting);
        if (!status.hasFailureEvents() && setting == Tavo::NoSetting)
            status.append(Evt::risInterfaceException);
        return status;
    };
}

inline SavedPowerRegulatorSetting::Write writerOfPowerRegulator(const Tavo::Tavo_OperationsPtr& operations) {
    return [operations](Tavo::ProcessorPowerRegulatorSetting setting) {
        return operations->setProcessorPowerRegulatorSetting(setting);
    };
}

inline SavedSetting<UINT32>::Read readerOfPowerCap(const Tavo::Tavo_OperationsPtr& operations) {
    return [operations](UINT32& watts) { return operations->getPowerCap(watts); };
}

inline SavedSetting<UINT32>::Write writerOfPowerCap(const Tavo::Tavo_OperationsPtr& operations) {
    return [operations](UINT32 watts) { return operations->setPowerCap(watts); };
}

}  // namespace cpu
