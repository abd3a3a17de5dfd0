#include "mgmt/SMIF/GetNetworkConfigurationCommand.h"

#include "foundation/Debugger.h"
#include "foundation/Utility.h"

namespace Tavo::SMIF {

namespace {

struct GetNetworkConfigurationRequest {
    ChannelInterfaceMessageHeader header = makeHeader<GetNetworkConfigurationRequest>(0x32);
};

std::string formatAddress(const UINT8 (&bytes)[4]) {
    return std::to_string(bytes[3]) + "." + std::to_string(bytes[2]) + "." + std::to_string(bytes[1]) + "." +
           std::to_string(bytes[0]);
}

std::string formatMAC_Address(const UINT8 (&bytes)[6]) {
    return Utility::simpleHexdump(std::begin(bytes), std::end(bytes), ":");
}

}  // namespace

EventStatus GetNetworkConfigurationCommand::execute() {
    valid = false;
    GetNetworkConfigurationRequest request;
    const EventStatus status = exchange(
        "virtual EventStatus Tavo::SMIF::GetNetworkConfigurationCommand::execute()", messenger, request,
        response, {.exchanges = 5, .logsRefusals = true, .isFailure = true}, [this](EventStatus&) {
            keepText(response.dnsName, dnsName);
            keepText(response.productName, productName);
            const std::string macAddress = formatMAC_Address(response.macAddress);
            dbg::info(0) << "macAddress is " << macAddress << std::endl;
        });
    valid = true;
    return status;
}

const GetNetworkConfigurationResponse& GetNetworkConfigurationCommand::reply(const char* getter) const {
    checkValid(getter);
    return response;
}

UINT32 GetNetworkConfigurationCommand::getErrorCode() {
    return reply("virtual UINT32 Tavo::SMIF::GetNetworkConfigurationCommand::getErrorCode()").errorCode;
}

std::string GetNetworkConfigurationCommand::getMAC_Address() {
    return formatMAC_Address(
        reply("virtual std::__cxx11::string Tavo::SMIF::GetNetworkConfigurationCommand::getMAC_Address()")
            .macAddress);
}

std::string GetNetworkConfigurationCommand::getIP_Address() {
    return formatAddress(
        reply("virtual std::__cxx11::string Tavo::SMIF::GetNetworkConfigurationCommand::getIP_Address()")
            .ipAddress);
}

std::string GetNetworkConfigurationCommand::getGatewayIP_Address() {
    return formatAddress(
        reply(
            "virtual std::__cxx11::string Tavo::SMIF::GetNetworkConfigurationCommand::getGatewayIP_Address()")
            .gatewayAddress);
}

std::string GetNetworkConfigurationCommand::getDNS_ServerIP() {
    return formatAddress(
        reply("virtual std::__cxx11::string Tavo::SMIF::GetNetworkConfigurationCommand::getDNS_ServerIP()")
            .dnsServerAddress);
}

std::string GetNetworkConfigurationCommand::getSubnetMask() {
    return formatAddress(
        reply("virtual std::__cxx11::string Tavo::SMIF::GetNetworkConfigurationCommand::getSubnetMask()")
            .subnetMask);
}

std::string GetNetworkConfigurationCommand::getNIC_ProductName() {
    checkValid(
        "virtual std::__cxx11::string Tavo::SMIF::GetNetworkConfigurationCommand::getNIC_ProductName()");
    return productName;
}

std::string GetNetworkConfigurationCommand::getDNS_Name() {
    checkValid("virtual std::__cxx11::string Tavo::SMIF::GetNetworkConfigurationCommand::getDNS_Name()");
    return dnsName;
}

bool GetNetworkConfigurationCommand::isNIC_Enabled() {
    return hasOption("virtual bool Tavo::SMIF::GetNetworkConfigurationCommand::isNIC_Enabled()", 0);
}

bool GetNetworkConfigurationCommand::isDHCP_Enabled() {
    return hasOption("virtual bool Tavo::SMIF::GetNetworkConfigurationCommand::isDHCP_Enabled()", 1);
}

bool GetNetworkConfigurationCommand::isAutoSelectEnabled() {
    return hasOption("virtual bool Tavo::SMIF::GetNetworkConfigurationCommand::isAutoSelectEnabled()", 2);
}

bool GetNetworkConfigurationCommand::force10MbsSpeedStatus() {
    return hasOption("virtual bool Tavo::SMIF::GetNetworkConfigurationCommand::force10MbsSpeedStatus()", 3);
}

bool GetNetworkConfigurationCommand::forceHalfDuplexStatus() {
    return hasOption("virtual bool Tavo::SMIF::GetNetworkConfigurationCommand::forceHalfDuplexStatus()", 4);
}

bool GetNetworkConfigurationCommand::useAlternateInterfaceStatus() {
    return hasOption("virtual bool Tavo::SMIF::GetNetworkConfigurationCommand::useAlternateInterfaceStatus()",
                     5);
}

UINT8 GetNetworkConfigurationCommand::getNIC_Condition() {
    return reply("virtual UINT8 Tavo::SMIF::GetNetworkConfigurationCommand::getNIC_Condition()").condition;
}

UINT16 GetNetworkConfigurationCommand::getHTTP_ServerPort() {
    return reply("virtual UINT16 Tavo::SMIF::GetNetworkConfigurationCommand::getHTTP_ServerPort()").httpPort;
}

UINT16 GetNetworkConfigurationCommand::getTelnetServerPort() {
    return reply("virtual UINT16 Tavo::SMIF::GetNetworkConfigurationCommand::getTelnetServerPort()")
        .telnetPort;
}

UINT16 GetNetworkConfigurationCommand::getHTTPS_ServerPort() {
    return reply("virtual UINT16 Tavo::SMIF::GetNetworkConfigurationCommand::getHTTPS_ServerPort()")
        .httpsPort;
}

UINT8 GetNetworkConfigurationCommand::getTelnetPortStatus() {
    return reply("virtual UINT8 Tavo::SMIF::GetNetworkConfigurationCommand::getTelnetPortStatus()")
        .telnetPortStatus;
}

bool GetNetworkConfigurationCommand::getDedicatedSidebandPort() {
    return reply("virtual bool Tavo::SMIF::GetNetworkConfigurationCommand::getDedicatedSidebandPort()")
               .portOptions &
           0x20;
}

bool GetNetworkConfigurationCommand::getSharedNetworkPortOnly() {
    return reply("virtual bool Tavo::SMIF::GetNetworkConfigurationCommand::getSharedNetworkPortOnly()")
               .portOptions &
           0x10;
}

}  // namespace Tavo::SMIF
