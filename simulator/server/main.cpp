// Runs a program on a simulated server: simulated_server [options] program [arguments]
#include <iostream>
#include <stdexcept>

#include "simulator/server/SimulatedServer.h"

namespace {

const char USAGE[] =
    "usage: simulated_server [options] program [arguments]\n"
    "Runs the program, unmodified and without privileges, as if on a server with firmware tables, processor\n"
    "registers, frequency control and PCI functions. The processors are the machine's own.\n"
    "  --second-socket        one more processor in the firmware tables than there is\n"
    "  --empty-socket         a socket without a processor\n"
    "  --no-table             no firmware tables\n"
    "  --damaged-table        tables that break off in the middle\n"
    "  --temperature DEGREES  of all processors\n"
    "  --register N=VALUE     a model-specific register of all processors\n"
    "  --system-id ID         by which the shipped sysconf.xml knows the server: E4 or 1A2B\n"
    "  --no-ipmi              no IPMI device\n"
    "  --no-management        no management processor, nor the programs and libraries that come with one\n"
    "  --time-lapse N         time passes N times faster: tests of minutes take seconds\n"
    "  --state NAME=VALUE     a value of the management processor's state, such as tooHot=1. The names are\n"
    "                         in simulator/management_processor/, most of them in State.h and Values.def\n";

struct UsageError {};

std::string next(int argc, char* argv[], int& position) {
    if (++position >= argc) throw UsageError();
    return argv[position];
}

std::pair<std::string, std::string> split(const std::string& assignment) {
    const std::size_t equals = assignment.find('=');
    if (equals == std::string::npos) throw UsageError();
    return {assignment.substr(0, equals), assignment.substr(equals + 1)};
}

}  // namespace

int main(int argc, char* argv[]) {
    try {
        ServerOptions options;
        int position = 1;
        for (; position < argc && argv[position][0] == '-'; ++position) {
            const std::string option = argv[position];
            if (option == "--second-socket") {
                ++options.extraSockets;
            } else if (option == "--empty-socket") {
                ++options.emptySockets;
            } else if (option == "--no-table") {
                options.table = ServerOptions::MISSING;
            } else if (option == "--damaged-table") {
                options.table = ServerOptions::DAMAGED;
            } else if (option == "--temperature") {
                options.degrees = static_cast<unsigned int>(std::stoul(next(argc, argv, position)));
            } else if (option == "--register") {
                const auto [number, value] = split(next(argc, argv, position));
                options.registers[static_cast<std::uint32_t>(std::stoul(number, nullptr, 0))] =
                    std::stoull(value, nullptr, 0);
            } else if (option == "--system-id") {
                options.systemID = next(argc, argv, position);
            } else if (option == "--no-ipmi") {
                options.hasIPMI = false;
            } else if (option == "--no-management") {
                options.hasManagementProcessor = false;
            } else if (option == "--time-lapse") {
                options.timeLapse = std::stod(next(argc, argv, position));
                if (!(options.timeLapse > 0)) throw UsageError();
            } else if (option == "--state") {
                options.state.insert(split(next(argc, argv, position)));
            } else {
                throw UsageError();
            }
        }
        if (position == argc) throw UsageError();
        return SimulatedServer(options).run({argv + position, argv + argc});
    } catch (const UsageError&) {
        std::cerr << USAGE;
    } catch (const std::exception& error) {
        std::cerr << "simulated_server: " << error.what() << std::endl;
    }
    return 125;
}
