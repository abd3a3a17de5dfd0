// Everything that the server's management processor is asked and told.
//
// Each group of operations below has a source file in mgmt/operations/. Where an operation knows two roads,
// it takes the second only after the management library has refused.
//
// The component's own commands reach 11 of them: isPexa100, getProchotReasons without arguments, the counters
// of PowerPIC.cpp, getMinPowerCap, getPowerCap and setPowerCap, and of PowerRegulator.cpp all but the guard
// that changes the setting at once. The others are the interface that the suite asks for.
#pragma once

#include <boost/shared_ptr.hpp>

#include <map>
#include <string>
#include <vector>

#include "events/EventStatus.h"
#include "mgmt/AuxiliaryPLUNA_CardRecord.h"
#include "mgmt/DeviceInventory.h"
#include "mgmt/Event.h"
#include "mgmt/FRU/FRU_Factory.h"
#include "mgmt/FanPerformanceModeSettings.h"
#include "mgmt/InternalHealthLED_DeviceRecord.h"
#include "mgmt/NetworkAdapter.h"
#include "mgmt/PowerSupply.h"
#include "mgmt/ProcessorPowerRegulatorSettingSetAndRestore.h"
#include "mgmt/SMIF/ConfigurationCommands.h"
#include "mgmt/SMIF/GetNVMeBackplaneInfoCommand.h"
#include "mgmt/SMIF/MaintenanceCommands.h"
#include "mgmt/SMIF/UlvexCommands.h"
#include "mgmt/StorageRecords.h"
#include "mgmt/Tavo_VersionGetter.h"
#include "os/TimeOperations.h"
#include "os/pci/PCI_Operations.h"

class LedSystemManager;
class NetworkTavo_Manager;
class PowerSystemManager;
class RISManager;
class SMBIOS_TableOperations;
class SysConfFileReader;
class System;
class Tavo_Manager;

namespace Tavo {

/// After a failure, output arguments may have changed. Lists are appended to, as far as they can be read;
/// bytes are replaced.
class Tavo_Operations {
public:
    /// Without a library session, a new one is opened unless that is unwanted.
    Tavo_Operations(const CommandFactoryPtr& commandFactory, const PCI_OperationsPtr& pciOperations,
                    const TimeOperationsPtr& timeOperations, const boost::shared_ptr<RISManager>& risManager,
                    const boost::shared_ptr<FanPerformanceModeSettings>& fanPerformanceModeSettings,
                    const boost::shared_ptr<SysConfFileReader>& sysConfFileReader,
                    const boost::shared_ptr<SMBIOS_TableOperations>& smbiosTableOperations,
                    bool withoutRISManager);
    /// Never uses the management library.
    Tavo_Operations(const CommandFactoryPtr& commandFactory, const PCI_OperationsPtr& pciOperations,
                    const TimeOperationsPtr& timeOperations,
                    const boost::shared_ptr<FanPerformanceModeSettings>& fanPerformanceModeSettings,
                    const boost::shared_ptr<SysConfFileReader>& sysConfFileReader,
                    const boost::shared_ptr<SMBIOS_TableOperations>& smbiosTableOperations,
                    bool withoutRISManager);
    virtual ~Tavo_Operations();

    // PowerCaps.cpp: watts. A cap of 0 is none. Both cap operations throw what the library's session throws.
    virtual EventStatus getSystemPowerReadings(UINT32& reading);
    virtual EventStatus getMinPowerReading(UINT32& reading);
    virtual EventStatus getMaxPowerReading(UINT32& reading);
    virtual EventStatus getMinPowerCap(UINT32& minimumCap);
    virtual EventStatus getPowerCap(UINT32& cap);
    virtual EventStatus setPowerCap(UINT32 cap);

    // PowerRegulator.cpp: setting waits until the new setting is read back, 40 seconds at most.
    virtual EventStatus getProcessorPowerRegulatorSetting(ProcessorPowerRegulatorSetting& setting);
    virtual EventStatus setProcessorPowerRegulatorSetting(ProcessorPowerRegulatorSetting setting);
    virtual ProcessorPowerRegulatorSettingSetAndRestorePtr
    createProcessorPowerRegulatorSettingSetAndRestore();
    virtual ProcessorPowerRegulatorSettingSetAndRestorePtr createProcessorPowerRegulatorSettingSetAndRestore(
        ProcessorPowerRegulatorSetting setting);

