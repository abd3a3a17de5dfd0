#include "hwaccess/IPMI/SDR_Commands.h"

#include <algorithm>
#include <cstddef>

#include "foundation/Debugger.h"
#include "foundation/Utility.h"

namespace IPMI {

namespace {

// Bytes of a record, counted from 1.
enum RecordByte : std::size_t {
    RECORD_TYPE = 4,
    OWNER_ID = 6,
    FRU_DEVICE_ID = 7,
    OWNER_LUN_AND_CHANNEL = 7,
    SENSOR_NUMBER = 8,
    ENTITY_ID = 9,
    ENTITY_INSTANCE = 10,
    SENSOR_TYPE = 13,
    READING_TYPE = 14,
    BASE_UNIT = 22,
    LINEARIZATION = 24,
    M_AND_TOLERANCE = 25,
    B_ACCURACY_AND_EXPONENTS = 27,
    LAST_FACTOR = 30,
    COMPACT_NAME_CODE = 32,
    FULL_NAME_CODE = 48
};

constexpr std::size_t MAXIMUM_NAME_LENGTH = 16;

constexpr UINT8 BITS_6_AND_7 = 0xC0;
constexpr UINT8 BIT_6_SET = 0x40;
constexpr UINT8 BITS_0_TO_4 = 0x1F;
constexpr UINT8 BITS_0_TO_1 = 0x03;

}  // namespace

SDR_Command::SDR_Command(const std::string& className, UINT8 netFn, UINT8 command,
                         const TransportPtr& transport, UINT16 recordID)
    : Command(("IPMI::" + className + "::" + className + "(IPMI::TransportPtr, UINT16)").c_str(), transport),
      className("IPMI::" + className),
      netFn(netFn),
      command(command),
      recordID(recordID) {}

EventStatus SDR_Command::execute() {
    SDR_Request request = {.reservationID = 0, .recordID = recordID, .offset = 0, .bytesToRead = 0xFF};
    const WrappingByteBuffer requestBytes(request);
    WrappingByteBuffer responseBytes(response);
    const EventStatus status =
        exchange((className + "::execute").c_str(), netFn, command, requestBytes, responseBytes, [&] {
            // Else all readings would be 0, or device 0 would be meant.
            std::size_t needed = offsetof(SDR_Response, record);
            if (getRecordType() == FULL_SDR_RECORD) needed += LAST_FACTOR;
            if (getRecordType() == FRU_DEVICE_RECORD_TYPE) needed += FRU_DEVICE_ID;
            return getResponseLength() >= needed;
        });
    if (response.completionCode == IPMI_NO_ERROR)
        dbg::info(0) << "SDR Response Buffer: \n"
                     << Utility::hexdump(responseBytes.begin(), responseBytes.end(), true, 16) << std::endl;
    return status;
}

void SDR_Command::check(const std::string& type, const std::string& getter) const {
    checkValid("virtual " + type + " " + className + "::" + getter);
}

UINT8 SDR_Command::read(const char* getter, std::size_t byte, bool isInRecord) const {
    check("UINT8", std::string(getter) + "()");
    return isInRecord ? response.record[byte - 1] : 0;
}

bool SDR_Command::isSensorRecord() const {
    return getRecordType() == FULL_SDR_RECORD || getRecordType() == COMPACT_SDR_RECORD;
}

UINT16 SDR_Command::getNextRecordID() const {
    check("UINT16", "getNextRecordID()");
    dbg::info(0) << "SDR Next Record ID: " << std::to_string(response.nextRecordID) << std::endl;
    return response.nextRecordID;
}

UINT8 SDR_Command::getEntityID() const {
    return read("getEntityID", ENTITY_ID, isSensorRecord());
}

UINT8 SDR_Command::getEntityInstance() const {
    return read("getEntityInstance", ENTITY_INSTANCE, isSensorRecord());
}

UINT8 SDR_Command::getSensorNumber() const {
    return read("getSensorNumber", SENSOR_NUMBER);
}

UINT8 SDR_Command::getSensorType() const {
    return read("getSensorType", SENSOR_TYPE, isSensorRecord());
}

UINT8 SDR_Command::getReadingType() const {
    return read("getReadingType", READING_TYPE, isSensorRecord());
}

UINT8 SDR_Command::getSensorUnits() const {
    return read("getSensorUnits", BASE_UNIT, isSensorRecord());
}

std::string SDR_Command::getSensorID_String() const {
    check("std::string", "getSensorID_String()");
    if (!isSensorRecord()) return "";
    const std::size_t codeByte = getRecordType() == FULL_SDR_RECORD ? FULL_NAME_CODE : COMPACT_NAME_CODE;
    const UINT8 code = response.record[codeByte - 1];
    const UINT8* const begin = response.record + codeByte;
    const std::size_t offset = offsetof(SDR_Response, record) + codeByte;
    const std::size_t length = std::min({std::size_t(code & BITS_0_TO_4), MAXIMUM_NAME_LENGTH,
                                         getResponseLength() - std::min(getResponseLength(), offset)});
    std::string name(begin, begin + length);
    const bool isBCD = (code & BITS_6_AND_7) == BIT_6_SET;
    if (isBCD) name = Utility::convertBCD_ToASCII(name);
    dbg::info(0) << "Sensor ID String length: " << std::to_string(length) << std::endl;
    dbg::info(0) << "Sensor ID String" << (isBCD ? "(BCD): " : ": ") << name << std::endl;
    return name;
}

UINT8 SDR_Command::getSensorOwnerID() const {
    return read("getSensorOwnerID", OWNER_ID);
}

UINT8 SDR_Command::getSensorOwnerLUN() const {
    return read("getSensorOwnerLUN", OWNER_LUN_AND_CHANNEL) & BITS_0_TO_1;
}

UINT8 SDR_Command::getSensorChannel() const {
    return read("getSensorChannel", OWNER_LUN_AND_CHANNEL) >> 4;
}

UINT8 SDR_Command::getLinearization() const {
    return read("getLinearization", LINEARIZATION, getRecordType() == FULL_SDR_RECORD);
}

UINT16 SDR_Command::getM_tolerance() const {
    check("UINT16", "getM_tolerance()");
    if (getRecordType() != FULL_SDR_RECORD) return 0;
    const UINT8* const bytes = response.record + M_AND_TOLERANCE - 1;
    return bytes[0] | bytes[1] << 8;
}

UINT32 SDR_Command::getB_accuracy_exp_direction_rExp_bExp() const {
    check("UINT32", "getB_accuracy_exp_direction_rExp_bExp()");
    if (getRecordType() != FULL_SDR_RECORD) return 0;
    const UINT8* const bytes = response.record + B_ACCURACY_AND_EXPONENTS - 1;
    return bytes[0] | bytes[1] << 8 | bytes[2] << 16 | UINT32(bytes[3]) << 24;
}

void SDR_Command::getSDR_DataBuffer(ByteVector& bytes) const {
    check("void", "getSDR_DataBuffer(ByteVector&)");
    const UINT8* const begin = reinterpret_cast<const UINT8*>(&response);
    bytes.assign(begin, begin + sizeof response);
}

UINT16 SDR_Command::getRecordID() const {
    return recordID == FIRST_SDR_RECORD ? response.record[0] | response.record[1] << 8 : recordID;
}

UINT8 SDR_Command::getRecordType() const {
    return response.record[RECORD_TYPE - 1];
}

UINT8 SDR_Command::getFruID() const {
    return getRecordType() == FRU_DEVICE_RECORD_TYPE ? response.record[FRU_DEVICE_ID - 1] : 0;
}

}  // namespace IPMI
