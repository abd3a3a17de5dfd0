#include "mgmt/SMIF/MemoryModuleAccessCommand.h"

#include <algorithm>
#include <cstddef>

#include "events/Errors.h"
#include "events/Evt.h"
#include "foundation/Debugger.h"
#include "foundation/Utility.h"

namespace Tavo::SMIF {

namespace {

constexpr UINT16 MEMORY_MODULE_ACCESS_COMMAND = 0x8D;
constexpr unsigned int MAX_RETRIES = 5;
constexpr unsigned int SLEEP_RETRY_TIME = 60;  // seconds

enum SubType : UINT32 {
    READ_SPD = 1,
    READ_TEMPERATURE_SENSOR = 2,
    WRITE_SPD = 3,
    READ_POWER_CONTROLLER = 6,
    READ_HUB = 7
};

constexpr std::size_t DATA_SIZE = 512;
constexpr std::size_t DATA_SIZE_TAVO6 = 1024;
constexpr std::size_t TEMPERATURE_SENSOR_REGISTERS = 128;

constexpr std::size_t DDR_DEVICE_TYPE_OFFSET = 2;
constexpr std::size_t MODULE_TYPE_OFFSET = 3;
constexpr UINT8 NVM_DEVICE_TYPE = 0x0D;

/// The management processor can't do that. Only a write of one byte is worth another try.
constexpr UINT32 NOT_SUPPORTED = 0x80005;

constexpr const char* MODULE_TYPES[] = {
    nullptr,      "RDIMM",        "UDIMM",        "SO-DIMM",      "Micro-DIMM", "Mini-RDIMM",  "Mini-UDIMM",
    "Mini-CDIMM", "72b-SO-UDIMM", "72b-SO-RDIMM", "72b-SO-CDIMM", "LRDIMM",     "16b-SO-DIMM", "32b-SO-DIMM",
};

std::string dump(const UINT8* data, std::size_t size) {
    return Utility::hexdump(data, data + size, true, 16);
}

}  // namespace

/// Where the facts stand in the SPD of a generation of modules.
struct MemoryModuleAccessCommand::Layout {
    const char* name;
    UINT8 deviceType;
    UINT16 size;
    UINT16 identifier;  // ends with the serial number
    UINT16 serialNumber;
    UINT16 serialNumberEnd;
    UINT16 manufacturer;
    UINT16 location;
    UINT16 date;
    UINT16 partNumber;
    UINT16 partNumberSize;
    UINT16 revision;
    UINT16 revisionSize;
    UINT16 dramManufacturer;
    UINT16 dramStepping;  // 0: none
};

// Part numbers are one character shorter than the modules' own.
const MemoryModuleAccessCommand::Layout MemoryModuleAccessCommand::DDR3 = {
    "DDR3", 0x0B, 256, 117, 122, 126, 117, 119, 120, 128, 17, 146, 2, 148, 0};
const MemoryModuleAccessCommand::Layout MemoryModuleAccessCommand::DDR4 = {
    "DDR4", 0x0C, 512, 320, 325, 329, 320, 322, 323, 329, 19, 349, 1, 350, 352};
const MemoryModuleAccessCommand::Layout MemoryModuleAccessCommand::DDR5 = {
    "DDR5", 0x12, 1024, 512, 517, 521, 512, 514, 515, 521, 30, 551, 1, 552, 554};

/// The modules that a generation of management processors reads.
struct MemoryModuleAccessCommand::Generation {
    std::vector<const Layout*> layouts;
    UINT8 persistentMemoryType;
    UINT16 persistentMemorySize;
};

struct MemoryModuleAccessCommand::Request {
    ChannelInterfaceMessageHeader header = makeHeader<Request>(MEMORY_MODULE_ACCESS_COMMAND);
    UINT32 type = 0;
    UINT32 subType = 0;
    UINT32 dimmIndex = 0;
    UINT32 offset = 0;
    UINT32 length = 0;
    UINT8 dataBuffer[1024] = {};
};

#pragma pack(push, 1)
struct MemoryModuleAccessCommand::ResponseStart {
    ChannelInterfaceMessageHeader header;
    UINT32 errorCode = 0;
    char errorString[40] = {};
    UINT32 unused[4] = {};
    UINT16 moduleWord = 0;
    UINT8 moduleStatus = 0;  // 1: a module is there
    UINT8 moreUnused[15] = {};
    UINT16 spdSize = 0;  // since the sixth generation
    UINT8 rest[14] = {};
};
#pragma pack(pop)

MemoryModuleAccessCommand::MemoryModuleAccessCommand(ChannelInterfaceMessenger& messenger,
                                                     const TimeOperationsPtr& timeOperations, UINT32 type,
                                                     UINT32 subType, UINT32 dimmIndex, bool)
    : MemoryModuleAccessCommand(messenger, timeOperations, type, subType, dimmIndex, 0, 0, ByteVector()) {}

MemoryModuleAccessCommand::MemoryModuleAccessCommand(ChannelInterfaceMessenger& messenger,
                                                     const TimeOperationsPtr& timeOperations, UINT32 type,
                                                     UINT32 subType, UINT32 dimmIndex, UINT32 offset,
                                                     UINT32 length, const ByteVector& data)
    : messenger(messenger),
      timeOperations(timeOperations),
      type(type),
      subType(subType),
      dimmIndex(dimmIndex),
      offset(offset),
      length(length),
      writeData(data),
      image(DDR3.size) {}

EventStatus MemoryModuleAccessCommand::execute() {
    constexpr char SIGNATURE[] = "virtual EventStatus Tavo::SMIF::MemoryModuleAccessCommand::execute()";
    const Generation MODULES = {{&DDR3, &DDR4}, 0x14, 512};
    struct Response : ResponseStart {
        UINT8 dataBuffer[DATA_SIZE] = {};
    };
    static_assert(sizeof(Response) == 614);

    const boost::shared_ptr<ElapsedTimer> timer = timeOperations->createElapsedTimer();
    dbg::info(1) << SIGNATURE << ":" << std::endl;
    EventStatus status;
    Request request = createRequest(SIGNATURE);
    bool isEmpty = false;
    bool failed = true;
    for (unsigned int exchanges = 0; failed && exchanges < MAX_RETRIES; ++exchanges) {
        valid = false;
        Response response;
        WrappingByteBuffer responseBytes(response);
        dbg::info(2) << "retries: " << std::to_string(exchanges) << std::endl;
        exchangePackets(request, responseBytes);
        takeReply("  ", request, response);

        isEmpty = subType == READ_SPD && response.dataBuffer[0] == 0;
        if (subType == READ_SPD || subType == READ_TEMPERATURE_SENSOR)
            dbg::info(2) << "Printing response.dataBuffer" << std::endl
                         << dump(response.dataBuffer, DATA_SIZE) << std::endl;
        if (isEmpty)
            dbg::info(2) << "Undefined Number of Serial PD Bytes Written / SPD Device Size (SPD Byte 0). "
                            "Retrying..."
                         << std::endl;
        if (subType == READ_TEMPERATURE_SENSOR) {
            takeRegisters(response.dataBuffer, DATA_SIZE, DATA_SIZE);
            moduleWord = response.moduleWord;
            if (errorCode != 0)
                dbg::info(2) << "Failure in Reading the Temperature Sensor register data for ManfID and "
                                "RevID. Retrying..."
                             << std::endl;
        }
        if (!takeModule(response.dataBuffer, MODULES)) status.append(Evt::implementsOlderSpecification);
        failed = errorCode != 0 || isEmpty;
        if (failed) pauseAfterFailure();
    }
    // Without this, a module that was never read would have empty texts.
    if (isEmpty) status.append(Evt::smifErrorPerformingOperation);
    logElapsedTime(*timer);
    return status;
}

EventStatus MemoryModuleAccessCommand::execute_Tavo6() {
    constexpr char SIGNATURE[] = "virtual EventStatus Tavo::SMIF::MemoryModuleAccessCommand::execute_Tavo6()";
    const Generation MODULES = {{&DDR5}, 0x94, 1024};
    struct Response : ResponseStart {
        UINT8 dataBuffer[DATA_SIZE_TAVO6] = {};
    };
    static_assert(sizeof(Response) == 1126);
    static_assert(sizeof(Request) == 1052);
    struct Check {
        SubType subType;
        std::size_t registers;  // 0: the SPD itself
        const char* failure;
    };
    constexpr Check CHECKS[] = {
        {READ_SPD, 0,
         "Failure in SPD Read (subType == 1 && response.errorCode != 0) OR Undefined Number of SPD Bytes "
         "Written / SPD Device Size (SPD Byte 0). Retrying..."},
        {READ_TEMPERATURE_SENSOR, TEMPERATURE_SENSOR_REGISTERS,
         "Failure in Reading the Temperature Sensor registers data for ManfID and RevID. Retrying..."},
        {READ_POWER_CONTROLLER, DATA_SIZE_TAVO6, "Failure in Reading the PMIC registers data. Retrying..."},
        {READ_HUB, DATA_SIZE_TAVO6, "Failure in Reading the SPD Hub MR registers data. Retrying..."},
    };

    const boost::shared_ptr<ElapsedTimer> timer = timeOperations->createElapsedTimer();
    dbg::info(1) << SIGNATURE << ":" << std::endl;
    dbg::info(1) << "Time: " << timeOperations->getCurrentTime() << std::endl;
    dbg::info(1) << dbg::Debugger::getCallStackTracer()->getCallStack() << std::endl;
    dbg::info(1) << "Size of MemoryModuleAccessRequest struct: " << std::to_string(sizeof(Request))
                 << std::endl;
    EventStatus status;
    Request request = createRequest(SIGNATURE);
    bool checkFailed = false;
    bool again = true;
    for (unsigned int exchanges = 0; again && exchanges < MAX_RETRIES; ++exchanges) {
        valid = false;
        Response response;
        WrappingByteBuffer responseBytes(response);
        dbg::info(2) << "retries: " << std::to_string(exchanges) << std::endl;
        for (const auto& [label, value] :
             {std::pair<const char*, UINT32>("request.header.length: ", request.header.length),
              {"request.type: ", type},
              {"request.subType: ", subType},
              {"request.dimmIndex: ", dimmIndex},
              {"request.offset: ", offset},
              {"request.length: ", length}})
            dbg::info(1) << label << std::to_string(value) << std::endl;
        exchangePackets(request, responseBytes);
        takeReply("", request, response);
        dbg::info(2) << "response.spdSize = " << std::to_string(response.spdSize) << std::endl;
        checkFailed = response.header.length < offsetof(ResponseStart, errorString);  // no error code came

        const bool isDDR5 = response.dataBuffer[DDR_DEVICE_TYPE_OFFSET] == DDR5.deviceType;
        if (isDDR5) {
            dbg::info(0) << "DDR5 device type detected." << std::endl;
            moduleWord = response.moduleWord;
        }
        if (!takeModule(response.dataBuffer, MODULES) && errorCode != 0) {
            status.append(Evt::implementsOlderSpecification);
            const std::string line = std::string(SIGNATURE) + ": errorCode = " + std::to_string(errorCode) +
                                     ", errorString = " + errorString;
            dbg::info(2) << line << std::endl;
            dbg::err(0) << line << std::endl;
        }
        const std::string image =
            dump(response.dataBuffer, std::min<std::size_t>(response.spdSize, DATA_SIZE_TAVO6));
        dbg::info(2) << "Printing response.dataBuffer" << std::endl << image << std::endl;
        for (const Check& check : CHECKS) {
            if (check.subType != subType) continue;
            if (check.registers == 0) {
                dbg::info(2) << "Subtype 1: Printing response.dataBuffer" << std::endl << image << std::endl;
            } else {
                takeRegisters(response.dataBuffer, check.registers, DATA_SIZE_TAVO6);
                dbg::info(2) << dump(response.dataBuffer, check.registers) << std::endl;
            }
            if (subType == READ_TEMPERATURE_SENSOR || subType == READ_POWER_CONTROLLER)
                moduleWord = response.moduleWord;
            checkFailed |= errorCode != 0 || (subType == READ_SPD && response.dataBuffer[0] == 0);
            if (checkFailed) dbg::info(2) << check.failure << std::endl;
        }
        again =
            errorCode == NOT_SUPPORTED ? subType == WRITE_SPD && length == 1 : errorCode != 0 || checkFailed;
        if (again) pauseAfterFailure();
    }
    if (checkFailed) {
        dbg::info(2) << "Retries for SPD Read exhausted: Failing SPD Read..." << std::endl;
        status.append(Evt::smifErrorPerformingOperation);
    }
    logElapsedTime(*timer);
    return status;
}

MemoryModuleAccessCommand::Request MemoryModuleAccessCommand::createRequest(const char* where) const {
    // The management processor would take zeros for what is missing, and write them into the module.
    if (length > writeData.size())
        throw err::SoftwareInvalidArgument(where, "The length is beyond the data", "length",
                                           std::to_string(length));
    Request request;
    request.type = type;
    request.subType = subType;
    request.dimmIndex = dimmIndex;
    request.offset = offset;
    request.length = length;
    ByteVector data(writeData);
    if (!data.empty())
        copyIntoRequest(where, WrappingByteBuffer(data.data(), data.size()), request.dataBuffer);
    return request;
}

void MemoryModuleAccessCommand::exchangePackets(Request& request, ByteBuffer& response) const {
    dbg::info(2) << "Sleeping for 1 second." << std::endl;
    timeOperations->sleepMilliseconds(1000);
    WrappingByteBuffer requestBytes(request);
    messenger.sendReceive(requestBytes, response, true);
}

void MemoryModuleAccessCommand::takeReply(const char* margin, const Request& request,
                                          const ResponseStart& response) {
    valid = true;
    errorCode = response.errorCode;
    errorString = readText(response.errorString);
    modulePresent = response.moduleStatus == 1;
    const std::pair<const char*, std::string> values[] = {
        {"request.sequence = ", std::to_string(request.header.sequence)},
        {"response.sequence = ", std::to_string(response.header.sequence)},
        {"response.errorCode = ", std::to_string(errorCode)},
        {"response.errorString = ", errorString},
        {"response.moduleStatus = ", std::to_string(response.moduleStatus)},
    };
    for (const auto& [name, value] : values) dbg::info(2) << margin << name << value << std::endl;
}

/// False for a module that this generation of management processors doesn't know.
bool MemoryModuleAccessCommand::takeModule(const UINT8* data, const Generation& generation) {
    const UINT8 deviceType = data[DDR_DEVICE_TYPE_OFFSET];
    for (const Layout* known : generation.layouts) {
        if (known->deviceType != deviceType) continue;
        layout = serialNumberLayout = known;
        spdSize = known->size;
        dataBuffer.assign(data, data + spdSize);
        image = dataBuffer;
        return true;
    }
    if (deviceType != NVM_DEVICE_TYPE || data[MODULE_TYPE_OFFSET] != generation.persistentMemoryType)
        return false;
    spdSize = generation.persistentMemorySize;
    dataBuffer.assign(data, data + spdSize);
    return true;
}

/// Fills up with zeros.
void MemoryModuleAccessCommand::takeRegisters(const UINT8* data, std::size_t registers, std::size_t size) {
    dataBuffer.assign(data, data + registers);
    dataBuffer.resize(size);
}

void MemoryModuleAccessCommand::pauseAfterFailure() const {
    dbg::info(2) << "Retrying DIMM " << std::to_string(dimmIndex) << std::endl;
    dbg::info(2) << "Sleeping for " << std::to_string(SLEEP_RETRY_TIME) << " seconds." << std::endl;
    timeOperations->sleepMilliseconds(SLEEP_RETRY_TIME * 1000);
}

void MemoryModuleAccessCommand::logElapsedTime(const ElapsedTimer& timer) const {
    dbg::info(2) << "Time elapsed: " << std::to_string(timer.getElapsedDuration().total_seconds())
                 << " seconds." << std::endl;
}

void MemoryModuleAccessCommand::checkGetter(const char* getter) const {
    // Returns and parameters are written as the compiler writes them.
    const std::string text(getter);
    const std::size_t name = text.rfind(' ', text.find('(')) + 1;
    checkValid("virtual " + text.substr(0, name) +
               "Tavo::SMIF::MemoryModuleAccessCommand::" + text.substr(name));
}

UINT32 MemoryModuleAccessCommand::getErrorCode() {
    checkGetter("UINT32 getErrorCode()");
    return errorCode;
}

std::string MemoryModuleAccessCommand::readDigits(const char* getter, UINT16 start, UINT16 end) const {
    checkGetter(getter);
    std::string digits;
    for (std::size_t index = start; index < std::min<std::size_t>(end, dataBuffer.size()); ++index)
        digits += Utility::hexify(dataBuffer[index], false);
    return digits;
}

std::string MemoryModuleAccessCommand::getSerialNumber() {
    const Layout* const known = serialNumberLayout;
    return readDigits("std::__cxx11::string getSerialNumber()", known ? known->serialNumber : 0,
                      known ? known->serialNumberEnd : 0);
}

std::string MemoryModuleAccessCommand::getUniqueModuleIdentifier() {
    const Layout* const known = serialNumberLayout;
    return readDigits("std::__cxx11::string getUniqueModuleIdentifier()", known ? known->identifier : 0,
                      known ? known->serialNumberEnd : 0);
}

std::string MemoryModuleAccessCommand::getModuleType() {
    checkGetter("std::__cxx11::string getModuleType()");
    const std::size_t code = dataBuffer.size() > MODULE_TYPE_OFFSET ? dataBuffer[MODULE_TYPE_OFFSET] : 0;
    return code != 0 && code < std::size(MODULE_TYPES) ? MODULE_TYPES[code] : "Undefined";
}

ByteVector MemoryModuleAccessCommand::getDimmSpd() {
    checkGetter("ByteVector getDimmSpd()");
    const std::size_t size = std::min<std::size_t>(spdSize, dataBuffer.size());
    return ByteVector(dataBuffer.begin(), dataBuffer.begin() + static_cast<std::ptrdiff_t>(size));
}

UINT8 MemoryModuleAccessCommand::getDimmDeviceType() const {
    checkGetter("UINT8 getDimmDeviceType() const");
    for (const Layout* known : {&DDR3, &DDR4, &DDR5})
        if (known->size == spdSize) return known->deviceType;
    return 0;
}

std::string MemoryModuleAccessCommand::getDimmDeviceTypeStr() {
    checkGetter("std::__cxx11::string getDimmDeviceTypeStr()");
    for (const Layout* known : {&DDR3, &DDR4, &DDR5})
        if (known->size == spdSize) return known->name;
    return "Unknown";
}

void MemoryModuleAccessCommand::readPair(const char* getter, UINT16 start, UINT8& first,
                                         UINT8& second) const {
    checkGetter(getter);
    first = image.at(start);
    second = image.at(start + 1u);
}

void MemoryModuleAccessCommand::getManufacturerIdCode(UINT8& first, UINT8& second) {
    readPair("void getManufacturerIdCode(UINT8&, UINT8&)", layout->manufacturer, first, second);
}

void MemoryModuleAccessCommand::getModuleManufacturingDate(UINT8& first, UINT8& second) {
    readPair("void getModuleManufacturingDate(UINT8&, UINT8&)", layout->date, first, second);
}

void MemoryModuleAccessCommand::getDramManufacturerIdCode(UINT8& first, UINT8& second) {
    readPair("void getDramManufacturerIdCode(UINT8&, UINT8&)", layout->dramManufacturer, first, second);
}

UINT8 MemoryModuleAccessCommand::getModuleTotalMemoryCapacity() {
    checkGetter("UINT8 getModuleTotalMemoryCapacity()");
    return image.at(4) & 0x0F;
}

UINT8 MemoryModuleAccessCommand::getModuleManufacturingLocation() {
    checkGetter("UINT8 getModuleManufacturingLocation()");
    return image.at(layout->location);
}

std::string MemoryModuleAccessCommand::getModulePartNumber() {
    checkGetter("std::__cxx11::string getModulePartNumber()");
    constexpr const char* WHITESPACE = " \t\n\v\f\r";
    const auto start = image.begin() + layout->partNumber;
    const std::string field(start, start + layout->partNumberSize);
    const std::size_t begin = field.find_first_not_of(WHITESPACE);
    if (begin == std::string::npos) return "";
    return field.substr(begin, field.find_first_of(WHITESPACE, begin) - begin);
}

std::string MemoryModuleAccessCommand::getModuleRevisionCode() {
    checkGetter("std::__cxx11::string getModuleRevisionCode()");
    std::string digits;
    for (UINT16 index = 0; index < layout->revisionSize; ++index)
        digits = Utility::hexify(image.at(layout->revision + index), false) + digits;
    return digits;
}

UINT8 MemoryModuleAccessCommand::getDramStepping() {
    checkGetter("UINT8 getDramStepping()");
    return layout->dramStepping ? image.at(layout->dramStepping) : UINT8(0);
}

void MemoryModuleAccessCommand::getManfIDandRevID(UINT16& manufacturer, UINT16& revision, UINT16& word) {
    checkGetter("void getManfIDandRevID(UINT16&, UINT16&, UINT16&)");
    manufacturer = static_cast<UINT16>(dataBuffer.at(12) << 8 | dataBuffer.at(13));
    revision = static_cast<UINT16>(dataBuffer.at(14) << 8 | dataBuffer.at(15));
    word = moduleWord;
}

void MemoryModuleAccessCommand::readVendorAndRevision(const char* getter, UINT16& vendor,
                                                      UINT16& revision) const {
    checkGetter(getter);
    vendor = static_cast<UINT16>(dataBuffer.at(2) << 8 | dataBuffer.at(1));
    revision = dataBuffer.at(0);
}

void MemoryModuleAccessCommand::getMRHubVendorIDandRevID(UINT16& vendor, UINT16& revision) {
    readVendorAndRevision("void getMRHubVendorIDandRevID(UINT16&, UINT16&)", vendor, revision);
}

void MemoryModuleAccessCommand::getPMICVendorIDandRevID(UINT16& vendor, UINT16& revision) {
    readVendorAndRevision("void getPMICVendorIDandRevID(UINT16&, UINT16&)", vendor, revision);
}

bool MemoryModuleAccessCommand::isModulePresent() {
    checkGetter("bool isModulePresent()");
    return modulePresent;
}

std::string MemoryModuleAccessCommand::getErrorString() {
    checkGetter("std::__cxx11::string getErrorString()");
    return errorString;
}

}  // namespace Tavo::SMIF