    // PowerPIC.cpp: counters of the system board's power controller.
    virtual EventStatus getAveragePowerCount(UINT16& count);
    virtual EventStatus getAveragePowerCapDutyCycleMSW(UINT16& msw);
    virtual EventStatus getAveragePowerCapDutyCycleLSW(UINT16& lsw);

    // I2C.cpp: devices behind the management processor.
    /// Appends what the device holds from the offset on, which moves along. Offsets have one byte or two.
    template <typename OffsetType>
    EventStatus readI2C_Data(UINT8 bus, UINT16 address, OffsetType& offset, UINT16 length, bool noRetry,
                             ByteVector& data);

    // StatusQueries.cpp: the management processor itself.
    virtual EventStatus isRemoteConsoleInUse(bool& isInUse);
    virtual EventStatus isRemoteConnectionEstablished(bool& isEstablished);
    /// Whether the server has the older Pexa100 board instead; false when that can't be told.
    virtual EventStatus isPexa100(bool& isPexa100);
    /// The version is the caller's when no management processor is found; the identifiers stay for the fifth
    /// generation and later.
    virtual EventStatus getTavo_Type(Tavo_Version& version, UINT16& vendorID, UINT16& deviceID,
                                     UINT16& subVendorID, UINT16& subSystemID);
    virtual EventStatus getTavo_Type_SMIF(Tavo_Version& version);
    virtual EventStatus isAPML_Supported(bool& isSupported);
    /// Of the serial command line.
    virtual EventStatus setBaudRate(const SMIF::SerialSpeed& speed);

    // Halvern.cpp: the chip behind the management processor.
    virtual void handleHalvernTransactionError(UINT32 code, EventStatus& status);
    virtual EventStatus getFanRotorCount(UINT32 fanIndex, UINT32& rotorCount);

    // IO_Bits.cpp: single bytes of inputs, outputs and registers. Refused reads are information events: the
    // value stays, or is 0 for a register.
    virtual EventStatus readMEMID_ByteAt(UINT32 index, UINT8& value);
    virtual EventStatus readGPI_ByteAt(UINT32 index, UINT8& value);
    virtual EventStatus readGPO_ByteAt(UINT32 index, UINT8& value);
    virtual EventStatus writeGPO_ByteAt(UINT32 index, UINT8 value);
    virtual EventStatus readRegisterByteAt(UINT32 operation, UINT32 index, UINT8& value);
    virtual EventStatus writeRegisterByteAt(UINT32 operation, UINT32 index, UINT8 value);

    // ProchotReasons.cpp: why the processors are throttled, a failure event for each reason.
    virtual EventStatus getProchotReasons();
    virtual EventStatus getProchotReasons(bool& isAsserted, std::vector<std::string>& reasons);
    virtual EventStatus getThrottledNodes(std::vector<std::string>& nodes);

