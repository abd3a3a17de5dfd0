// The server's power consumption, its cap, and how its processors save power.
#pragma once

#include "foundation/Utility.h"
#include "mgmt/ProcessorPowerRegulatorSetting.h"
#include "mgmt/QAVEX/ScriptCommand.h"

namespace Tavo::QAVEX {

// Power is in watts. Getters throw before a successful `execute`, but for those of the readings.

class GetPowerReadingsCommand : public ScriptCommand {
public:
    explicit GetPowerReadingsCommand(QAVEX_Transport& transport)
        : ScriptCommand(transport, {"read", "GET_POWER_READINGS"}) {}
    virtual UINT32 getMinPowerReading() { return minPowerReading; }
    virtual UINT32 getMaxPowerReading() { return maxPowerReading; }
    virtual UINT32 getPresentPowerReading() { return presentPowerReading; }

private:
    void readReply(const XML_ElementPtr& reply, EventStatus& status) override;

    UINT32 presentPowerReading = 0;
    UINT32 maxPowerReading = 0;
    UINT32 minPowerReading = 0;
};

/// Reads one number.
class ReadWattsCommand : public ScriptCommand {
protected:
    /// Whether the number may stand between blanks and quotes, and whether the word "OFF" may take its place.
    enum Form { BARE, PADDED, PADDED_OR_OFF };

    ReadWattsCommand(QAVEX_Transport& transport, const char* name, const char* path, Form form)
        : ScriptCommand(transport, {"read", name}), path(path), form(form) {}
    UINT32 getWatts(const char* getter) const;

private:
    void readReply(const XML_ElementPtr& reply, EventStatus& status) override;

    const char* const path;
    const Form form;
    UINT32 watts = 0;
};

class GetPowerRegulatorCapabilitiesCommand : public ReadWattsCommand {
public:
    explicit GetPowerRegulatorCapabilitiesCommand(QAVEX_Transport& transport)
        : ReadWattsCommand(transport, "GET_PWREG_CAPABILITIES", "GET_PWREG_CAPABILITIES/IDLEMAXPWR", BARE) {}
    virtual UINT32 getIdleMaxPowerValue();
};

class GetMinPowerCapCommand : public ReadWattsCommand {
public:
    explicit GetMinPowerCapCommand(QAVEX_Transport& transport)
        : ReadWattsCommand(transport, "GET_MIN_POWER_CAP", "GET_MIN_POWER_CAP/MIN_POWER_CAP", PADDED) {}
    virtual UINT32 getMinPowerCapValue();
};

class GetPowerCapCommand : public ReadWattsCommand {
public:
    explicit GetPowerCapCommand(QAVEX_Transport& transport)
        : ReadWattsCommand(transport, "GET_POWER_CAP", "GET_POWER_CAP/POWER_CAP", PADDED_OR_OFF) {}
    /// 0 when the cap is off, which `execute` also reports as information.
    virtual UINT32 getPowerCapValue();
};

class SetPowerCapCommand : public ScriptCommand {
public:
    SetPowerCapCommand(QAVEX_Transport& transport, UINT32 powerCap)
        : ScriptCommand(transport, {.mode = "write",
                                    .name = "SET_POWER_CAP",
                                    .attribute = "POWER_CAP",
                                    .value = Utility::stringify(powerCap)}) {}
};

class GetHostPowerSaverCommand : public ScriptCommand {
public:
    explicit GetHostPowerSaverCommand(QAVEX_Transport& transport)
        : ScriptCommand(transport, {"read", "GET_HOST_POWER_SAVER_STATUS", "GET_HOST_POWER_SAVER"}) {}
    /// NoSetting for a word that isn't known.
    virtual ProcessorPowerRegulatorSetting getProcessorPowerRegulatorSetting();

private:
    void readReply(const XML_ElementPtr& reply, EventStatus& status) override;

    ProcessorPowerRegulatorSetting setting = NoSetting;
};

class SetHostPowerSaverCommand : public ScriptCommand {
public:
    SetHostPowerSaverCommand(QAVEX_Transport& transport, ProcessorPowerRegulatorSetting setting)
        : ScriptCommand(transport, {.mode = "write",
                                    .name = "SET_HOST_POWER_SAVER",
                                    .attribute = "HOST_POWER_SAVER",
                                    .value = Utility::stringify(static_cast<int>(setting))}) {}
};

/// The microcontroller that watches the host's power.
class GetHostPWRMicroVerCommand : public ScriptCommand {
public:
    explicit GetHostPWRMicroVerCommand(QAVEX_Transport& transport)
        : ScriptCommand(transport, {"read", "GET_HOST_PWR_MICRO_VER"}) {}
    /// False when the server has told none.
    virtual bool getVersion(std::string& version);

private:
    void readReply(const XML_ElementPtr& reply, EventStatus& status) override;

    std::string version;
};

}  // namespace Tavo::QAVEX
