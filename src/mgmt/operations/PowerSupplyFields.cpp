// Fields of a power supply's inventory data. Each is read straight from the supply, or through its
// microcontroller (the operations with "uC").
#include <algorithm>

#include "foundation/Utility.h"
#include "mgmt/operations/I2C.h"
#include "mgmt/operations/I2C_Requests.h"

namespace Tavo {

namespace {

constexpr char ASKING[] = "calling commandPtr->getI2C_Data()";

void log(const std::string& text) {
    dbg::info(0) << text << std::endl;
}

std::string dump(const ByteVector& bytes) {
    return Utility::hexdump(bytes, true, 16);
}

std::string textOf(const ByteVector& bytes) {
    return std::string(bytes.begin(), bytes.end());
}

/// Supplies without a serial number have anything there. ASCII alone: the host's locale doesn't count.
bool isSerialNumber(const ByteVector& bytes) {
    return std::all_of(bytes.begin(), bytes.end(), [](UINT8 character) {
        return (character >= '0' && character <= '9') || (character >= 'A' && character <= 'Z') ||
               (character >= 'a' && character <= 'z');
    });
}

}  // namespace

EventStatus Tavo_Operations::readPowerSupplyField(const char* signature, UINT8 bus, UINT8 address,
                                                  UINT8 offset, UINT8 length, const FieldReader& read) {
    return guardOperation(signature, [&](EventStatus& status) {
        const ByteVector bytes =
            transferI2C(*commandFactory, bus, address, I2C_PowerSupplyFRUData(offset), length, false, status);
        if (!status.hasFailureEvents()) read(bytes);
    });
}

EventStatus Tavo_Operations::readPowerSupplyField_uC(const char* signature, UINT8 bus, UINT8 address,
                                                     UINT8 offset, UINT8 length, const FieldReader& read) {
    return guardOperation(signature, [&](EventStatus& status) {
        ByteVector bytes(length);
        status = readFRU_uC(address, bus, offset, length, bytes);
        if (!status.hasFailureEvents()) read(bytes);
    });
}

EventStatus Tavo_Operations::getPowerSupplySerialNumber(UINT8& bus, UINT8& address,
                                                        std::string& serialNumber) {
    return readPowerSupplyField(
        "virtual EventStatus Tavo::Tavo_Operations::getPowerSupplySerialNumber(UINT8&, UINT8&, "
        "std::__cxx11::string&)",
        bus, address, PS_FRU_SERIAL_NUMBER_OFFSET, PS_SERIAL_NUMBER_LEN, [&](const ByteVector& bytes) {
            log(ASKING);
            if (!isSerialNumber(bytes)) return;
            serialNumber = textOf(bytes);
            log("serialNumberString = " + serialNumber);
        });
}

EventStatus Tavo_Operations::getPsSerialNumber_uC(UINT8& bus, UINT8& address, std::string& serialNumber) {
    return readPowerSupplyField_uC(
        "virtual EventStatus Tavo::Tavo_Operations::getPsSerialNumber_uC(UINT8&, UINT8&, "
        "std::__cxx11::string&)",
        bus, address, PS_FRU_SERIAL_NUMBER_OFFSET, PS_SERIAL_NUMBER_LEN, [&](const ByteVector& bytes) {
            if (!isSerialNumber(bytes)) return;
            serialNumber = textOf(bytes);
            log("serialNumberString = " + serialNumber);
        });
}

EventStatus Tavo_Operations::getPowerSupplySparePartNumber(UINT8& bus, UINT8& address,
                                                           std::string& sparePartNumber) {
    return readPowerSupplyField(
        "virtual EventStatus Tavo::Tavo_Operations::getPowerSupplySparePartNumber(UINT8&, UINT8&, "
        "std::__cxx11::string&)",
        bus, address, PS_FRU_SPARE_PART_NUMBER_OFFSET, PS_SPARE_PART_NUMBER_LEN,
        [&](const ByteVector& bytes) {
            log("calling commandPtr->getReadData()");
            sparePartNumber = textOf(bytes);
            log("sparePartNumberString = " + sparePartNumber);
        });
}

EventStatus Tavo_Operations::getPsSparePartNumber_uC(UINT8& bus, UINT8& address,
                                                     std::string& sparePartNumber) {
    return readPowerSupplyField_uC(
        "virtual EventStatus Tavo::Tavo_Operations::getPsSparePartNumber_uC(UINT8&, UINT8&, "
        "std::__cxx11::string&)",
        bus, address, PS_FRU_SPARE_PART_NUMBER_OFFSET, PS_SPARE_PART_NUMBER_LEN,
        [&](const ByteVector& bytes) {
            sparePartNumber = textOf(bytes);
            log("sparePartNumberString = " + sparePartNumber);
        });
}

EventStatus Tavo_Operations::isPowerSupplyRedundancySupported(UINT8& bus, UINT8& address, bool& isSupported) {
    return readPowerSupplyField(
        "virtual EventStatus Tavo::Tavo_Operations::isPowerSupplyRedundancySupported(UINT8&, UINT8&, bool&)",
        bus, address, PS_FRU_REDUNDANCY_BIT_OFFSET, PS_BINARY_FLAGS_LEN, [&](const ByteVector& bytes) {
            log(ASKING);
            isSupported = bytes.at(0) & 0x08;
            log(std::string("PS Redundancy Support FRU Flag = ") + (isSupported ? "1" : "0"));
            log("PS Binary Flag Byte FRU Data = " + dump(bytes));
        });
}

EventStatus Tavo_Operations::getPowerSupplyType(UINT8& bus, UINT8& address, bool& typeFlag) {
    return readPowerSupplyField(
        "virtual EventStatus Tavo::Tavo_Operations::getPowerSupplyType(UINT8&, UINT8&, bool&)", bus, address,
        PS_FRU_OFFSET, PS_BINARY_FLAGS_LEN, [&](const ByteVector& bytes) {
            log(" PS getPowerSupplyType Data = " + dump(bytes));
            log("  PS getPowerSupplyType Data readData[0]  = " + std::to_string(bytes.at(0)));
            typeFlag = bytes.at(0) & 0x80;
        });
}

EventStatus Tavo_Operations::getPowerSupplyType_uC(UINT8& bus, UINT8& address, bool& typeFlag) {
    return readPowerSupplyField_uC(
        "virtual EventStatus Tavo::Tavo_Operations::getPowerSupplyType_uC(UINT8&, UINT8&, bool&)", bus,
        address, PS_FRU_OFFSET, PS_BINARY_FLAGS_LEN, [&](const ByteVector& bytes) {
            log("PS getPowerSupplyType_uC Data = " + dump(bytes));
            typeFlag = bytes.at(0) & 0x80;
        });
}

EventStatus Tavo_Operations::getPowerSupplyFeatureClass(UINT8& bus, UINT8& address, UINT8& featureClass) {
    return readPowerSupplyField(
        "virtual EventStatus Tavo::Tavo_Operations::getPowerSupplyFeatureClass(UINT8&, UINT8&, UINT8&)", bus,
        address, PS_FRU_FEATURE_CLASS, PS_BINARY_FLAGS_LEN, [&](const ByteVector& bytes) {
            log(" PS getPowerSupplyFeatureClass Data = " + dump(bytes));
            featureClass = bytes.at(0);
            log("  PS getPowerSupplyFeatureClass Data readData[0]  = " + std::to_string(featureClass));
        });
}

EventStatus Tavo_Operations::getPSFeatureClass_uC(UINT8& bus, UINT8& address, UINT8& featureClass) {
    return readPowerSupplyField_uC(
        "virtual EventStatus Tavo::Tavo_Operations::getPSFeatureClass_uC(UINT8&, UINT8&, UINT8&)", bus,
        address, PS_FRU_FEATURE_CLASS, PS_BINARY_FLAGS_LEN, [&](const ByteVector& bytes) {
            log("PS getPowerSupplyFeatureClass Data = " + dump(bytes));
            featureClass = bytes.at(0);
        });
}

EventStatus Tavo_Operations::getPowerSupplyFirmwareVersion(UINT8& bus, UINT8& address,
                                                           std::string& firmwareVersion) {
    return guardOperation(
        "virtual EventStatus Tavo::Tavo_Operations::getPowerSupplyFirmwareVersion(UINT8&, UINT8&, "
        "std::__cxx11::string&)",
        [&](EventStatus& status) {
            const ByteVector bytes =
                transferI2C(*commandFactory, bus, address, I2C_UCPicData(address, PS_FIRMWARE_OFFSET),
                            PS_FIRMWARE_LEN, false, status);
            if (status.hasFailureEvents()) return;
            log(ASKING);
            firmwareVersion = Utility::formatText("%1%.%2%", bytes.at(1) >> 4, bytes.at(1) & 0x0F);
        });
}

EventStatus Tavo_Operations::getPsFirmwareVersion_uC(UINT8& bus, UINT8& address,
                                                     std::string& firmwareVersion) {
    return guardOperation(
        "virtual EventStatus Tavo::Tavo_Operations::getPsFirmwareVersion_uC(UINT8&, UINT8&, "
        "std::__cxx11::string&)",
        [&](EventStatus& status) {
            constexpr UINT8 REGISTERS = sizeof PS_FIRMWARE_REGISTER_OFFSET;
            const PowerSupplyRegisterRead_uC request(address, PS_READ_REGISTER_COMMAND,
                                                     PS_FIRMWARE_REGISTER_OFFSET, REGISTERS);
            // Two bytes for each register, and one in front of them that tells which hold the version.
            const ByteVector bytes =
                transferI2C(*commandFactory, bus, address, request, 2 * REGISTERS + 1, false, status);
            if (status.hasFailureEvents()) return;
            log(ASKING);
            log("PS FW -> " + dump(bytes));
            const std::size_t minor = bytes.at(0) & 0x02 ? 6 : 2;
            firmwareVersion = Utility::formatText("%1%.%2%", bytes.at(minor + 1), bytes.at(minor));
        });
}

}  // namespace Tavo
