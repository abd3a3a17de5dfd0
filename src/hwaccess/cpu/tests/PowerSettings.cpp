#include "hwaccess/cpu/tests/PowerSettings.h"

#include "datafiles/DecimalNumber.h"
#include "events/Evt.h"
#include "events/Msg.h"
#include "events/OperationGuard.h"

namespace cpu {

namespace {

typedef Tavo::ProcessorPowerRegulatorSetting Regulator;

ServerSetting makePowerRegulator(const boost::function<EventStatus(Regulator&)>& read,
                                 const boost::function<EventStatus(Regulator)>& write, unsigned int tries) {
    return {"power regulator", Msg::powerRegulatorStays,
            [read](std::string& value) {
                return explain(Evt::powerSettingNotRead + Msg::powerRegulator, [&](EventStatus& status) {
                    Regulator setting = Tavo::NoSetting;
                    status = read(setting);
                    // What has no name can't be written back.
                    if (!status.hasFailureEvents() && setting == Tavo::NoSetting)
                        status.append(Evt::didNotReceiveValidResponse);
                    value = nameOf(setting);
                });
            },
            [write](const std::string& value) {
                return explain(Evt::powerSettingNotChanged + Msg::powerRegulator,
                               [&](EventStatus& status) { status = write(Tavo::settingOf(value)); });
            },
            tries};
}

}  // namespace

EventStatus explain(const Event& event, const boost::function<void(EventStatus&)>& body) {
    const EventStatus status = guardOperation("cpu::explain()", body);
    if (!status.hasFailureEvents()) return status;
    EventStatus explained = event;
    explained.append(status);
    return explained;
}

ServerSetting powerCapOf(const Tavo::Tavo_OperationsPtr& operations) {
    return {"power cap", Msg::powerCapStays,
            [operations](std::string& value) {
                return explain(Evt::powerSettingNotRead + Msg::powerCap, [&](EventStatus& status) {
                    UINT32 watts = 0;
                    status = operations->getPowerCap(watts);
                    value = std::to_string(watts);
                });
            },
            [operations](const std::string& value) {
                return explain(Evt::powerSettingNotChanged + Msg::powerCap, [&](EventStatus& status) {
                    status = operations->setPowerCap(parseDecimalNumber<UINT32>(value));
                });
            }};
}

ServerSetting powerRegulatorOf(const Tavo::Tavo_OperationsPtr& operations) {
    // One try is enough: the operation itself goes on for 40 seconds.
    return makePowerRegulator(
        [operations](Regulator& setting) { return operations->getProcessorPowerRegulatorSetting(setting); },
        [operations](Regulator setting) { return operations->setProcessorPowerRegulatorSetting(setting); },
        1);
}

ServerSetting powerRegulatorOf(const Tavo::ProcessorPowerRegulatorSettingSetAndRestorePtr& guard) {
    return makePowerRegulator([guard](Regulator& setting) { return guard->read(setting); },
                              [guard](Regulator setting) { return guard->write(setting); }, 3);
}

EventStatus readLowestPowerCap(Tavo::Tavo_Operations& operations, UINT32& watts) {
    return explain(Evt::powerSettingNotRead + Msg::lowestPowerCap, [&](EventStatus& status) {
        status = operations.getMinPowerCap(watts);
        // Set, 0 would switch the cap off.
        if (!status.hasFailureEvents() && watts == 0) status.append(Evt::didNotReceiveValidResponse);
    });
}

EventStatus judgeUnderPowerCap(const EventStatus& verdict, const ServerSetting& powerCap,
                               OwedSettings& owedSettings) {
    if (!verdict.hasFailureEvents() || !owedSettings.ignoresChange(powerCap)) return verdict;
    EventStatus status = Evt::powerSettingNotChanged + Msg::powerCap;
    status.append(Evt::powerCapWithoutEffect);
    return status;
}

}  // namespace cpu
