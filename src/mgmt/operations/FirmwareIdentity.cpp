#include <boost/regex.hpp>

#include <algorithm>

#include "events/Evt.h"
#include "foundation/Lasting.h"
#include "foundation/Utility.h"
#include "mgmt/RIS/PowerSystemManager.h"
#include "mgmt/RIS/Tavo_Manager.h"
#include "mgmt/operations/CommandOperation.h"

namespace Tavo {

namespace {

constexpr const char* MONTHS[] = {"Jan", "Feb", "Mar", "Apr", "May", "Jun",
                                  "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};

/// "01" to "12"; empty for what is no month.
std::string numberOfMonth(const std::string& name) {
    const auto month = std::find(std::begin(MONTHS), std::end(MONTHS), name);
    if (month == std::end(MONTHS)) return "";
    const auto number = month - std::begin(MONTHS) + 1;
    return (number < 10 ? "0" : "") + std::to_string(number);
}

}  // namespace

EventStatus Tavo_Operations::getTAVO_FirmwareVersion(std::string& version) {
    constexpr char SIGNATURE[] =
        "virtual EventStatus Tavo::Tavo_Operations::getTAVO_FirmwareVersion(std::__cxx11::string&)";
    return guardOperation(SIGNATURE, [&](EventStatus& status) {
        const auto command = commandFactory->createGetStatusCommand();
        logRunning(SIGNATURE);
        if (!executeCommand(*command, status)) return;
        version = Utility::formatText("%1%.%2%", command->getMajorVersion(), command->getMinorVersion());
    });
}

EventStatus Tavo_Operations::getTAVO_FirmwareDate(UINT32& date) {
    const EventStatus status = readValue(
        "virtual EventStatus Tavo::Tavo_Operations::getTAVO_FirmwareDate(UINT32&)",
        [this] { return commandFactory->createGetStatusCommand(); }, &SMIF::GetStatusCommand::getFirmwareDate,
        date);
    if (!status.hasFailureEvents()) dbg::info(0) << "TAVO Firmware Date is " << date << std::endl;
    return status;
}

EventStatus Tavo_Operations::getTAVO_CPLD_Version(std::string& version) {
    constexpr char SIGNATURE[] =
        "virtual EventStatus Tavo::Tavo_Operations::getTAVO_CPLD_Version(std::__cxx11::string&)";
    constexpr UINT32 GET_VERSIONS = 4;
    return guardOperation(SIGNATURE, [&](EventStatus& status) {
        const auto command = commandFactory->createFlashCommand(GET_VERSIONS);
        logRunning(SIGNATURE);
        if (!executeCommand(*command, status)) return;
        version = Utility::hexify(command->getTAVO_CPLD_Version(), true);
        dbg::info(0) << "CPLD Version of TAVO is " << version << std::endl;
    });
}

EventStatus Tavo_Operations::getTAVO_SerialNumber(std::string& serialNumber) {
    return readValue(
        "virtual EventStatus Tavo::Tavo_Operations::getTAVO_SerialNumber(std::__cxx11::string&)",
        [this] { return commandFactory->createGetStatusCommand(); }, &SMIF::GetStatusCommand::getSerialNumber,
        serialNumber);
}

EventStatus Tavo_Operations::getTAVO_ServerDateTime(UINT32& dateTime) {
    const EventStatus status = readValue(
        "virtual EventStatus Tavo::Tavo_Operations::getTAVO_ServerDateTime(UINT32&)",
        [this] { return commandFactory->createGetStatusCommand(); },
        &SMIF::GetStatusCommand::getCurrentDateTime, dateTime);
    if (!status.hasFailureEvents()) dbg::info(0) << "CurrentDateTime is " << dateTime << std::endl;
    return status;
}

/// False, and an event, when the library refuses.
bool Tavo_Operations::readFirmwareText(const char* operation, EventStatus& status, std::string& text) const {
    const boost::shared_ptr<Tavo_Manager> manager = findTavoManager();
    if (manager && manager->getTavoFirmwareVersion(text)) {
        dbg::info(0) << "TavoFirmwareVersion: " << text << std::endl;
        return true;
    }
    dbg::info(0) << "Tavo_Operations::" << operation << " not read successfully." << std::endl;
    status.append(Evt::risInterfaceException);
    return false;
}

EventStatus Tavo_Operations::getTAVO_FirmwareVersionRis(std::string& version) {
    constexpr char SIGNATURE[] =
        "virtual EventStatus Tavo::Tavo_Operations::getTAVO_FirmwareVersionRis(std::__cxx11::string&)";
    return guardOperation(SIGNATURE, [&](EventStatus& status) {
        static const auto& WITH_DATE = *lasting(boost::regex("([0-9]+\\.[0-9]+) [A-Za-z]+ [0-9]+ [0-9]+"));
        static const auto& ALONE = *lasting(boost::regex("(\\d+\\.\\d+)"));
        logRunning(SIGNATURE);
        std::string text;
        if (!readFirmwareText("getTAVO_FirmwareVersionRis", status, text)) return;
        boost::smatch parts;
        if (!boost::regex_search(text, parts, WITH_DATE)) {
            dbg::info(0) << "Using fallback regex to get firmware version: " << SIGNATURE << std::endl;
            if (!boost::regex_search(text, parts, ALONE)) return;
        }
        version = parts[1];
    });
}

EventStatus Tavo_Operations::getTAVO_FirmwareDateRis(std::string& date) {
    constexpr char SIGNATURE[] =
        "virtual EventStatus Tavo::Tavo_Operations::getTAVO_FirmwareDateRis(std::__cxx11::string&)";
    return guardOperation(SIGNATURE, [&](EventStatus& status) {
        static const auto& DATE = *lasting(boost::regex("[0-9. ]+([A-Za-z]+) ([0-9]+) ([0-9]+)"));
        logRunning(SIGNATURE);
        std::string text;
        if (!readFirmwareText("getTAVO_FirmwareDateRis", status, text)) return;
        boost::smatch parts;
        if (boost::regex_search(text, parts, DATE))
            date = numberOfMonth(parts[1]) + "/" + parts[2] + "/" + parts[3];
    });
}

EventStatus Tavo_Operations::isSecurityJumperSet(bool& isSet) {
    return readValue(
        "virtual EventStatus Tavo::Tavo_Operations::isSecurityJumperSet(bool&)",
        [this] { return commandFactory->createGetSecurityJumperStateCommand(); },
        &SMIF::GetSecurityJumperStateCommand::isJumperSet, isSet, LOGS_NOTHING);
}

EventStatus Tavo_Operations::isSecurityJumperSetUsingRIS(std::map<std::string, std::string>& switches) {
    constexpr char SIGNATURE[] =
        "virtual EventStatus Tavo::Tavo_Operations::isSecurityJumperSetUsingRIS("
        "std::map<std::__cxx11::basic_string<char>, std::__cxx11::basic_string<char>, "
        "std::less<std::__cxx11::basic_string<char> >, std::allocator<std::pair<const "
        "std::__cxx11::basic_string<char>, std::__cxx11::basic_string<char> > > >&)";
    return guardOperation(SIGNATURE, [&](EventStatus& status) {
        dbg::info(0) << SIGNATURE << std::endl;
        const boost::shared_ptr<PowerSystemManager> power = findPowerResource();
        const bool wasRead = power && power->getSystemMaintenanceSwitches(switches);
        if (!wasRead || switches.empty()) status.append(Evt::risInterfaceException);
    });
}

}  // namespace Tavo