    // ValueQueries.cpp: single values, as the management processor has them.
    // The management processor's status; the Crandel operations tell what failed in its self-test.
    virtual EventStatus getMaxUsers(UINT32& value);
    virtual EventStatus getTAVO_RemoteConnection(bool& value);
    virtual EventStatus getTAVO_LoginThreshold(bool& value);
    virtual EventStatus getCrandelPostNVRAM_WR(bool& value);
    virtual EventStatus getCrandelPostNIC(bool& value);
    virtual EventStatus getCrandelPostCPLD(bool& value);
    virtual EventStatus getCrandelPostSRAM(bool& value);
    virtual EventStatus getCrandelPostEEPROM(bool& value);
    virtual EventStatus getCrandelPostI2C(bool& value);
    virtual EventStatus getCrandelPostBootBlock(bool& value);
    virtual EventStatus getCrandelPostThread(bool& value);
    virtual EventStatus getCrandelPostRack(bool& value);
    virtual EventStatus getCrandelPost(UINT32& value);
    // The event log.
    virtual EventStatus getTotalLogEvents(UINT16& value);
    virtual EventStatus getLatestLogEntry(UINT32& value);
    // The network interface.
    virtual EventStatus getNIC_ProductName(std::string& name);
    virtual EventStatus getNIC_Option(bool& value);
    virtual EventStatus getDHCP_Option(bool& value);
    virtual EventStatus getAutoSelectOption(bool& value);
    virtual EventStatus getForce10MB_Option(bool& value);
    virtual EventStatus getForceHalfDuplexOption(bool& value);
    virtual EventStatus getNIC_Condition(UINT8& value);
    virtual EventStatus getIP_Address(std::string& value);
    virtual EventStatus getSubnetMask(std::string& value);
    virtual EventStatus getGatewayIP(std::string& value);
    virtual EventStatus getDNS_ServerIP(std::string& value);
    virtual EventStatus getHTTP_Port(UINT16& value);
    virtual EventStatus getTelnetPort(UINT16& value);
    virtual EventStatus getHTTPS_Port(UINT16& value);
    virtual EventStatus getTelnetStatus(UINT8& value);
    virtual EventStatus getDedicatedSidebandPort(bool& value);
    virtual EventStatus getAlternateInterfaceStatus(bool& value);
    // The security settings.
    virtual EventStatus getMinimumCipherOption(UINT32& value);
    virtual EventStatus getStrongCipherOption(UINT32& value);
    virtual EventStatus getSessionTimeout(UINT32& value);
    virtual EventStatus getPasswordLength(UINT16& value);
    virtual EventStatus getHackerThreshold(UINT16& value);
    virtual EventStatus getAnonymousIDResponse(UINT16& value);
    // Options are 0 or 1.
    virtual EventStatus getTavoRemoteStatus(UINT32& value);
    virtual EventStatus getPostErrorCode(UINT32& value);
    virtual EventStatus getTavoOption(UINT32& value);
    virtual EventStatus getVetrixOption(UINT32& value);
    virtual EventStatus getEmergencyManagementOption(UINT32& value);
    virtual EventStatus getTelnetOption(UINT32& value);
    virtual EventStatus getRemoteConsoleOption(UINT32& value);
    virtual EventStatus getScriptedDeployOption(UINT32& value);
    virtual EventStatus getPocketPCAccessOption(UINT32& value);
    virtual EventStatus getSingleSignOnOption(UINT32& value);
    virtual EventStatus getSecureTaskOption(UINT32& value);
    virtual EventStatus getTrustCimOption(UINT32& value);
    virtual EventStatus getServerConsoleThumbnailsOption(UINT32& value);
    virtual EventStatus getServerName(std::string& value);
    virtual EventStatus getServerID(std::string& value);
    virtual EventStatus getUSB_Status(UINT32& value);

    // FirmwareIdentity.cpp: the management processor's firmware, and the server's security jumper.
    virtual EventStatus getTAVO_FirmwareVersion(std::string& version);
    virtual EventStatus getTAVO_FirmwareVersionRis(std::string& version);
    virtual EventStatus getTAVO_FirmwareDateRis(std::string& date);
    virtual EventStatus getTAVO_FirmwareDate(UINT32& date);
    virtual EventStatus getTAVO_CPLD_Version(std::string& version);
    virtual EventStatus getTAVO_SerialNumber(std::string& serialNumber);
    virtual EventStatus getTAVO_ServerDateTime(UINT32& dateTime);
    virtual EventStatus isSecurityJumperSet(bool& isSet);
    /// Adds the switches by name.
    virtual EventStatus isSecurityJumperSetUsingRIS(std::map<std::string, std::string>& switches);

