#include "simulator/server/SimulatedServer.h"

#include <signal.h>
#include <umockdev.h>

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <sstream>
#include <stdexcept>

#include "mgmt/PCI_Identifiers.h"
#include "simulator/management_processor/State.h"
#include "simulator/server/Processors.h"
#include "simulator/server/SMBIOS_MakersRecords.h"
#include "simulator/server/SMBIOS_TableBuilder.h"
#include "simulator/server/TestedProcess.h"
#include "simulator/server/ThermalLogs.h"
#include "simulator/server/preload/Preloaded.h"

namespace {

namespace fs = std::filesystem;

/// Ours, and the one that redirects /sys, /dev and /proc into the directory that UMOCKDEV_DIR names.
const char PRELOADED_LIBRARIES[] = "libserver_devices.so:libumockdev-preload.so.0";

/// Above these the processors throttle.
constexpr unsigned int HIGHEST_DEGREES = 100;
constexpr unsigned int HIGHEST_DEGREES_OF_AMD = 90;

typedef std::vector<std::uint8_t> Bytes;

/// Sizes from 32 MB up count in 64 kB.
std::uint16_t cacheSizeField(std::uint64_t bytes) {
    const std::uint64_t kilobytes = bytes / 1024;
    return static_cast<std::uint16_t>(kilobytes < 0x8000 ? kilobytes : 0x8000 | kilobytes / 64);
}

void put(Bytes& bytes, std::size_t offset, std::uint64_t value, std::size_t width) {
    for (std::size_t i = 0; i < width; ++i) bytes[offset + i] = static_cast<std::uint8_t>(value >> 8 * i);
}

Bytes makeConfiguration(std::uint16_t vendorID, std::uint16_t deviceID, std::uint32_t classCode) {
    Bytes configuration(256);
    put(configuration, 0x00, vendorID, 2);
    put(configuration, 0x02, deviceID, 2);
    put(configuration, 0x08, classCode << 8, 4);
    return configuration;
}

void prepend(const char* variable, const std::string& value) {
    const char* const others = std::getenv(variable);
    ::setenv(variable, (value + (others ? ":" + std::string(others) : "")).c_str(), 1);
}

}  // namespace

SimulatedServer::TestBed::TestBed() : object(umockdev_testbed_new()) {
    gchar* const directory = umockdev_testbed_get_root_dir(object);
    path = directory;
    g_free(directory);
}

SimulatedServer::TestBed::~TestBed() {
    // The semaphores of this run have its name.
    std::error_code ignored;
    for (const fs::directory_entry& entry : fs::directory_iterator("/dev/shm", ignored))
        if (entry.path().extension() == path.extension()) fs::remove(entry, ignored);
    g_object_unref(object);
}

SimulatedServer::SimulatedServer(const ServerOptions& options)
    : options(options), machine(Machine::read()), stateFolder(root.path / "management_processor") {
    makeFirmwareTables();
    makeProcessorDirectories();
    makePCI_Functions();
    makeRegisterFiles();
    if (options.hasIPMI) write("dev/ipmi0", "");
    fs::create_directory(stateFolder);
    const simulator::State state(stateFolder);
    if (options.degrees > (machine.isAMD ? HIGHEST_DEGREES_OF_AMD : HIGHEST_DEGREES))
        state.set(simulator::TOO_HOT, 1);
    for (const auto& [name, value] : options.state) state.set(name, value);
}

