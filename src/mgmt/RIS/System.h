#pragma once

#include <boost/shared_ptr.hpp>

#include <map>
#include <string>

#include "events/EventStatus.h"
#include "mgmt/DeviceInventory.h"
#include "mgmt/RIS/LibraryResource.h"
#include "mgmt/SensorDeviceRecord.h"
#include "mgmt/ServerRecords.h"

class Diagnostics;
class LedSystemManager;
class Memory;
class PowerSystemManager;
class StorageSystemManager;

/// The server as a whole, and the resources below it. Lists are emptied first unless it says "appended".
class System : LibraryResource {
public:
    System() = default;
    explicit System(boost::python::api::object session);

    // Empty handles for what couldn't be built.
    virtual boost::shared_ptr<PowerSystemManager> getPowerSystemManager();
    virtual boost::shared_ptr<LedSystemManager> getLedSystemManager();
    virtual boost::shared_ptr<Diagnostics> getDiagnostics();
    virtual boost::shared_ptr<Memory> getMemory();
    virtual boost::shared_ptr<StorageSystemManager> getStorageSystemManager();

    // Empty when the library refuses. An error without an answer of the library leaves the first three.
    virtual std::string getPowerSupplyRedunduncyMode();
    virtual std::string getServerName();
    virtual std::string getServerModel();
    virtual bool getReadSpdBytesEnabled();
    virtual bool setReadSpdBytesEnabled(bool enabled);

    virtual EventStatus getTemperatureSensors(IPMI::SensorDeviceRecords& sensors);
    /// Appended, and all sorted by the number in the fan's name.
    virtual EventStatus getFanSensorDeviceRecords(IPMI::SensorDeviceRecords& fans);
    /// Appended.
    virtual EventStatus getDeviceCollection(DeviceInventoryList& devices);
    virtual EventStatus getInnovationEngineVersion(std::string& version);
    virtual EventStatus getFirmwareList(FirmwareRecords& firmware);
    /// What the library doesn't tell stays as it is.
    virtual EventStatus getHealthStatus(HealthStatus& health);
    virtual EventStatus getUsbPortList(UsbPortRecords& ports);
    virtual EventStatus detectExpander(ExpanderDeviceRecords& expanders);
    virtual std::string getUuid();
    /// "Not Present" unless the library says otherwise.
    virtual EventStatus getIntrusionSensor(std::string& state);
    /// By the fan's number; added to what is there.
    virtual EventStatus getFansRotorCount(std::map<int, int>& rotorCounts);
    virtual EventStatus getNVMeBackplanePicList(BackplanePICList& controllers);

    virtual ~System() {}

private:
    boost::shared_ptr<PowerSystemManager> power;
    boost::shared_ptr<LedSystemManager> indicatorLED;
    boost::shared_ptr<Diagnostics> healthLED;
    boost::shared_ptr<Memory> memory;
    boost::shared_ptr<StorageSystemManager> storage;
};