    // HostPowerPIC.cpp: the server's power controller. Its version comes over SMIF first.
    virtual EventStatus getHostPWRMicroVersion(std::string& version);
    virtual EventStatus getHostPWRMicroVersion_RIS(std::string& version);
    virtual EventStatus getHostPWRMicroVersion_SMIF(std::string& version);
    virtual EventStatus getHostPWRMicroVersion(UINT8& bus, UINT8& address, UINT8& registerNumber,
                                               std::string& version);
    virtual EventStatus getHostPWRMicroVersion(UINT8 bus, UINT8 address, UINT8 versionRegister,
                                               UINT8 passRegister, std::string& version);
    virtual EventStatus getHostPWRMicroType(UINT8& bus, UINT8& address, UINT8& registerNumber,
                                            std::string& type);
    virtual EventStatus getHostPWRMicroType(std::string& type);
    virtual EventStatus getHostPWRMicroType_RIS(std::string& type);
    virtual EventStatus getPowerPICInfo_Version(std::string& version);
    virtual EventStatus getPowerPICInfo_Type(std::string& type);

    // PowerSupplyFields.cpp: straight from the supply, or through its microcontroller ("uC"). A supply
    // without a serial number leaves the text.
    virtual EventStatus getPowerSupplySerialNumber(UINT8& bus, UINT8& address, std::string& serialNumber);
    virtual EventStatus getPsSerialNumber_uC(UINT8& bus, UINT8& address, std::string& serialNumber);
    virtual EventStatus getPowerSupplyFirmwareVersion(UINT8& bus, UINT8& address,
                                                      std::string& firmwareVersion);
    virtual EventStatus getPsFirmwareVersion_uC(UINT8& bus, UINT8& address, std::string& firmwareVersion);
    virtual EventStatus getPowerSupplySparePartNumber(UINT8& bus, UINT8& address,
                                                      std::string& sparePartNumber);
    virtual EventStatus getPsSparePartNumber_uC(UINT8& bus, UINT8& address, std::string& sparePartNumber);
    virtual EventStatus isPowerSupplyRedundancySupported(UINT8& bus, UINT8& address, bool& isSupported);
    virtual EventStatus getPowerSupplyType(UINT8& bus, UINT8& address, bool& typeFlag);
    virtual EventStatus getPowerSupplyType_uC(UINT8& bus, UINT8& address, bool& typeFlag);
    virtual EventStatus getPowerSupplyFeatureClass(UINT8& bus, UINT8& address, UINT8& featureClass);
    virtual EventStatus getPSFeatureClass_uC(UINT8& bus, UINT8& address, UINT8& featureClass);

    // RawI2C.cpp: any device.
    /// The address comes before the bus here. Fills the bytes that `out` has.
    virtual EventStatus readFRU_uC(UINT8 address, UINT8 bus, UINT8 offset, UINT8 count, ByteVector& out);
    virtual EventStatus i2cReadShort(UINT8 bus, UINT16 address, UINT8 registerNumber, UINT16& value);
    virtual EventStatus i2cWriteShort(UINT8 bus, UINT16 address, UINT8 registerNumber, UINT16 value);
    virtual EventStatus i2cReadByteNoChecksum(UINT8 bus, UINT16 address, UINT8 registerNumber, UINT8& value);
    virtual EventStatus i2cReadDataNoChecksum(UINT8 bus, UINT16 address, UINT8 registerNumber, UINT8 count,
                                              ByteVector& data, bool singleAttempt);
    virtual EventStatus i2cWriteByteNoChecksum(UINT8 bus, UINT16 address, UINT8 registerNumber, UINT8 value);
    virtual EventStatus i2cAccessNoChecksum(UINT8 bus, UINT16 address, ByteVector writeData, UINT8& value);

    // Wyburn.cpp: the controller of that board.
    virtual EventStatus setWyburnFanPWM(UINT8& bus, UINT8& address, UINT8& registerNumber, UINT8& unused);
    virtual EventStatus getWyburnPowerCAPMode(UINT8& bus, UINT8& address, UINT8& registerNumber,
                                              UINT16& value);
    virtual EventStatus getWyburnPowerCAPOverride(UINT8& bus, UINT8& address, UINT8& registerNumber,
                                                  UINT16& value);
    virtual EventStatus setWyburnPowerCAPMode(UINT8& bus, UINT8& address, UINT8& registerNumber,
                                              const UINT16& value);
    virtual EventStatus setWyburnPowerCAPOverride(UINT8& bus, UINT8& address, UINT8& registerNumber,
                                                  const UINT16& value);

