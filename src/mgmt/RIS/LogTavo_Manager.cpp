#include "mgmt/RIS/LogTavo_Manager.h"

#include <boost/python.hpp>
#include <boost/regex.hpp>

#include <map>

#include "events/OperationGuard.h"
#include "foundation/Debugger.h"
#include "foundation/Lasting.h"
#include "mgmt/RIS/RecordReader.h"

namespace python = boost::python;

namespace {

const std::map<int, const char*>& classNames() {
    static const auto& names = *lasting(std::map<int, const char*>{
        {0, "Empty"},
        {1, "Reserved"},
        {2, "Environment"},
        {3, "Main Memory"},
        {4, "Cache"},
        {5, "CPU"},
        {6, "Host Bus"},
        {7, "EISA Bus"},
        {8, "PCI Bus"},
        {9, "Exp. Slot"},
        {10, "UEFI"},
        {11, "Power"},
        {12, "UPS"},
        {13, "ASR"},
        {14, "OS"},
        {15, "DIAGS"},
        {17, "Network"},
        {18, "SCSI"},
        {19, "Drive Array"},
        {20, "System Error"},
        {32, "System Revision"},
        {33, "Maintenance"},
        {34, "Rack Infrastructure"},
        {35, "Tavo internal Events"},
        {36, "Embedded Health"},
        {37, "QRV"},
        {38, "Quenby"},
        {39, "Power Cap"},
        {40, "Flash Media"},
        {41, "Interlock"},
        {42, "Non-Volatile Memory"},
        {50, "Early ROM POST"},
    });
    return names;
}

Optional<std::string> decimalText(const python::object& value) {
    const Optional<int> number = extractPython<int>(value);
    Optional<std::string> text;
    if (number.valid()) text = std::to_string(number.get());
    return text;
}

Optional<std::string> dateText(const python::object& value) {
    Optional<std::string> date = extractPython<std::string>(value);
    if (date.valid()) date = LogTavo_Manager::formatDateTime(date.get());
    return date;
}

void readClass(const python::object& value, Tavo::Event& event) {
    const Optional<int> code = extractPython<int>(value);
    if (!code.valid()) return;
    event.eventClass = std::to_string(code.get());
    event.className = LogTavo_Manager::getOmberClassStr(code.get());
}

/// "Hardware, Power"
Optional<std::string> joinedTexts(const python::object& value) {
    std::string joined;
    readIfList(value, [&](const python::object& element) {
        std::string text;
        if (readIfText(element, text)) joined += text + ", ";
    });
    if (!joined.empty()) joined.resize(joined.size() - 2);
    Optional<std::string> result;
    result = joined;
    return result;
}

constexpr Attribute<Tavo::Event> EVENT_ATTRIBUTES[] = {
    {"severity", into<&Tavo::Event::severity>},
    {"message", into<&Tavo::Event::description>},
    {"creation_date", into<&Tavo::Event::initialUpdate, dateText>},
    {"updated_date", into<&Tavo::Event::lastUpdate, dateText>},
    {"log_class", readClass},
    {"code", into<&Tavo::Event::eventCode, decimalText>},
    {"count", into<&Tavo::Event::count, decimalText>},
    {"categories", into<&Tavo::Event::categories, joinedTexts>},
    {"entry_type", into<&Tavo::Event::entryType>},
    {"event_number", into<&Tavo::Event::eventNumber, decimalText>},
    {"id", into<&Tavo::Event::id>},
    {"recommended_action", into<&Tavo::Event::recommendedAction>},
    {"repaired", into<&Tavo::Event::repaired, decimalText>},
    {"severityLevel", into<&Tavo::Event::severityLevel>},
};

}  // namespace

LogTavo_Manager::LogTavo_Manager(python::object tavo) {
    guardOperation("LogTavo_Manager::LogTavo_Manager(boost::python::api::object)",
                   [&](EventStatus&) { attach(tavo, LUMRA_LOG_TAVO_MANAGER_CLASS_NAME); });
}

bool LogTavo_Manager::clearOmberLog_Ris() {
    return call(
        {.signature = "virtual bool LogTavo_Manager::clearOmberLog_Ris()", .method = "do_omber_clear_log"});
}

bool LogTavo_Manager::clearTAVO_EventLog() {
    return call(
        {.signature = "virtual bool LogTavo_Manager::clearTAVO_EventLog()", .method = "do_zyl_clear_log"});
}

bool LogTavo_Manager::addOmberMaintenanceNote(std::string note) {
    return call({.signature = "virtual bool LogTavo_Manager::addOmberMaintenanceNote(std::__cxx11::string)",
                 .method = "do_write_omber_maintenance_note",
                 .argument = note});
}

EventStatus LogTavo_Manager::getOMBERLog_RIS(Tavo::Events& events) {
    events.clear();
    return call(
        {.signature = "virtual EventStatus LogTavo_Manager::getOMBERLog_RIS(Tavo::Events&)",
         .method = "get_omber_entries",
         .entryLine = "In OMBER Log RIS",
         .statusLine = "statusCode = boost::python::extract<int>(omberLogMethodReturn[0].attr(status_code))",
         .refusalIsFailure = true},
        [&](const python::object& payload) { return appendRecords(payload, EVENT_ATTRIBUTES, events); });
}

std::string LogTavo_Manager::getOmberClassStr(int classCode) {
    const auto found = classNames().find(classCode);
    return found == classNames().end() ? "Unknown" : found->second;
}

std::string LogTavo_Manager::formatDateTime(std::string dateTime) {
    static const auto& FORM = *lasting(boost::regex("([0-9]+)-([0-9]+)-([0-9]+)T([0-9]+:[0-9]+:[0-9]+)Z"));
    dbg::info(0) << "DateTime :" << dateTime << std::endl;
    boost::smatch match;
    std::string formatted;
    if (boost::regex_match(dateTime, match, FORM))
        formatted = match[2] + "/" + match[3] + "/" + match[1] + " " + match[4];
    dbg::info(0) << "OMBER Time Formatted" << formatted << std::endl;
    return formatted;
}
