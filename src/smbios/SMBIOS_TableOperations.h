// Answers questions about the server as a whole from its SMBIOS table.
#pragma once

#include <boost/function.hpp>
#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include <map>
#include <string>
#include <vector>

#include "smbios/SMBIOS_Operations.h"
#include "smbios/SMBIOS_OperationsFactory.h"

class Extension_Board_Inventory_Record_Information;
class SystemPowerSupplyAdditionalInformation;

/// Handles are the 16-bit values of structure handles. Output arguments change only when there is an answer.
/// The first question reads the table and throws when it can't.
class SMBIOS_TableOperations : boost::noncopyable {
public:
    SMBIOS_TableOperations();
    explicit SMBIOS_TableOperations(const boost::shared_ptr<SMBIOS_OperationsFactory>& factory);
    virtual ~SMBIOS_TableOperations() {}

    /// At most the last four characters, without leading zeros.
    virtual std::string getServerSystemId();

    /// 0 for a supply without a handle; throws std::out_of_range for a bay that the server doesn't have.
    virtual UINT16 getPowerSupplyHandle(UINT8 bay);
    /// Where the supply's inventory data is on the I2C buses.
    virtual bool getPowerSupplyBusAndAddress(UINT16 handle, UINT8& bus, UINT8& address);
    virtual bool getPowerSupplyRevisionLevel(UINT16 handle, std::string& revision);
    virtual bool getPowerSupplyManufacturerName(UINT16 handle, std::string& name);

    virtual std::string getProductName();
    /// The key of the server's entries in the system configuration file.
    virtual std::string getSysConfigKey();

    /// Appends the handles of the energy packs.
    virtual void getTorvelHandles(std::vector<UINT16>& handles);
    // The I2C bus of an energy pack, and the addresses of its controller and its inventory data; 0 for none.
    virtual UINT8 getBusNumber(UINT16 handle);
    virtual UINT8 getuCAddress(UINT16 handle);
    virtual UINT8 getFRUAddress(UINT16 handle);

    /// The current usage of each slot, by its designation.
    virtual std::map<std::string, UINT8> getSystemSlots();
    virtual boost::shared_ptr<SMBIOS_Table> getSMBIOS_TablePtr();

    // The server's generation. All but the first write what they found to the standard output.
    virtual bool isAnyVelk9PlatformViaSmbios();
    virtual bool isOnlyVelk10PlatformViaSmbios();
    virtual bool isOnlyVelk10PlusPlatformViaSmbios();
    virtual bool isAnyVelk10PlatformViaSmbios();
    virtual bool isAnyVelk11PlatformViaSmbios();

    /// Where the drive with a serial number is. A location of an unknown form sets `location` alone.
    virtual void getDriveLocatorString(std::string serial, std::string& location, std::string& enclosure,
                                       std::string& bay);
    virtual bool getMotherBoardSerialNumber(std::string& serial);
    virtual std::vector<Extension_Board_Inventory_Record_Information>
    getExtension_Board_Inventory_Record_Information();

private:
    /// Shows the supply's records until one is accepted.
    bool findPowerSupplyRecord(
        UINT16 handle, const boost::function<bool(const SystemPowerSupplyAdditionalInformation&)>& accept);

    SMBIOS_OperationsPtr operations;
};