    // NVMeBackplanes.cpp: storage backplanes and their controllers. What can't be read is 0 in the
    // application and bootloader versions, and missing in the identification.
    virtual EventStatus getBoxNumber(UINT8 bus, UINT8 address, UINT8& boxNumber);
    virtual EventStatus getUBM_PicFwVersion(UINT8 bus, UINT8 address, std::string& version);
    virtual EventStatus getNVMeBP_PIC_FW_Version(UINT8 bus, UINT8 address, std::string& version);
    virtual EventStatus getNVMeBP_PIC_Bootloader_Version(UINT8 bus, UINT8 address, std::string& version);
    virtual EventStatus getNVMeBP_BoxNumber(UINT8 bus, UINT8 address, UINT8& boxNumber);
    virtual EventStatus readNVMeBP_PIC_Register(UINT8 bus, UINT8 address, UINT8 registerNumber, UINT8 length,
                                                ByteVector& data);
    virtual EventStatus getNVMe_BackplaneApplicationVersion(UINT8 bus, UINT8& version);
    virtual EventStatus getNVMe_BackplaneBootloaderVersion(UINT8 bus, UINT8& version);
    virtual EventStatus getNVMe_BackplaneType(UINT8 bus, UINT8& type);
    virtual EventStatus getNVMe_BackplaneIDString(UINT8 bus, std::string& id);
    /// Replaces what the list holds.
    virtual EventStatus getNVMeBackplaneList(
        SMIF::GetNVMeBackplaneInfoCommand::BackplaneInfoList& backplanes);

    // AddressTranslation.cpp: by the server's firmware.
    virtual EventStatus translateMemoryAddress(UINT64 address, SMIF::ulvex_pkt_01_0a& translation);
    virtual EventStatus normalizedToPhysicalMemoryAddressVelk10(
        UINT64 normalizedAddress, UINT32 processorNumber, UINT32 extraParameter, UINT64 ipid,
        SMIF::NormalizedToPhysicalAddressTranslationVelk10& translation);
    virtual EventStatus normalizedToPhysicalMemoryAddress(
        UINT64 normalizedAddress, UINT32 processorNumber, UINT64 ipid,
        SMIF::NormalizedToPhysicalAddressTranslation& translation);

    // SelfTest.cpp
    /// A failure event for each part of the management processor that failed its own test.
    virtual EventStatus getTavoSelfTestResults();

    // Maintenance.cpp: what changes the management processor.
    virtual EventStatus clearTAVO_EventLog();
    virtual EventStatus resetToFactoryDefaults(SMIF::ResetToFactoryDefaultsCommand::Action action);
    virtual EventStatus testNetworkLoopback(SMIF::NetworkLoopbackTestCommand::Mode mode, UINT32 testValue,
                                            bool& isRunning);
    virtual EventStatus getNetworkLoopbackStatistics(bool& isRunning, UINT32& sent, UINT32& received,
                                                     UINT32& bad);
    /// Whether the password is the administrator's.
    virtual EventStatus tryLogin(const std::string& password, bool& isLoggedIn);

    // NetworkIdentity.cpp: the management processor's interface, and the server's adapters.
    virtual EventStatus getTAVO_DNSName(std::string& name);
    virtual EventStatus getNIC_MAC_Address(std::string& address);
    virtual EventStatus getIPv6_Address(std::string& address);
    /// Replaces what the list holds.
    virtual EventStatus getNetworkAdapterList(NetworkAdapterList& adapters);
    virtual EventStatus getNetworkPortFirmware(const std::string& macAddress, std::string& firmware);
    virtual EventStatus getNetworkSlotNumberFirmware(UINT32& slotNumber, std::string& firmware);

    // Platform.cpp: the server as a whole.
    virtual EventStatus getTAVO_InnovationEngine(std::string& version);
    virtual EventStatus getServerModel(std::string& model);
    virtual bool isVelk10Platform();
    virtual bool isVelk11Platform();
    virtual EventStatus getIntrusionSensorState(std::string& state);
    virtual EventStatus commitAllRISData(bool& wasCommitted);
    /// Empty when the library has none.
    virtual boost::shared_ptr<LedSystemManager> getTavoLedManagerRISResource();
    virtual EventStatus getUuid(std::string& uuid);
    /// 0 is critical, 1 caution, 2 normal.
    virtual EventStatus setHealthLedState(UINT8 state, powercooling::InternalHealthLED_DeviceRecord led);

