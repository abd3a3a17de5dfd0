#include "foundation/Utility.h"
#include "mgmt/operations/I2C.h"
#include "mgmt/operations/I2C_Requests.h"

namespace Tavo {

namespace {

// Registers of a backplane's controller.
constexpr UINT8 APPLICATION_VERSION = 0x00;
constexpr UINT8 BOOTLOADER_VERSION = 0x02;
constexpr UINT8 BACKPLANE_TYPE = 0x03;
constexpr UINT8 FIRST_CHARACTER = 0x10;
constexpr UINT8 LAST_CHARACTER = 0x1F;

EventStatus readRegister(CommandFactory& commandFactory, UINT8 bus, UINT8 registerNumber, UINT8& value) {
    EventStatus status;
    const ByteVector bytes = transferI2C(
        commandFactory, bus, NVME_BACKPLANE_PIC_ADDRESS,
        I2C_UCPicData(static_cast<UINT8>(NVME_BACKPLANE_PIC_ADDRESS), registerNumber), 1, false, status);
    if (!status.hasFailureEvents()) value = bytes.at(0);
    return status;
}

EventStatus readRegister(const char* signature, CommandFactory& commandFactory, UINT8 bus,
                         UINT8 registerNumber, UINT8& value) {
    return guardOperation(signature, [&](EventStatus& status) {
        status = readRegister(commandFactory, bus, registerNumber, value);
    });
}

}  // namespace

EventStatus Tavo_Operations::getNVMe_BackplaneApplicationVersion(UINT8 bus, UINT8& version) {
    version = 0;
    return readRegister(
        "virtual EventStatus Tavo::Tavo_Operations::getNVMe_BackplaneApplicationVersion(UINT8, UINT8&)",
        *commandFactory, bus, APPLICATION_VERSION, version);
}

EventStatus Tavo_Operations::getNVMe_BackplaneBootloaderVersion(UINT8 bus, UINT8& version) {
    version = 0;
    return readRegister(
        "virtual EventStatus Tavo::Tavo_Operations::getNVMe_BackplaneBootloaderVersion(UINT8, UINT8&)",
        *commandFactory, bus, BOOTLOADER_VERSION, version);
}

EventStatus Tavo_Operations::getNVMe_BackplaneType(UINT8 bus, UINT8& type) {
    return readRegister("virtual EventStatus Tavo::Tavo_Operations::getNVMe_BackplaneType(UINT8, UINT8&)",
                        *commandFactory, bus, BACKPLANE_TYPE, type);
}

EventStatus Tavo_Operations::getNVMe_BackplaneIDString(UINT8 bus, std::string& id) {
    id.clear();
    return guardOperation(
        "virtual EventStatus Tavo::Tavo_Operations::getNVMe_BackplaneIDString(UINT8, std::__cxx11::string&)",
        [&](EventStatus& status) {
            for (UINT8 registerNumber = FIRST_CHARACTER; registerNumber <= LAST_CHARACTER; ++registerNumber) {
                UINT8 character = 0;
                status.append(readRegister(*commandFactory, bus, registerNumber, character));
                if (isLetterOrDigit(character)) id += static_cast<char>(character);
            }
        });
}

EventStatus Tavo_Operations::getNVMeBackplaneList(
    SMIF::GetNVMeBackplaneInfoCommand::BackplaneInfoList& backplanes) {
    return guardOperation(
        "virtual EventStatus Tavo::Tavo_Operations::getNVMeBackplaneList("
        "Tavo::SMIF::GetNVMeBackplaneInfoCommand::BackplaneInfoList&)",
        [&](EventStatus& status) {
            const auto command = commandFactory->createGetNVMeBackplaneInfoCommand();
            if (executeCommand(*command, status) && command->getErrorCode() == 0)
                backplanes = command->getBackplaneInfoList();
        });
}

EventStatus Tavo_Operations::getBoxNumber(UINT8 bus, UINT8 address, UINT8& boxNumber) {
    return guardOperation("virtual EventStatus Tavo::Tavo_Operations::getBoxNumber(UINT8, UINT8, UINT8&)",
                          [&](EventStatus& status) {
                              const ByteVector bytes =
                                  transferI2C(*commandFactory, bus, address, I2C_UBMPicData(address, 0x31),
                                              UBM_BP_INFO_PAYLOAD, false, status);
                              if (!status.hasFailureEvents()) boxNumber = bytes.at(0) & 0x0F;
                          });
}

EventStatus Tavo_Operations::getUBM_PicFwVersion(UINT8 bus, UINT8 address, std::string& version) {
    return guardOperation(
        "virtual EventStatus Tavo::Tavo_Operations::getUBM_PicFwVersion(UINT8, UINT8, std::__cxx11::string&)",
        [&](EventStatus& status) {
            const ByteVector identity =
                transferI2C(*commandFactory, bus, address, I2C_UBMPicData(address, 0x02),
                            UBM_SILICON_IDENTITY_PAYLOAD, false, status);
            if (status.hasFailureEvents()) return;
            version = Utility::formatText("%d.%02d", identity.at(11), identity.at(10));
            dbg::info(0) << "UBM PIC FW Version: " << version << std::endl;
        });
}

EventStatus Tavo_Operations::readNVMeBP_PIC_Register(UINT8 bus, UINT8 address, UINT8 registerNumber,
                                                     UINT8 length, ByteVector& data) {
    return guardOperation(
        "virtual EventStatus Tavo::Tavo_Operations::readNVMeBP_PIC_Register(UINT8, UINT8, UINT8, UINT8, "
        "ByteVector&)",
        [&](EventStatus& status) {
            const ByteVector bytes = transferI2C(
                *commandFactory, bus, address, I2C_UCPicData(address, registerNumber), length, true, status);
            if (!status.hasFailureEvents()) data = bytes;
        });
}

EventStatus Tavo_Operations::getNVMeBP_PIC_FW_Version(UINT8 bus, UINT8 address, std::string& version) {
    ByteVector major;
    EventStatus status = readNVMeBP_PIC_Register(bus, address, 0x00, 2, major);
    if (status.hasFailureEvents()) return status;
    ByteVector minor;
    status = readNVMeBP_PIC_Register(bus, address, 0x01, 2, minor);
    if (status.hasFailureEvents()) return status;
    version = Utility::formatText("%d.%02d", major.at(0), minor.at(0));
    dbg::info(0) << "NVMe PIC FW Version: " << version << std::endl;
    return status;
}

EventStatus Tavo_Operations::getNVMeBP_PIC_Bootloader_Version(UINT8 bus, UINT8 address,
                                                              std::string& version) {
    ByteVector bytes;
    const EventStatus status = readNVMeBP_PIC_Register(bus, address, 0x02, 2, bytes);
    if (status.hasFailureEvents()) return status;
    version = Utility::formatText("%d", bytes.at(0));
    dbg::info(0) << "NVMe PIC Bootloader Version: " << version << std::endl;
    return status;
}

EventStatus Tavo_Operations::getNVMeBP_BoxNumber(UINT8 bus, UINT8 address, UINT8& boxNumber) {
    ByteVector bytes;
    const EventStatus status = readNVMeBP_PIC_Register(bus, address, 0x55, 2, bytes);
    if (status.hasFailureEvents()) return status;
    boxNumber = bytes.at(0);
    dbg::info(0) << "NVMe BP Box Number: " << boxNumber << std::endl;
    return status;
}

}  // namespace Tavo
