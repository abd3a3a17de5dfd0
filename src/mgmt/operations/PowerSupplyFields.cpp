// Fields of a power supply's inventory data, a row each. They are read straight from the supply or, by the
// operations with "uC", through its microcontroller.
#include <algorithm>

#include "foundation/Utility.h"
#include "mgmt/operations/I2C.h"
#include "mgmt/operations/I2C_Requests.h"

namespace Tavo {

namespace {

struct Field {
    UINT8 offset;
    UINT8 length;
    UINT8 mask = 0xFF;  // of a flag
    bool isAlphanumeric = false;
};
constexpr Field SERIAL_NUMBER = {PS_FRU_SERIAL_NUMBER_OFFSET, PS_SERIAL_NUMBER_LEN, 0xFF, true};
constexpr Field SPARE_PART_NUMBER = {PS_FRU_SPARE_PART_NUMBER_OFFSET, PS_SPARE_PART_NUMBER_LEN};
constexpr Field REDUNDANCY = {PS_FRU_REDUNDANCY_BIT_OFFSET, PS_BINARY_FLAGS_LEN, 0x08};
constexpr Field TYPE = {PS_FRU_OFFSET, PS_BINARY_FLAGS_LEN, 0x80};
constexpr Field FEATURE_CLASS = {PS_FRU_FEATURE_CLASS, PS_BINARY_FLAGS_LEN};

enum Road : bool { STRAIGHT, MICROCONTROLLER };

/// A line of the log: a text and what follows it.
enum Subject { NOTHING, VALUE, FIRST_BYTE, BYTES };
struct Line {
    const char* text;
    Subject subject = NOTHING;
};
constexpr char ASKING[] = "calling commandPtr->getI2C_Data()";

std::string dump(const ByteVector& bytes) {
    return Utility::hexdump(bytes, true, 16);
}

void assign(std::string& value, const Field&, const ByteVector& bytes) {
    value.assign(bytes.begin(), bytes.end());
}
void assign(bool& value, const Field& field, const ByteVector& bytes) {
    value = bytes.at(0) & field.mask;
}
void assign(UINT8& value, const Field&, const ByteVector& bytes) {
    value = bytes.at(0);
}

template <typename Value>
void takeField(const Field& field, const ByteVector& bytes, Value& value, std::initializer_list<Line> lines) {
    // Supplies without a serial number have anything there.
    const bool isValid = !field.isAlphanumeric || std::all_of(bytes.begin(), bytes.end(), isLetterOrDigit);
    if (isValid) assign(value, field, bytes);
    for (const auto& [text, subject] : lines) {
        if (subject == VALUE && !isValid) continue;
        std::string end;
        if (subject == VALUE) end = Utility::stringify(value);
        if (subject == FIRST_BYTE) end = Utility::stringify(bytes.at(0));
        if (subject == BYTES) end = dump(bytes);
        dbg::info(0) << text << end << std::endl;
    }
}

}  // namespace

ByteVector Tavo_Operations::readPowerSupply(bool throughMicrocontroller, UINT8 bus, UINT8 address,
                                            UINT8 offset, UINT8 length, EventStatus& status) {
    if (!throughMicrocontroller)
        return transferI2C(*commandFactory, bus, address, I2C_PowerSupplyFRUData(offset), length, false,
                           status);
    ByteVector bytes(length);
    status = readFRU_uC(address, bus, offset, length, bytes);
    return bytes;
}

#define FIELD(type, typeName, operation, road, field, ...)                                              \
    EventStatus Tavo_Operations::operation(UINT8& bus, UINT8& address, type& value) {                   \
        return guardOperation(                                                                          \
            "virtual EventStatus Tavo::Tavo_Operations::" #operation "(UINT8&, UINT8&, " typeName "&)", \
            [&](EventStatus& status) {                                                                  \
                const ByteVector bytes =                                                                \
                    readPowerSupply(road, bus, address, field.offset, field.length, status);            \
                if (!status.hasFailureEvents()) takeField(field, bytes, value, {__VA_ARGS__});          \
            });                                                                                         \
    }
#define TEXT_FIELD(...) FIELD(std::string, "std::__cxx11::string", __VA_ARGS__)
#define FLAG_FIELD(...) FIELD(bool, "bool", __VA_ARGS__)
#define BYTE_FIELD(...) FIELD(UINT8, "UINT8", __VA_ARGS__)

TEXT_FIELD(getPowerSupplySerialNumber, STRAIGHT, SERIAL_NUMBER, {ASKING}, {"serialNumberString = ", VALUE})
TEXT_FIELD(getPsSerialNumber_uC, MICROCONTROLLER, SERIAL_NUMBER, {"serialNumberString = ", VALUE})
TEXT_FIELD(getPowerSupplySparePartNumber, STRAIGHT, SPARE_PART_NUMBER, {"calling commandPtr->getReadData()"},
           {"sparePartNumberString = ", VALUE})
TEXT_FIELD(getPsSparePartNumber_uC, MICROCONTROLLER, SPARE_PART_NUMBER, {"sparePartNumberString = ", VALUE})
FLAG_FIELD(isPowerSupplyRedundancySupported, STRAIGHT, REDUNDANCY, {ASKING},
           {"PS Redundancy Support FRU Flag = ", VALUE}, {"PS Binary Flag Byte FRU Data = ", BYTES})
FLAG_FIELD(getPowerSupplyType, STRAIGHT, TYPE, {" PS getPowerSupplyType Data = ", BYTES},
           {"  PS getPowerSupplyType Data readData[0]  = ", FIRST_BYTE})
FLAG_FIELD(getPowerSupplyType_uC, MICROCONTROLLER, TYPE, {"PS getPowerSupplyType_uC Data = ", BYTES})
BYTE_FIELD(getPowerSupplyFeatureClass, STRAIGHT, FEATURE_CLASS,
           {" PS getPowerSupplyFeatureClass Data = ", BYTES},
           {"  PS getPowerSupplyFeatureClass Data readData[0]  = ", FIRST_BYTE})
BYTE_FIELD(getPSFeatureClass_uC, MICROCONTROLLER, FEATURE_CLASS,
           {"PS getPowerSupplyFeatureClass Data = ", BYTES})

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
            dbg::info(0) << ASKING << std::endl;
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
            dbg::info(0) << ASKING << std::endl;
            const std::string dumped = dump(bytes);
            dbg::info(0) << "PS FW -> " << dumped << std::endl;
            const std::size_t minor = bytes.at(0) & 0x02 ? 6 : 2;
            firmwareVersion = Utility::formatText("%1%.%2%", bytes.at(minor + 1), bytes.at(minor));
        });
}

}  // namespace Tavo
