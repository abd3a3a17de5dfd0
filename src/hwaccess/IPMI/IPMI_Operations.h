// Everything that can be asked of the server's management controller over IPMI.
//
// The component's own commands reach isSTavo alone. The others are the interface that the suite asks for.
#pragma once

#include <boost/function.hpp>

#include <map>

#include "hwaccess/IPMI/EV_DataInterpreters.h"
#include "hwaccess/IPMI/FRUDeviceLocatorRecord.h"
#include "hwaccess/IPMI/SensorReadingHelper.h"
#include "hwaccess/IPMI/TransportFactory.h"
#include "mgmt/FRU/CommonHeader.h"
#include "mgmt/FRU/InfoAreas.h"
#include "mgmt/FRU/MultiRecord.h"
#include "mgmt/SensorDeviceRecord.h"
#include "os/TimeOperations.h"

namespace IPMI {

/// Keeps its device open. An operation that fails leaves its outputs as they were, unless said otherwise.
class IPMI_Operations : boost::noncopyable {
public:
    /// Searches the device. Throws err::SoftwareAssertionError without one, and for a null service.
    IPMI_Operations(TransportFactoryPtr transportFactory, CommandFactoryPtr commandFactory,
                    EV_DataInterpreterFactoryPtr interpreterFactory,
                    SensorReadingHelperPtr sensorReadingHelper, TimeOperationsPtr timeOperations);
    virtual ~IPMI_Operations() {}

    /// Clears the server's event log.
    virtual EventStatus clearOMBER();
    /// Counts from 1; empty, with a failure, for a controller that the boot order doesn't list.
    virtual EventStatus getBootOrder(UINT8 bus, UINT8 device, UINT8 function, Optional<UINT8>& order);

    /// In the sensor's unit. Waits up to 20 seconds for a sensor that has no reading yet.
    virtual EventStatus getSensorReading(UINT16 recordID, UINT8 sensorNumber, double& reading);
    /// The critical thresholds, as raw bytes; absent, with a warning, when the sensor tells none. Each sensor
    /// is asked once.
    virtual EventStatus getSensorLowerThreshold(UINT8 sensorNumber, UINT8 entityID,
                                                Optional<UINT8>& threshold);
    virtual EventStatus getSensorUpperThreshold(UINT8 sensorNumber, UINT8 entityID,
                                                Optional<UINT8>& threshold);

    /// The lists gain a record for each sensor, with its reading and thresholds. A sensor that can't be read
    /// is listed as not scanned.
    virtual EventStatus getPowerSupplyDeviceRecords(SensorDeviceRecords& records);
    virtual EventStatus getTemperatureSensorDeviceRecords(SensorDeviceRecords& records);
    virtual EventStatus getFanSensorDeviceRecords(SensorDeviceRecords& records);
    virtual EventStatus getPowerMeterDeviceRecords(SensorDeviceRecords& records);

    /// "Balanced" or "High Efficiency Mode".
    virtual EventStatus getPowerSupplyRedundancyMode(std::string& mode);

    /// Whether the management processor is the STavo variant; false on failure.
    virtual EventStatus isSTavo(bool& isSTavo);
    /// The LED that marks this server among others, for one.
    virtual EventStatus setUID_DeviceState(UINT8 ledType, UINT8 setting);
    virtual EventStatus getIPMI_DeviceID(UINT8& deviceID);
    virtual EventStatus getIPMI_FirmwareRevision(UINT8& major, UINT8& minor, ByteVector& auxiliary);
    virtual EventStatus getIPMI_Version(UINT8& version);
    virtual EventStatus getIPMI_ProductAndManufacturerID(UINT16& productID, UINT32& manufacturerID);

    // The inventory data of replaceable units (FRUs). A busy device is asked up to four times, a second
    // apart.

    /// Whether the device answers.
    virtual EventStatus getFruInventoryArea(UINT8 fruDeviceID);
    /// Up to 32 bytes.
    virtual EventStatus readFRU(UINT8 fruDeviceID, UINT16 offset, UINT8 count, ByteVector& data);
    /// Adds a record for each device to the list.
    virtual EventStatus getFruDeviceLocatorRecords(FRUDeviceLocatorRecords& records);
    virtual EventStatus getFRU_CommonHeader(UINT8 fruDeviceID, Tavo::FRU::CommonHeader& header);
    /// After a failure, the records before it are there.
    virtual EventStatus getFRU_MultiRecordData(UINT8 fruDeviceID, Tavo::FRU::MultiRecordPtr records);
    // An area that the device doesn't have leaves the record as it was, without a failure.
    virtual EventStatus getFRU_ChassisRecordData(UINT8 fruDeviceID, Tavo::FRU::ChassisInfoRecordPtr record);
    virtual EventStatus getFRU_BoardRecordData(UINT8 fruDeviceID, Tavo::FRU::BoardInfoRecordPtr record);
    virtual EventStatus getFRU_ProductRecordData(UINT8 fruDeviceID, Tavo::FRU::ProductInfoRecordPtr record);

    /// Always empty: an object without a device isn't built.
    virtual EventStatus getEventStatus() const { return {}; }

    /// One record of the repository.
    EventStatus getSDR_Record(UINT16 recordID, SensorDeviceRecord& record);
    EventStatus getSDR_Record(UINT16 recordID, FRUDeviceLocatorRecord& record);
    /// One of the records that a controller without a repository keeps of its own sensors.
    EventStatus getDeviceSDR_Record(UINT16 recordID, SensorDeviceRecord& record);
    /// Whether those are the ones to read.
    bool isDeviceSDR_Supported();
    EventStatus getSensorDeviceRecordsByType(UINT8 sensorType, SensorDeviceRecords& records,
                                             bool indexByInstance);
    EventStatus findSensorDeviceRecordsFruType(FRUDeviceLocatorRecords& records);

private:
    EventStatus askIdentity(const std::string& operation, const std::string& parameterTypes,
                            const boost::function<void(const GetDeviceID_Command&)>& read);

    SDR_CommandPtr createSDR_Command(bool isDeviceSDR, UINT16 recordID);
    EventStatus readSensorRecord(bool isDeviceSDR, UINT16 recordID, SensorDeviceRecord& record);

    GetSensorReadingCommandPtr createReadingCommand(UINT8 sensorNumber, UINT8 ownerID, UINT8 lun,
                                                    UINT8 channel);
    EventStatus awaitReading(GetSensorReadingCommand& command, const std::string& place,
                             const boost::function<bool()>& isAnswered);
    void readSensor(SensorDeviceRecord& record);

    EventStatus executeGetThresholdsCommand(UINT8 sensorNumber, UINT8 entityID);
    void cacheThresholds(UINT8 sensorNumber, UINT8 entityID, const GetSensorThresholdsCommand& command);
    EventStatus getThreshold(const std::string& operation, const std::string& name,
                             Optional<UINT8> SensorThresholds::*kind, UINT8 sensorNumber, UINT8 entityID,
                             Optional<UINT8>& threshold);

    TransportFactoryPtr transportFactory;
    CommandFactoryPtr commandFactory;
    EV_DataInterpreterFactoryPtr interpreterFactory;
    SensorReadingHelperPtr sensorReadingHelper;
    TimeOperationsPtr timeOperations;
    TransportPtr transport;
    std::map<UINT8, SensorThresholds> thresholds;  // by sensor number
};

}  // namespace IPMI
