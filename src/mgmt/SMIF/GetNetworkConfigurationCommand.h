// How the management processor's own network interface is set up.
#pragma once

#include "mgmt/SMIF/Exchange.h"

namespace Tavo::SMIF {

#pragma pack(push, 1)
struct GetNetworkConfigurationResponse {
    ChannelInterfaceMessageHeader header;
    UINT32 errorCode = 0;
    UINT8 unused1[4] = {};
    UINT8 options = 0;  // see the getters
    UINT8 unused2[3] = {};
    UINT8 portOptions = 0;
    UINT8 unused3[2] = {};
    UINT8 condition = 0;
    UINT8 unused4[2] = {};
    UINT8 macAddress[6] = {};
    // Addresses have their first part in the last byte.
    UINT8 ipAddress[4] = {};
    UINT8 subnetMask[4] = {};
    UINT8 gatewayAddress[4] = {};
    UINT8 dnsServerAddress[4] = {};
    char dnsName[50] = {};
    char productName[50] = {};
    UINT16 httpPort = 0;
    UINT16 telnetPort = 0;
    UINT16 httpsPort = 0;
    UINT8 telnetPortStatus = 0;
    UINT8 unused5[121] = {};
};
#pragma pack(pop)
static_assert(sizeof(GetNetworkConfigurationResponse) == 276);

class GetNetworkConfigurationCommand : public Tavo_Command {
public:
    explicit GetNetworkConfigurationCommand(ChannelInterfaceMessenger& messenger) : messenger(messenger) {}

    EventStatus execute() override;
    UINT32 getErrorCode() override;
    virtual std::string getMAC_Address();
    virtual std::string getIP_Address();
    virtual std::string getGatewayIP_Address();
    virtual std::string getDNS_ServerIP();
    virtual std::string getSubnetMask();
    virtual std::string getNIC_ProductName();
    virtual std::string getDNS_Name();
    virtual bool isNIC_Enabled();
    virtual bool isDHCP_Enabled();
    virtual bool isAutoSelectEnabled();
    virtual bool force10MbsSpeedStatus();
    virtual bool forceHalfDuplexStatus();
    virtual bool useAlternateInterfaceStatus();
    virtual UINT8 getNIC_Condition();
    virtual UINT16 getHTTP_ServerPort();
    virtual UINT16 getTelnetServerPort();
    virtual UINT16 getHTTPS_ServerPort();
    virtual UINT8 getTelnetPortStatus();
    virtual bool getDedicatedSidebandPort();
    virtual bool getSharedNetworkPortOnly();

private:
    const GetNetworkConfigurationResponse& reply(const char* getter) const;
    bool hasOption(const char* getter, unsigned int bit) const { return reply(getter).options >> bit & 1; }

    ChannelInterfaceMessenger& messenger;
    GetNetworkConfigurationResponse response;
    // An empty name in a later reply leaves the earlier one.
    std::string dnsName;
    std::string productName;
};

}  // namespace Tavo::SMIF
