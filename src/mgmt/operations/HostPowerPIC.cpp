// The version and the family of the server's power controller.
#include "events/Evt.h"
#include "foundation/Utility.h"
#include "mgmt/RIS/PowerSystemManager.h"
#include "mgmt/operations/I2C.h"
#include "mgmt/operations/I2C_Requests.h"

namespace Tavo {

namespace {

/// By type code.
constexpr const char* FAMILIES[] = {
    "Invalid",   "Bellweth",  "Bellweth",  "Bellweth",  "Tamsin",    "Wyburn 1",  "Wyburn 2",
    "Grennock",  "Wyburn 3",  "Wyburn 4",  "Padrigel",  "Wyburn 5",  "Muldew",    "Wyburn 6",
    "Wyburn 7",  "Wyburn 8",  "Wyburn 9",  "Wyburn 10", "Wyburn 11", "Wyburn 12", "Orrin",
    "Wyburn 13", "Wyburn 14", "Wyburn 15", "Wyburn 16", "Hasby",     "Invalid",   "Invalid",
    "Invalid",   "Invalid",   "Invalid",   "Invalid",   "Dunlow",
};

std::string getPowerSupplyPICFamilyType(UINT8 code) {
    return code < std::size(FAMILIES) ? FAMILIES[code] : "Invalid";
}

/// Which bits of the pass byte are the pass number; 0 for families without one.
UINT8 getPassMask(UINT8 family) {
    switch (family) {
        case 19:
        case 21:
        case 22:
        case 23:
        case 24:
            return 0x7F;
        case 20:
        case 25:
        case 32:
            return 0x3F;
        default:
            return 0;
    }
}

std::string formatVersion(UINT8 version) {
    return Utility::formatText("%1%.%2%", version >> 4, version & 0x0F);
}

/// The second byte of a register, which is the one that counts; 0 after a failure.
UINT8 readSecondByte(CommandFactory& commandFactory, UINT8 bus, UINT8 address, UINT8 registerNumber,
                     UINT8 length, EventStatus& status) {
    const ByteVector bytes =
        transferI2C(commandFactory, bus, address, I2C_PowerPicData(registerNumber), length, false, status);
    if (status.hasFailureEvents()) return 0;
    if (bytes.size() > 1) return bytes[1];
    status.append(Evt::unexpectedUnderrunException);
    return 0;
}

/// A value of the information command that must not be empty.
template <typename Getter>
EventStatus readInformation(const char* signature, CommandFactory& commandFactory, Getter getter,
                            std::string& value) {
    return guardOperation(signature, [&](EventStatus& status) {
        const auto command = commandFactory.createGetPowerPicInfoCommand();
        if (!executeCommand(*command, status)) return;
        const std::string text = ((*command).*getter)();
        if (text.empty())
            status.append(Evt::deviceFailure);
        else
            value = text;
    });
}

}  // namespace

EventStatus Tavo_Operations::getHostPWRMicroVersion(std::string& version) {
    constexpr char SIGNATURE[] =
        "virtual EventStatus Tavo::Tavo_Operations::getHostPWRMicroVersion(std::__cxx11::string&)";
    return guardOperation(SIGNATURE, [&](EventStatus& status) {
        dbg::info(0) << SIGNATURE << std::endl;
        status = getPowerPICInfo_Version(version);
        if (!status.hasFailureEvents()) return;
        dbg::err(0)
            << SIGNATURE
            << " Failed to get PowerPIC version using SMIF, Falling back to getHostPWRMicroVersion_RIS."
            << std::endl;
        status = getHostPWRMicroVersion_RIS(version);
        if (status.hasEventWithKeyOf(Evt::risInterfaceException))
            dbg::err(0) << SIGNATURE << " Failed to get PowerPIC version using RIS." << std::endl;
    });
}

EventStatus Tavo_Operations::getPowerPICInfo_Version(std::string& version) {
    return readInformation(
        "virtual EventStatus Tavo::Tavo_Operations::getPowerPICInfo_Version(std::__cxx11::string&)",
        *commandFactory, &SMIF::GetPowerPicInfoCommand::getFirmwareVersion, version);
}

EventStatus Tavo_Operations::getPowerPICInfo_Type(std::string& type) {
    return readInformation(
        "virtual EventStatus Tavo::Tavo_Operations::getPowerPICInfo_Type(std::__cxx11::string&)",
        *commandFactory, &SMIF::GetPowerPicInfoCommand::getPowerPicType, type);
}

EventStatus Tavo_Operations::getHostPWRMicroVersion_RIS(std::string& version) {
    constexpr char SIGNATURE[] =
        "virtual EventStatus Tavo::Tavo_Operations::getHostPWRMicroVersion_RIS(std::__cxx11::string&)";
    return guardOperation(SIGNATURE, [&](EventStatus& status) {
        dbg::info(0) << SIGNATURE << std::endl;
        const boost::shared_ptr<PowerSystemManager> power = findPowerResource();
        const std::string text = power ? power->getPowerPicFirmware() : "";
        if (text.empty() || text == "None") {
            status.append(Evt::risInterfaceException);
            return;
        }
        version = text;
        dbg::info(0) << "Power Pic Firmware: " << version << std::endl;
    });
}

EventStatus Tavo_Operations::getHostPWRMicroVersion_SMIF(std::string& version) {
    return guardOperation(
        "virtual EventStatus Tavo::Tavo_Operations::getHostPWRMicroVersion_SMIF(std::__cxx11::string&)",
        [&](EventStatus& status) {
            const auto command = commandFactory->createGetHostPWRMicroVerCommand();
            if (!executeCommand(*command, status)) return;
            std::string text;
            if (command->getVersion(text))
                version = text;
            else
                status.append(Evt::deviceFailure);
        });
}

EventStatus Tavo_Operations::getHostPWRMicroVersion(UINT8& bus, UINT8& address, UINT8& registerNumber,
                                                    std::string& version) {
    return guardOperation(
        "virtual EventStatus Tavo::Tavo_Operations::getHostPWRMicroVersion(UINT8&, UINT8&, UINT8&, "
        "std::__cxx11::string&)",
        [&](EventStatus& status) {
            const UINT8 number = readSecondByte(*commandFactory, bus, address, registerNumber,
                                                PWR_MANAGEMENT_PIC_VERSION_LEN, status);
            if (!status.hasFailureEvents()) version = formatVersion(number);
        });
}

EventStatus Tavo_Operations::getHostPWRMicroVersion(UINT8 bus, UINT8 address, UINT8 versionRegister,
                                                    UINT8 passRegister, std::string& version) {
    return guardOperation(
        "virtual EventStatus Tavo::Tavo_Operations::getHostPWRMicroVersion(UINT8, UINT8, UINT8, UINT8, "
        "std::__cxx11::string&)",
        [&](EventStatus& status) {
            const UINT8 number = readSecondByte(*commandFactory, bus, address, versionRegister,
                                                PWR_MANAGEMENT_PIC_VERSION_LEN, status);
            if (status.hasFailureEvents()) return;
            version = getPassVersion(bus, address, passRegister, formatVersion(number), status);
        });
}

std::string Tavo_Operations::getPassVersion(UINT8 bus, UINT8 address, UINT8 registerNumber,
                                            std::string version, EventStatus& status) {
    std::string passVersion;
    guardOperation(
        "std::__cxx11::string Tavo::Tavo_Operations::getPassVersion(UINT8, UINT8, UINT8, "
        "std::__cxx11::string, "
        "EventStatus&)",
        status, [&] {
            const ByteVector bytes =
                transferI2C(*commandFactory, bus, address, I2C_PowerPicData(registerNumber),
                            PWR_MANAGEMENT_PIC_TYPE_LEN, false, status);
            if (status.hasFailureEvents()) return;
            const UINT8 mask = bytes.size() > 1 ? getPassMask(bytes[1]) : 0;
            passVersion = mask ? Utility::formatText("%1%.%2%", version, bytes[0] & mask) : version;
            if (!mask)
                dbg::info(0) << "Tavo_Operations::getPassVersion"
                             << ": Pass Version byte not found. readData size is less than 3." << std::endl;
        });
    return passVersion;
}

EventStatus Tavo_Operations::getHostPWRMicroType(std::string& type) {
    constexpr char SIGNATURE[] =
        "virtual EventStatus Tavo::Tavo_Operations::getHostPWRMicroType(std::__cxx11::string&)";
    return guardOperation(SIGNATURE, [&](EventStatus& status) {
        dbg::info(0) << SIGNATURE << std::endl;
        status = getHostPWRMicroType_RIS(type);
        if (!status.hasFailureEvents()) return;
        dbg::err(0) << SIGNATURE
                    << ": Failed to get PowerPIC type through RIS interface, trying with SMIF interface"
                    << std::endl;
        status = getPowerPICInfo_Type(type);
        if (status.hasFailureEvents())
            dbg::err(0) << SIGNATURE << ": Failed to get PowerPIC type through SMIF interface" << std::endl;
    });
}

EventStatus Tavo_Operations::getHostPWRMicroType_RIS(std::string& type) {
    constexpr char SIGNATURE[] =
        "virtual EventStatus Tavo::Tavo_Operations::getHostPWRMicroType_RIS(std::__cxx11::string&)";
    return guardOperation(SIGNATURE, [&](EventStatus& status) {
        dbg::info(0) << SIGNATURE << std::endl;
        const boost::shared_ptr<PowerSystemManager> power = findPowerResource();
        const std::string code = power ? power->getPowerPicType() : "";
        if (code.empty() || code == "None") {
            status.append(Evt::risInterfaceException);
            return;
        }
        type = getPowerSupplyPICFamilyType(Utility::our_lexical_cast<UINT8>(code));
        dbg::info(0) << "Power Pic Type: " << type << std::endl;
    });
}

EventStatus Tavo_Operations::getHostPWRMicroType(UINT8& bus, UINT8& address, UINT8& registerNumber,
                                                 std::string& type) {
    return guardOperation(
        "virtual EventStatus Tavo::Tavo_Operations::getHostPWRMicroType(UINT8&, UINT8&, UINT8&, "
        "std::__cxx11::string&)",
        [&](EventStatus& status) {
            const UINT8 code = readSecondByte(*commandFactory, bus, address, registerNumber,
                                              PWR_MANAGEMENT_PIC_TYPE_LEN, status);
            if (!status.hasFailureEvents()) type = getPowerSupplyPICFamilyType(code);
        });
}

}  // namespace Tavo