void SimulatedServer::makeFirmwareTables() const {
    if (options.table == ServerOptions::MISSING) return;
    SMBIOS_TableBuilder table;
    table.add(BiosRecord());
    table.add(SystemRecord());
    table.add(BaseBoardRecord{.chassisHandle = table.add(EnclosureRecord())});

    std::vector<ProcessorPackage> packages = machine.packages;
    ProcessorPackage missing = packages.back();
    missing.apicID |= 0x10000;  // runs nowhere
    packages.insert(packages.end(), options.extraSockets, missing);
    unsigned int socket = 0;
    for (const ProcessorPackage& package : packages) {
        const std::string number = std::to_string(++socket);
        std::uint16_t caches[3];
        for (std::uint8_t level = 1; level <= 3; ++level) {
            const std::uint64_t size = machine.cacheSizes[level - 1] * (level < 3 ? package.cores : 1);
            caches[level - 1] =
                table.add(CacheRecord{.socketDesignation = "L" + std::to_string(level) + "-Cache",
                                      .level = level,
                                      .maximumSize = cacheSizeField(size),
                                      .installedSize = cacheSizeField(size)});
        }
        const std::uint8_t cores = static_cast<std::uint8_t>(std::min(package.cores, 255u));
        const std::size_t threads = std::min<std::size_t>(package.logicalProcessors.size(), 255);
        const std::uint16_t handle =
            table.add(ProcessorRecord{.socketDesignation = "Proc " + number,
                                      .family = std::uint8_t(machine.isAMD ? 0x6B : 0xB3),
                                      .manufacturer = machine.vendor,
                                      .processorID = machine.processorID,
                                      .version = machine.model,
                                      .l1_CacheHandle = caches[0],
                                      .l2_CacheHandle = caches[1],
                                      .l3_CacheHandle = caches[2],
                                      .serialNumber = "CPU000" + number,
                                      .coreCount = cores,
                                      .coreEnabled = cores,
                                      .threadCount = static_cast<std::uint8_t>(threads)});
        table.add(MakersProcessorRecord{.type4Handle = handle,
                                        .apicID = static_cast<std::uint8_t>(package.apicID),
                                        .physicalSocket = static_cast<std::uint8_t>(socket),
                                        .x2apicID = package.apicID});
    }
    for (unsigned int i = 0; i < options.emptySockets; ++i)
        table.add(ProcessorRecord{
            .socketDesignation = "Proc " + std::to_string(++socket), .status = 0, .socketPopulated = false});
    table.add(SlotRecord());
    table.add(MemoryDeviceRecord());
    table.add(PowerSupplyRecord());
    table.add(ServerSystemIdRecord{.serverSystemId = options.systemID});
    table.add(EndOfTableRecord());

    Bytes bytes = table.getTable();
    if (options.table == ServerOptions::DAMAGED) bytes.resize(bytes.size() / 2);
    write("sys/firmware/dmi/tables/smbios_entry_point", table.getEntryPoint(3, 2));
    write("sys/firmware/dmi/tables/DMI", bytes);
}

void SimulatedServer::makeProcessorDirectories() const {
    const fs::path processors = root.path / "sys/devices/system/cpu";
    fs::create_directories(processors);
    fs::create_directories(root.path / "sys/module");
    // The machine's own topology, as far as it can be read; links lead out of the tree.
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator("/sys/devices/system/cpu")) {
        const std::string path =
            "sys/devices/system/cpu" / fs::relative(entry.path(), "/sys/devices/system/cpu");
        if (entry.is_symlink() || !entry.is_regular_file()) continue;
        std::ostringstream contents;
        contents << std::ifstream(entry.path()).rdbuf();
        if (contents) write(path, contents.str());
    }

    const std::string lowest = std::to_string(LOWEST_FREQUENCY);
    const std::string highest = std::to_string(HIGHEST_FREQUENCY);
    const std::map<std::string, std::string> frequencies = {
        {"scaling_governor", "performance"},
        {"scaling_available_governors", "performance powersave userspace"},
        {"cpuinfo_min_freq", lowest},
        {"scaling_min_freq", lowest},
        {"scaling_max_freq", highest},
        {"scaling_cur_freq", highest},
        {"scaling_setspeed", "<unsupported>"},
        {"scaling_driver", "simulated-cpufreq"},
    };
    for (const ProcessorPackage& package : machine.packages)
        for (const unsigned int processor : package.logicalProcessors) {
            const std::string directory = "sys/devices/system/cpu/cpu" + std::to_string(processor) + "/";
            for (const auto& [name, value] : frequencies) write(directory + "cpufreq/" + name, value + "\n");
            write(directory + HEAT_COUNT, "0\n");
        }
}

