// What the management processor keeps in its EEPROM. These operations let exceptions pass.
#include <boost/algorithm/string/trim.hpp>

#include <algorithm>
#include <fstream>

#include "events/Evt.h"
#include "foundation/Utility.h"
#include "mgmt/operations/CommandOperation.h"

namespace Tavo {

namespace {

typedef SMIF::Access_Tavo_EEPROM_Command Access;

struct Field {
    std::size_t offset;
    const char* name;
};
constexpr Field SERIAL_NUMBER = {4, "serial number"};
constexpr Field PASSWORD = {64, "password"};
constexpr std::size_t FIELD_SIZE = 24;  // with a zero byte at its end

void execute(Access& command, EventStatus& status) {
    if (!executeCommand(command, status)) return;
    const UINT32 code = command.getErrorCode();
    switch (code) {
        case 0:
            dbg::info(0) << "Access_Tavo_EEPROM_Command successful." << std::endl;
            break;
        case 1:
            status.append(Evt::smifErrorWithRequestedOperation);
            dbg::info(0) << "Error with requested operation: " << code << std::endl;
            break;
        case 2:
            status.append(Evt::smifErrorPerformingOperation);
            dbg::info(0) << "Error performing operation: " << code << std::endl;
            break;
        default:
            status.append(Evt::unknownErrorCode);
            dbg::info(0) << "Unknown error: " << code << std::endl;
    }
}

/// The password is masked in a copy: the block itself may be written back.
void logBlock(ByteVector block) {
    std::fill_n(block.begin() + PASSWORD.offset, FIELD_SIZE, UINT8(0));
    const std::string dump = Utility::hexdump(block, true, 16);
    dbg::info(0) << "Eeprom data:" << std::endl;
    dbg::info(0) << dump << std::endl;
}

/// Empty when the block couldn't be read, which the status then says. The request has room for data here,
/// too.
ByteVector readBlock(const char* signature, const char* failureText, CommandFactory& commandFactory,
                     EventStatus& status, const ByteVector& requestData = {}) {
    const auto command = commandFactory.createAccess_Tavo_EEPROM_Command(requestData, Access::READ);
    execute(*command, status);
    if (status.hasFailureEvents()) {
        if (failureText) dbg::info(0) << signature << failureText << std::endl;
        return ByteVector();
    }
    dbg::info(0) << signature << "Access_Tavo_EEPROM_Command read successful." << std::endl;
    const ByteVector block = command->getData();
    logBlock(block);
    return block;
}

/// The rest of the block stays as it is.
EventStatus writeField(const char* signature, const char* failureText, CommandFactory& commandFactory,
                       const Field& field, const std::string& text) {
    EventStatus status;
    ByteVector block = readBlock(signature, failureText, commandFactory, status);
    if (block.empty()) return status;
    dbg::info(0) << field.name << " size: " << text.length() + 1 << std::endl;
    const auto begin = block.begin() + field.offset;
    std::fill(std::copy(text.begin(), text.end(), begin), begin + FIELD_SIZE, UINT8(0));
    const auto command = commandFactory.createAccess_Tavo_EEPROM_Command(block, Access::WRITE);
    execute(*command, status);
    return status;
}

/// Zero bytes count as blanks.
std::string processSpacePaddedString(const ByteVector& data, std::size_t start, std::size_t length) {
    std::string text(data.begin() + start, data.begin() + start + length);
    std::replace(text.begin(), text.end(), '\0', ' ');
    return boost::trim_copy(text, std::locale::classic());
}

/// The first line of the file.
void getSerialNumber(const std::string& path, std::string& serialNumber, EventStatus& status) {
    std::ifstream file(path);
    if (file) std::getline(file, serialNumber);
    // A directory opens, too, but can't be read: its "empty line" would erase the server's serial number.
    if (!file.is_open() || file.bad()) {
        status.append(Evt::errorOpeningFile);
        dbg::info(0) << "Failed to open " << path << "." << std::endl;
    } else {
        dbg::info(0) << "Serial Number: " << serialNumber << std::endl;
    }
}

}  // namespace

EventStatus Tavo_Operations::write_TavoPassword(std::string password) {
    if (password.length() >= FIELD_SIZE) {
        dbg::info(0) << "Tavo password too long: size = " << password.length() << std::endl;
        return Evt::passwordLimitExceeded;
    }
    return writeField("virtual EventStatus Tavo::Tavo_Operations::write_TavoPassword(std::__cxx11::string)",
                      "Access_Tavo_EEPROM_Command read failed.", *commandFactory, PASSWORD, password);
}

EventStatus Tavo_Operations::writeSerialNumber(std::string path) {
    dbg::info(0) << "serialNumberFilePath: " << path << std::endl;
    EventStatus status;
    std::string serialNumber;
    getSerialNumber(path, serialNumber, status);
    if (status.hasFailureEvents()) return status;
    if (serialNumber.length() >= FIELD_SIZE) {
        dbg::info(0) << "Serial number too long: size = " << serialNumber.length() << std::endl;
        return Evt::serialNumberLimitExceeded;
    }
    return writeField("virtual EventStatus Tavo::Tavo_Operations::writeSerialNumber(std::__cxx11::string)",
                      "Access_Tavo_EEPROM_Command failed.", *commandFactory, SERIAL_NUMBER, serialNumber);
}

EventStatus Tavo_Operations::read_TavoPassword(std::string& password) {
    EventStatus status;
    const ByteVector block =
        readBlock("virtual EventStatus Tavo::Tavo_Operations::read_TavoPassword(std::__cxx11::string&)",
                  nullptr, *commandFactory, status);
    if (!block.empty()) password = processSpacePaddedString(block, PASSWORD.offset, FIELD_SIZE);
    return status;
}

EventStatus Tavo_Operations::read_EEPROM_Data(ByteVector& data) {
    EventStatus status;
    const ByteVector block =
        readBlock("virtual EventStatus Tavo::Tavo_Operations::read_EEPROM_Data(ByteVector&)", nullptr,
                  *commandFactory, status, data);
    if (!block.empty()) data = block;
    return status;
}

}  // namespace Tavo
