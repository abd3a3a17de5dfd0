// The configuration tool of the management processor: quilbo -f SCRIPT -l REPLY
//
// Knows the logins that the component ships with. Faults on request, by values of the state: the next
// "refused.COMMAND" scripts with that command are refused with the status "refusal"; the next "quilboSilent"
// scripts get no reply.
#include <filesystem>
#include <fstream>
#include <functional>
#include <iostream>
#include <map>

#include "files/FileAccessors.h"
#include "simulator/management_processor/Health.h"
#include "simulator/management_processor/State.h"
#include "xml/XML_ElementStub.h"
#include "xml/XML_ParserStub.h"
#include "xml/XPath.h"

namespace {

using namespace simulator;

struct Refusal {
    std::string status;
    std::string message;
};

struct Command {
    const char* mode;
    std::function<void(const State&, XML_Element& reply, const XML_Attributes& arguments)> run;
    const char* reply = "";  // the element's name; none for commands that only set something
};

/// By the number that scripts use, from 1.
const struct {
    const char* regulator;
    const char* word;
} POWER_SAVERS[] = {{"OSControl", "OFF"}, {"Min", "MIN"}, {"Dynamic", "AUTO"}, {"Max", "MAX"}};

[[noreturn]] void refuseValue(const std::string& value) {
    throw Refusal{"0x0003", "The value \"" + value + "\" is invalid."};
}

void addValue(XML_Element& parent, const std::string& name, const std::string& value) {
    parent.addChildElement(name)->setAttribute("VALUE", value);
}

/// A child for each line of a list, with a child for each field.
void addList(XML_Element& parent, const std::string& childName, const std::string& list,
             const std::vector<std::string>& fieldNames) {
    for (const std::vector<std::string>& fields : readList(list)) {
        const XML_ElementPtr child = parent.addChildElement(childName);
        for (std::size_t i = 0; i < fields.size() && i < fieldNames.size(); ++i)
            addValue(*child, fieldNames[i], fields[i]);
    }
}

void getPowerReadings(const State& state, XML_Element& reply, const XML_Attributes&) {
    addValue(reply, "PRESENT_POWER_READING", std::to_string(getPresentPower(state)));
    addValue(reply, "MAXIMUM_POWER_READING",
             std::to_string(state.getNumber(MAXIMUM_POWER, USUAL_MAXIMUM_POWER)));
    addValue(reply, "MINIMUM_POWER_READING",
             std::to_string(state.getNumber(MINIMUM_POWER, USUAL_MINIMUM_POWER)));
}

void getCapabilities(const State& state, XML_Element& reply, const XML_Attributes&) {
    reply.addChildElement("IDLEMAXPWR")
        ->addTextContent(std::to_string(state.getNumber(IDLE_MAXIMUM_POWER, USUAL_IDLE_MAXIMUM_POWER)));
}

void getLowestCap(const State& state, XML_Element& reply, const XML_Attributes&) {
    reply.addChildElement("MIN_POWER_CAP")
        ->addTextContent(std::to_string(state.getNumber(LOWEST_POWER_CAP, USUAL_LOWEST_POWER_CAP)));
}

void getCap(const State& state, XML_Element& reply, const XML_Attributes&) {
    const long long cap = state.getNumber(POWER_CAP);
    reply.addChildElement("POWER_CAP")->addTextContent(cap ? std::to_string(cap) : "OFF");
}

void setCap(const State& state, XML_Element&, const XML_Attributes& arguments) {
    const std::string cap = arguments["POWER_CAP"];
    if (cap != "OFF" &&
        (cap.empty() || cap.size() > 5 || cap.find_first_not_of("0123456789") != std::string::npos))
        refuseValue(cap);
    setPowerCap(state, cap == "OFF" ? 0 : std::stoll(cap));
}

void getPowerSaver(const State& state, XML_Element& reply, const XML_Attributes&) {
    for (const auto& [regulator, word] : POWER_SAVERS)
        if (state.get(REGULATOR, USUAL_REGULATOR) == regulator) reply.setAttribute("HOST_POWER_SAVER", word);
}

void setPowerSaver(const State& state, XML_Element&, const XML_Attributes& arguments) {
    const std::string number = arguments["HOST_POWER_SAVER"];
    if (number.size() != 1 || number < "1" || number > "4") refuseValue(number);
    state.set(REGULATOR, POWER_SAVERS[number[0] - '1'].regulator);
}

void getMicrocontrollerVersion(const State& state, XML_Element& reply, const XML_Attributes&) {
    reply.addChildElement("PWR_MICRO")
        ->setAttribute("VERSION", state.get(POWER_PIC_VERSION, USUAL_POWER_PIC_VERSION));
}

void getHealth(const State& state, XML_Element& reply, const XML_Attributes&) {
    addList(*reply.addChildElement("FANS"), "FAN", state.get(FANS, USUAL_FANS),
            {"LABEL", "ZONE", "STATUS", "SPEED"});
    const XML_ElementPtr supplies = reply.addChildElement("POWER_SUPPLIES");
    addValue(*supplies->addChildElement("POWER_SUPPLY_SUMMARY"), "HIGH_EFFICIENCY_MODE",
             state.get(HIGH_EFFICIENCY_MODE, USUAL_HIGH_EFFICIENCY_MODE));
    addList(*supplies, "SUPPLY", state.get(POWER_SUPPLIES, USUAL_POWER_SUPPLIES),
            {"LABEL", "PRESENT", "STATUS", "CAPACITY"});
}

void getEventLog(const State& state, XML_Element& reply, const XML_Attributes&) {
    static const char* const FIELDS[] = {"SEVERITY", "CLASS",       "INITIAL_UPDATE", "LAST_UPDATE",
                                         "COUNT",    "DESCRIPTION", "EVENT_CLASS",    "EVENT_CODE"};
    for (const std::vector<std::string>& fields : readList(state.get(EVENT_LOG, USUAL_EVENT_LOG))) {
        const XML_ElementPtr event = reply.addChildElement("EVENT");
        for (std::size_t i = 0; i < fields.size() && i < std::size(FIELDS); ++i)
            event->setAttribute(FIELDS[i], fields[i]);
    }
}

const std::map<std::string, Command> COMMANDS = {
    {"GET_POWER_READINGS", {"read", getPowerReadings, "GET_POWER_READINGS"}},
    {"GET_PWREG_CAPABILITIES", {"read", getCapabilities, "GET_PWREG_CAPABILITIES"}},
    {"GET_MIN_POWER_CAP", {"read", getLowestCap, "GET_MIN_POWER_CAP"}},
    {"GET_POWER_CAP", {"read", getCap, "GET_POWER_CAP"}},
    {"SET_POWER_CAP", {"write", setCap}},
    {"GET_HOST_POWER_SAVER_STATUS", {"read", getPowerSaver, "GET_HOST_POWER_SAVER"}},
    {"SET_HOST_POWER_SAVER", {"write", setPowerSaver}},
    {"GET_HOST_PWR_MICRO_VER", {"read", getMicrocontrollerVersion, "GET_HOST_PWR_MICRO_VER"}},
    {"GET_EMBEDDED_HEALTH", {"read", getHealth, "GET_EMBEDDED_HEALTH_DATA"}},
    {"GET_EVENT_LOG", {"read", getEventLog, "EVENT_LOG"}},
};

/// Whoever may write may also read.
void checkLogin(const XML_Attributes& login, const std::string& mode) {
    const std::filesystem::path programs =
        std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path();
    const XML_ElementPtr known = XML_ParserStub().parseString(
        TextFileAccessor(programs / "run/test_components/cpu_ManagementProcessor.xml").readContents());
    for (const XML_ElementPtr& account : known->getChildElements()) {
        const XML_Attributes attributes = account->getAttributes();
        if (attributes["user"] == login["USER_LOGIN"] && attributes["password"] == login["PASSWORD"] &&
            (attributes["mode"] == mode || attributes["mode"] == "write"))
            return;
    }
    throw Refusal{"0x0002", "The login is not known, or may not do this."};
}

/// The one child that an element of a script has.
XML_ElementPtr getOnlyChild(const XML_Element& parent, const std::string& name = "") {
    const std::vector<XML_ElementPtr> children = parent.getChildElements();
    if (children.size() != 1 || (!name.empty() && children[0]->getTagName() != name))
        throw Refusal{"0x0001", "Syntax error in " + parent.getTagName() + "."};
    return children[0];
}

void run(const State& state, const XML_Element& script, std::ostream& out) {
    if (script.getTagName() != "QAVEX" || script.getAttributes()["VERSION"] != "2.0")
        throw Refusal{"0x0001", "This is no QAVEX script of version 2.0."};
    const XML_ElementPtr login = getOnlyChild(script, "LOGIN");
    const XML_ElementPtr server = getOnlyChild(*login, "SERVER_INFO");
    const XML_ElementPtr request = getOnlyChild(*server);
    const std::string mode = server->getAttributes()["MODE"];
    checkLogin(login->getAttributes(), mode);

    const std::string name = request->getTagName();
    const auto command = COMMANDS.find(name);
    if (command == COMMANDS.end() || command->second.mode != mode)
        throw Refusal{"0x0001", name + " is no command of mode " + mode + "."};
    if (state.takeOne(REFUSED + name))
        throw Refusal{state.get(REFUSAL, USUAL_REFUSAL), "The request was refused."};

    XML_ElementStub reply(command->second.reply);
    if (mode == "read" || !state.getNumber(SETTINGS_KEPT))
        command->second.run(state, reply, request->getAttributes());
    out << "<RESPONSE STATUS=\"0x0000\" MESSAGE='No error' />\n";
    if (!reply.getTagName().empty()) out << reply;
}

}  // namespace

int main(int argc, char* argv[]) {
    if (argc != 5 || std::string(argv[1]) != "-f" || std::string(argv[3]) != "-l") {
        std::cerr << "usage: quilbo -f SCRIPT -l REPLY\n";
        return 2;
    }
    try {
        const State state;
        if (state.takeOne(QUILBO_SILENT)) return 1;
        const XML_ElementPtr script = XML_ParserStub().parseString(TextFileAccessor(argv[2]).readContents());
        std::ofstream reply(argv[4]);
        try {
            run(state, *script, reply);
        } catch (const Refusal& refusal) {
            reply << "<!-- ERROR :      STATUS= " << refusal.status << "\n     MESSAGE= " << refusal.message
                  << " -->\n";
        }
        return 0;
    } catch (const std::exception& error) {
        std::cerr << "quilbo: " << error.what() << std::endl;
        return 1;
    }
}
