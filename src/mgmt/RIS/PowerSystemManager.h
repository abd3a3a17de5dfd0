#pragma once

#include <map>
#include <string>

#include "events/EventStatus.h"
#include "foundation/Types.h"
#include "mgmt/PowerSupply.h"
#include "mgmt/RIS/LibraryResource.h"

/// Power cap, processor power regulator, power PIC and power supplies. Outputs are written on success only.
class PowerSystemManager : LibraryResource {
public:
    PowerSystemManager() = default;
    explicit PowerSystemManager(boost::python::api::object system);
    virtual ~PowerSystemManager() {}

    virtual bool getPowerCap(UINT32& watts);
    /// Takes effect when all data are committed.
    virtual bool setPowerCap(int watts);
    /// "OSControl", "Min", "Dynamic" or "Max".
    virtual bool getPowerRegulatorMode(std::string& mode);
    virtual bool setPowerRegulatorMode(std::string mode);
    virtual std::string getPowerPicFirmware();
    virtual std::string getPowerPicType();
    virtual EventStatus getPowerSupplies(powercooling::PowerSupplies& supplies);
    virtual bool getSystemMaintenanceSwitches(std::map<std::string, std::string>& switches);

private:
    std::string serverModel;
};