void SimulatedServer::makePCI_Functions() const {
    std::map<std::string, Bytes> functions = {{"0000:00:00.0", makeConfiguration(0x8086, 0x2020, 0x060000)}};
    for (std::size_t node = 0; node < std::min<std::size_t>(machine.packages.size(), 8); ++node) {
        const std::string device = std::string("0000:00:1") + "89abcdef"[node] + ".";
        Bytes links = makeConfiguration(0x1022, 0x1200, 0x060000);
        put(links, 0x84, 0x11000020, 4);  // initialised, 16 bits both ways
        put(links, 0x88, 0x00000D00, 4);
        Bytes control = makeConfiguration(0x1022, 0x1203, 0x060000);
        put(control, 0x64, (HIGHEST_DEGREES_OF_AMD - 52) * 2 << 16, 4);
        put(control, 0xA4, options.degrees * 8 << 21, 4);
        functions[device + "0"] = links;
        functions[device + "3"] = control;
    }
    if (options.hasManagementProcessor) {
        Bytes managementProcessor = makeConfiguration(ZORVIK_VENDOR_ID, 0x3307, 0x088000);
        put(managementProcessor, 0x2C, TAVO5_SUB_VENDOR_ID, 2);
        put(managementProcessor, 0x2E, 0x00E4, 2);
        functions["0000:01:00.2"] = managementProcessor;
    }
    fs::create_directories(root.path / "sys/bus/pci/devices");
    for (const auto& [address, configuration] : functions) {
        write("sys/devices/pci0000:00/" + address + "/config", configuration);
        fs::create_directory_symlink("../../../devices/pci0000:00/" + address,
                                     root.path / "sys/bus/pci/devices" / address);
    }
}

void SimulatedServer::makeRegisterFiles() const {
    // Processors count the degrees below their maximum, and no further than to 0.
    const std::uint64_t reading = (HIGHEST_DEGREES - std::min(options.degrees, HIGHEST_DEGREES)) << 16 |
                                  (options.degrees > HIGHEST_DEGREES) << 4;  // critical
    std::map<std::uint32_t, std::uint64_t> registers = {
        {0x19C, 1u << 31 | reading},
        {0x1A2, HIGHEST_DEGREES << 16},
        {0x1B1, reading},
    };
    for (const auto& [number, value] : options.registers) registers[number] = value;
    for (const ProcessorPackage& package : machine.packages)
        for (const unsigned int processor : package.logicalProcessors) {
            const fs::path path = root.path / "dev/cpu" / std::to_string(processor) / "msr";
            fs::create_directories(path.parent_path());
            std::ofstream file(path, std::ios_base::binary);
            for (const auto& [number, value] : registers) {
                file.seekp(static_cast<std::streamoff>(number * REGISTER_DISTANCE));
                file.write(reinterpret_cast<const char*>(&value), sizeof value);
            }
        }
}

void SimulatedServer::write(const std::string& path, const std::string& contents) const {
    fs::create_directories((root.path / path).parent_path());
    std::ofstream file(root.path / path, std::ios_base::binary);
    file << contents;
    if (!file.flush()) throw std::runtime_error("can't write " + (root.path / path).string());
}

void SimulatedServer::write(const std::string& path, const Bytes& bytes) const {
    write(path, std::string(bytes.begin(), bytes.end()));
}

void SimulatedServer::offerPrograms() const {
    const fs::path programs = fs::read_symlink("/proc/self/exe").parent_path();
    std::vector<const char*> folders = {"simulated_server_files"};
    if (options.hasManagementProcessor) folders.push_back("management_processor");
    for (const char* const folder : folders)
        for (const char* const searchPath : {"PATH", "LD_LIBRARY_PATH", "PYTHONPATH"})
            prepend(searchPath, programs / folder);
}

int SimulatedServer::run(const std::vector<std::string>& command) const {
    prepend("LD_PRELOAD", PRELOADED_LIBRARIES);
    ::setenv("UMOCKDEV_DIR", root.path.c_str(), 1);
    ::setenv(simulator::State::VARIABLE, stateFolder.c_str(), 1);
    ::setenv(TIME_LAPSE, std::to_string(options.timeLapse).c_str(), 1);
    offerPrograms();
    TestedProcess process(command);
    process.receiveSignals();
    Processors(root.path, simulator::State(stateFolder)).execute(process);
    return process.getExitCode();
}