    // Fans.cpp: a performance mode stays unwritten where the settings are unknown or access is refused; these
    // three let exceptions pass.
    virtual EventStatus enableFanBlowout();
    virtual EventStatus disableFanBlowout();
    virtual EventStatus getFanPerformanceMode(UINT8 fanNumber, bool& performanceMode);
    virtual EventStatus getQuennetGenPlusFanPerformanceMode(UINT8 fanNumber, bool& performanceMode);
    virtual EventStatus getDovraVelk11FanPerformanceMode(UINT8 fanNumber, bool& performanceMode);
    /// "Yes" or "No".
    virtual EventStatus isOptionalManagementCardInstalled(std::string& installed);
    virtual EventStatus getFanStatusBits(UINT16& statusBits);
    virtual EventStatus getFanStatus(const std::string& fanName, bool& isGood);

    // EmbeddedHealth.cpp: the server's power supplies and its event log. These lists are replaced.
    virtual EventStatus getPowerSupplyDeviceRecords(powercooling::PowerSupplies& supplies);
    /// False for a supply that isn't found, too.
    virtual EventStatus getPowerSupplyDeviceStatus(const std::string& label, bool& isGood);
    virtual EventStatus getOMBERLog(Events& events);

    // BlockTransactions.cpp: whole blocks of data from devices.
    /// Fills the records that the list has.
    virtual EventStatus getPowerSupplyBlock(UINT8 firstByte, UINT8 fifthByte,
                                            powercooling::PowerSupplies& supplies, UINT8 bus, UINT16 address);
    virtual EventStatus getTorvelInfo(UINT8 bus, UINT8 address, UINT8 secondByte, ByteVector& data);

    // Torvel.cpp: the energy pack, over the Halvern chip.
    virtual EventStatus readTorvelFRU_OverHalvern(ByteVector& data);
    virtual EventStatus readTorvelRegisterOverHalvern(ByteVector& data);
    /// 0 when it can't be read.
    virtual EventStatus readTorvelRegisterOverHalvern(const UINT16& registerOffset, UINT16& value);

    // FRU_Data.cpp: inventory data of boards and power supplies. Ranges are appended, and the offset moves
    // along.
    virtual EventStatus readFRU_Data(UINT8 bus, UINT8 address, UINT16& offset, UINT16 length,
                                     ByteVector& data);
    virtual EventStatus readTorvelFRU_Data(UINT8 bus, UINT8 address, UINT16& offset, UINT16 length,
                                           ByteVector& data);
    virtual EventStatus getFRU_CommonHeader(UINT8 bus, UINT8 address, FRU::CommonHeader& header);
    virtual EventStatus getFRU_MultiRecordData(UINT8 bus, UINT8 address, FRU::MultiRecordPtr multiRecord);
    virtual EventStatus getFRU_ChassisRecordData(UINT8 bus, UINT8 address, FRU::ChassisInfoRecordPtr record);
    virtual EventStatus getFRU_BoardRecordData(UINT8 bus, UINT8 address, FRU::BoardInfoRecordPtr record);
    virtual EventStatus getFRU_ProductRecordData(UINT8 bus, UINT8 address, FRU::ProductInfoRecordPtr record);

