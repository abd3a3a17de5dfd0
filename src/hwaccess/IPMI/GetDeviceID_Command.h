// Asks a management controller what it is.
#pragma once

#include "hwaccess/IPMI/Command.h"

namespace IPMI {

#pragma pack(push, 1)
struct DeviceID_Response {
    UINT8 completionCode;
    UINT8 deviceID;
    UINT8 revision;               // bits 0-3; bit 7: provides device SDRs
    UINT8 firmwareRevisionMajor;  // bits 0-6
    UINT8 firmwareRevisionMinor;  // BCD
    UINT8 ipmiVersion;            // BCD, the major digit in the low nibble
    UINT8 support;                // bit 0: sensors, 1: SDR repository, 2: SEL, 3: FRU inventory
    UINT8 manufacturerID[3];      // 20 bits
    UINT16 productID;
    UINT8 auxilliaryFirmwareRevision[4];
};
#pragma pack(pop)
static_assert(sizeof(DeviceID_Response) == 16);

class GetDeviceID_Command : public Command {
public:
    explicit GetDeviceID_Command(TransportPtr transport);
    EventStatus execute() override;

    virtual bool areDeviceSDRsProvided() const;
    virtual bool areFRU_CommandsSupported() const;
    virtual bool areSDR_CommandsSupported() const;
    virtual bool areSEL_CommandsSupported() const;
    virtual bool areSensorCommandsSupported() const;
    /// The controller has sensors, and their records as device SDRs alone.
    virtual bool isDeviceSDR_Supported() const;
    virtual UINT16 getProductID() const;
    virtual UINT32 getManufacturerID() const;
    virtual UINT8 getDeviceID() const;
    virtual UINT8 getFirmwareRevisionMajor() const;
    virtual UINT8 getFirmwareRevisionMinor() const;
    virtual UINT8 getIPMI_Version() const;
    virtual ByteVector getAuxilliaryFirmwareRevision() const;

private:
    const DeviceID_Response& answer(const char* getter) const;

    DeviceID_Response response = {};
};

typedef boost::shared_ptr<GetDeviceID_Command> GetDeviceID_CommandPtr;

}  // namespace IPMI
