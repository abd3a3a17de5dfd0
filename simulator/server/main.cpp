// Runs a program on a simulated server: simulated_server [option...] program [argument...]
#include <boost/program_options.hpp>

#include <iomanip>
#include <iostream>

#include "simulator/Assignment.h"
#include "simulator/management_processor/State.h"
#include "simulator/server/SimulatedServer.h"

namespace {

namespace po = boost::program_options;

const char USAGE[] = R"(Usage: simulated_server [option...] program [argument...]

Runs the program, unmodified and without privileges, as if on a server with firmware tables, processor
registers, frequency control and PCI functions. The processors are the machine's own.

)";

/// Number and value, each also in hexadecimal.
struct Register : std::pair<std::uint32_t, std::uint64_t> {};

std::istream& operator>>(std::istream& text, Register& assigned) {
    char equals = 0;
    text >> std::setbase(0) >> assigned.first >> equals >> assigned.second;
    if (equals != '=') text.setstate(std::ios_base::failbit);
    return text;
}

/// From the first word that is no option on, all belongs to the program. A word alone can be an option's
/// value.
std::vector<po::option> endOptions(std::vector<std::string>& words) {
    if (words.size() > 1 && !words[0].starts_with('-')) words.insert(words.begin(), "--");
    return {};
}

void checkTimeLapse(double timeLapse) {
    if (!(timeLapse > 0)) throw po::error("--time-lapse must be more than 0");
}

void checkState(const std::vector<Assignment>& state) {
    for (const auto& [name, value] : state)
        if (!simulator::isKnown(name)) throw po::error("the state has no value " + name);
}

int run(int argc, char* argv[]) {
    ServerOptions server;
    std::vector<Register> registers;
    std::vector<Assignment> state;
    po::options_description options(110);
    auto add = options.add_options();
    add("second-socket", "one more processor in the firmware tables than there is");
    add("empty-socket", "a socket without a processor");
    add("no-table", "no firmware tables");
    add("damaged-table", "tables that break off in the middle");
    add("temperature", po::value(&server.degrees)->value_name("DEGREES"), "of all processors");
    add("register", po::value(&registers)->value_name("N=VALUE"),
        "a model-specific register of all processors");
    add("system-id", po::value(&server.systemID)->value_name("ID"),
        "by which the shipped sysconf.xml knows the server: E4 or 1A2B");
    add("no-ipmi", "no IPMI device");
    add("no-management", "no management processor, nor the programs and libraries that come with one");
    add("time-lapse", po::value(&server.timeLapse)->value_name("N")->notifier(checkTimeLapse),
        "time passes N times faster: tests of minutes take seconds");
    add("state", po::value(&state)->value_name("NAME=VALUE")->notifier(checkState),
        "a value of the management processor's state, such as tooHot=1. The names are in "
        "simulator/management_processor/Values.def");
    add("help", "this text");

    std::vector<std::string> program;
    po::options_description all;
    all.add(options).add_options()("program", po::value(&program));
    po::variables_map given;
    po::store(po::command_line_parser(argc, argv)
                  .options(all)
                  .positional(po::positional_options_description().add("program", -1))
                  .extra_style_parser(endOptions)
                  .run(),
              given);
    po::notify(given);
    if (program.empty()) {
        std::cout << USAGE << options;
        return given.count("help") ? 0 : 125;
    }

    server.extraSockets = given.count("second-socket");
    server.emptySockets = given.count("empty-socket");
    if (given.count("no-table")) server.table = ServerOptions::MISSING;
    if (given.count("damaged-table")) server.table = ServerOptions::DAMAGED;
    server.hasIPMI = !given.count("no-ipmi");
    server.hasManagementProcessor = !given.count("no-management");
    server.registers = {registers.begin(), registers.end()};
    server.state = {state.begin(), state.end()};
    return SimulatedServer(server).run(program);
}

}  // namespace

int main(int argc, char* argv[]) {
    try {
        return run(argc, argv);
    } catch (const std::exception& error) {
        std::cerr << "simulated_server: " << error.what() << std::endl;
        return 125;
    }
}