    // DIMMs.cpp: one memory module; the index is the management processor's. Takes a second, or minutes.
    virtual EventStatus getDimmSerialNumber(UINT32 index, std::string& text);
    virtual EventStatus getDimmUniqueModuleIdentifier(UINT32 index, std::string& text);
    virtual EventStatus getDimmTSManfIDandRevID(UINT32 index, UINT16& manufacturer, UINT16& revision,
                                                UINT16& word);
    virtual EventStatus getDimmMRHubVendorIDandRevID(UINT32 index, UINT16& vendor, UINT16& revision);
    virtual EventStatus getDimmPMICVendorIDandRevID(UINT32 index, UINT16& vendor, UINT16& revision);
    virtual EventStatus getDimmModuleType(UINT32 index, std::string& text);
    virtual EventStatus getDimmDeviceType(UINT32 index, UINT8& type);
    virtual EventStatus getDimmDeviceTypeStr(UINT32 index, std::string& text);
    virtual EventStatus getDimmSize(UINT32 index, std::string& size);
    virtual EventStatus getDimmManufacturerCode(UINT32 index, UINT8& first, UINT8& second);
    virtual EventStatus getDimmManufacturingLocation(UINT32 index, std::string& location);
    virtual EventStatus getDimmPartNumber(UINT32 index, std::string& partNumber);
    virtual EventStatus getDimmManufacturingDate(UINT32 index, UINT8& first, UINT8& second);
    virtual EventStatus getDimmRevisionCode(UINT32 index, std::string& text);
    virtual EventStatus getDimmDramManufacturerCode(UINT32 index, UINT8& first, UINT8& second);
    virtual EventStatus getDimmDramStepping(UINT32 index, UINT8& stepping);
    virtual EventStatus getDimmSpd(UINT32 index, ByteVector& image, UINT32& errorCode,
                                   std::string& errorText);
    /// A refusal shows in the error code alone.
    virtual EventStatus writeDimmSpd(UINT32 index, UINT32 offset, UINT32 length, ByteVector data,
                                     UINT32& errorCode, std::string& errorText);

    // Storage.cpp: lists are appended to. Single controllers are found by their vendor ("Microchip",
    // "Broadcom" and, for some, "Marvell") and their serial number; outputs stay when none is found.
    virtual EventStatus getBatteryModuleList(BatteryModuleList& batteries);
    virtual EventStatus getRDEBootControllerList(BootControllerList& controllers);
    virtual EventStatus getBootControllerList(BootControllerList& controllers);
    virtual EventStatus getFerroxControllerList(FerroxControllerList& controllers);
    virtual EventStatus getMegaRaidControllerList(MegaRaidControllerList& controllers);
    /// Replaces what the list holds.
    virtual EventStatus getNVMeBackplanePicList(BackplanePICList& controllers);
    virtual EventStatus getControllerPciExpressLaneWidthAndSpeed(std::string& serialNumber,
                                                                 std::string& vendor, std::string& maxLanes,
                                                                 std::string& lanesInUse,
                                                                 std::string& maxPCIeType,
                                                                 std::string& pcieType);
    virtual EventStatus getStatusHealthBySerialNumber(std::string& serialNumber, std::string& vendor,
                                                      std::string& statusHealth);
    virtual EventStatus getCacheStatusHealthBySerialNumber(std::string& serialNumber, std::string& vendor,
                                                           std::string& cacheStatusHealth);
    virtual EventStatus getCacheStatusStateBySerialNumber(std::string& serialNumber, std::string& vendor,
                                                          std::string& cacheStatusState);
    virtual EventStatus getHealthSummaryBySerialNumber(std::string& serialNumber, std::string& vendor,
                                                       bool& isHealthSummaryOk,
                                                       std::vector<std::string>& summaryHealthStatusData);
    virtual EventStatus getPortsHealthBySerialNumber(std::string& serialNumber, std::string& vendor,
                                                     bool& isPortsHealthOk,
                                                     std::vector<std::string>& portsHealthStatusData);
    virtual EventStatus getFerroxWWIDBySerialNumber(std::string& serialNumber, std::string& wwid);
    virtual EventStatus getWriteCachePostStateByDataId(std::string& serialNumber, std::string& vendor,
                                                       std::string& dataId, std::string& writeCachePostState);
    virtual EventStatus createVolumeForController(std::string& serialNumber, std::string& controllerId,
                                                  std::string& vendor, std::string& volumeCreationResult);
    virtual EventStatus deleteAllVolumeForController(std::string& controllerId, std::string& vendor);
    virtual EventStatus fetchControllerId(std::string& serialNumber, std::string& vendor,
                                          std::string& controllerId);

    // ExpansionHardware.cpp: lists are appended to.
    /// "Not Available" when the server lists no expander at all.
    virtual EventStatus expanderDeviceSlot(std::vector<std::string>& slots, std::string& expanderName);
    /// Slots with a card that the firmware tables don't know become 4, in use.
    virtual EventStatus getNonSystemSlot(std::map<std::string, UINT8>& slotUsage);
    virtual EventStatus getAuxiliaryPLUNACard(powercooling::AuxiliaryPLUNA_CardRecord& card);
    virtual EventStatus getFibreChannelAdapters(DeviceInventoryList& adapters);
    virtual EventStatus findRetimers(DeviceInventoryList& retimers);

    // EEPROM.cpp: these let exceptions pass. Texts have 23 characters at most.
    virtual EventStatus write_TavoPassword(std::string password);
    /// The first line of a file.
    virtual EventStatus writeSerialNumber(std::string path);
    virtual EventStatus read_TavoPassword(std::string& password);
    virtual EventStatus read_EEPROM_Data(ByteVector& data);

private:
    // The library's resources; empty when the library has none, which counts as its refusal.
    boost::shared_ptr<System> findSystem() const;
    boost::shared_ptr<PowerSystemManager> findPowerResource() const;
    boost::shared_ptr<Tavo_Manager> findTavoManager() const;
    boost::shared_ptr<NetworkTavo_Manager> findNetworkManager() const;

    bool readFirmwareText(const char* operation, EventStatus& status, std::string& text) const;
    EventStatus askNetworkManager(const char* signature, const char* name,
                                  EventStatus (NetworkTavo_Manager::*getter)(std::string&),
                                  std::string& text);
    EventStatus getTavoSelfTestResults_RIS();
    EventStatus getTavoSelfTestResults_SMIF();
    bool isPlatform(const char* const (&names)[2], const char* const (&logTexts)[4], Tavo_Version wanted);

    EventStatus getProcessorPowerRegulatorSetting_RIS(ProcessorPowerRegulatorSetting& setting);
    EventStatus getProcessorPowerRegulatorSetting_QUILBO(ProcessorPowerRegulatorSetting& setting);
    EventStatus setProcessorPowerRegulatorSetting_RIS(ProcessorPowerRegulatorSetting setting);
    EventStatus setProcessorPowerRegulatorSetting_QUILBO(ProcessorPowerRegulatorSetting setting);

    ByteVector readPowerSupply(bool throughMicrocontroller, UINT8 bus, UINT8 address, UINT8 offset,
                               UINT8 length, EventStatus& status);
    std::string getPassVersion(UINT8 bus, UINT8 address, UINT8 registerNumber, std::string version,
                               EventStatus& status);
    EventStatus setFanBlowout(const char* signature, bool isOn);
    EventStatus readFanPerformanceMode(UINT8 bit, bool hasUpperByte, bool& performanceMode);
    EventStatus readTorvel(const char* signature, UINT16 selector, UINT16 length, ByteVector& reply);

    /// Tells a refused read from one that worked, which the status alone can't.
    EventStatus readOutputs(UINT32 index, UINT8& value, bool& wasRead);
    EventStatus readPowerPIC_Counter(const char* signature, UINT8 registerNumber, UINT16& value);

    EventStatus findProchotReasons(const char* signature, bool& isAsserted,
                                   std::vector<std::string>& reasons);

    /// Nothing when the transaction failed, which the status then says.
    ByteVector readHalvern(const char* signature, UINT16 selector, UINT16 length, EventStatus& status);

    const CommandFactoryPtr commandFactory;
    const PCI_OperationsPtr pciOperations;
    const TimeOperationsPtr timeOperations;
    const boost::shared_ptr<RISManager> risManager;
    const boost::shared_ptr<FanPerformanceModeSettings> fanPerformanceModeSettings;
    const boost::shared_ptr<SysConfFileReader> sysConfFileReader;
    const boost::shared_ptr<SMBIOS_TableOperations> smbiosTableOperations;
};

typedef boost::shared_ptr<Tavo_Operations> Tavo_OperationsPtr;

}  // namespace Tavo
