// A server whose settings can be read and changed, and the tests that change them.
#pragma once

#include "events/Canceled.h"
#include "events/Msg.h"
#include "hwaccess/cpu/tests/ForcePowerReductionTestAlgorithm.h"
#include "hwaccess/cpu/tests/PowerStateSwitchingTestAlgorithm.h"
#include "hwaccess/cpu/tests/ThrottleCheckTestAlgorithm.h"
#include "support/FakeFileSystem.h"
#include "support/FakeThreadOperations.h"
#include "support/RecordingFacade.h"
#include "support/ServerInMemory.h"

namespace cpu {

/// Frequency control as the kernel offers it: every "echo" sets a file. The limits that it shows are those in
/// force: a new one is seen after the next governor, or some time later.
class FrequencyFiles : public shell::ShellTransport {
public:
    explicit FrequencyFiles(ServerInMemory& server) : ShellTransport(nullptr), server(server) {
        write("cpuinfo_min_freq", "1");
        write("scaling_min_freq", "1");
        write("scaling_max_freq", "9");
        write("scaling_setspeed", "<unsupported>");
        write("scaling_available_governors", "performance powersave userspace");
        files->write(GOVERNOR[0], "performance\n");
        files->write(GOVERNOR[1], "powersave\n");
        files->write("/sys/devices/system/cpu/cpuidle/current_driver", "none\n");
    }
    int execute(const std::string& command) override {
        if (command.find("lsmod") != std::string::npos) return !isLoaded;
        if (command == "rmmod cpufreq_userspace") isLoaded = false;
        if (command == "modprobe cpufreq_userspace") {
            isLoaded = true;
            if (hasModule) write("scaling_available_governors", "powersave userspace performance");
        }
        const std::size_t arrow = command.find(" > /sys");
        if (arrow == std::string::npos || command.rfind("echo ", 0) != 0) return 0;
        const std::string path = command.substr(arrow + 3);
        const std::string value = command.substr(5, arrow - 5);
        const std::string directory = path.substr(0, path.rfind('/'));
        applyLimits(directory + "/scaling_");
        if (server.answer("echo").hasFailureEvents()) return 1;
        const auto read = [&](const std::string& name) {
            return files->readTextFileContents(directory + "/scaling_" + name);
        };
        if (files->readTextFileContents(path.substr(0, path.find("/cpufreq")) + "/online") == "0") return 1;
        if (path.ends_with("setspeed") && read("governor") != "userspace") return 1;
        if (path.ends_with("governor") && read("available_governors").find(value) == std::string::npos)
            return 1;
        if (path.ends_with("max_freq") && value.size() == 1 && value < read("min_freq")) return 1;
        if (path.ends_with("_freq"))
            chosenLimits[path] = value.size() > 1 ? "9" : value;
        else
            files->write(path, value + "\n");
        if (path.ends_with("governor")) applyLimits(directory + "/scaling_");
        const std::string chosen = read("governor") == "userspace"   ? read("setspeed")
                                   : read("governor") == "powersave" ? "0"
                                                                     : "9";
        const std::string minimum = std::min(std::max(read("min_freq"), minimumOfDriver), read("max_freq"));
        server.frequency = std::max(std::min(chosen, read("max_freq")), minimum)[0] - '0';
        return 0;
    }
    /// Writes a file of both processors.
    void write(const std::string& name, const std::string& text) {
        for (const char* const processor : {"cpu0", "cpu1"})
            files->write(std::string("/sys/devices/system/cpu/") + processor + "/cpufreq/" + name,
                         text + "\n");
    }
    /// Somebody's own choice for the second processor.
    void choose(const std::string& governor, const std::string& frequency) {
        files->write(GOVERNOR[1], governor + "\n");
        files->write(FREQUENCY, frequency + "\n");
    }
    std::string getGovernors() const {
        return files->readTextFileContents(GOVERNOR[0]) + " " + files->readTextFileContents(GOVERNOR[1]);
    }
    std::string getLimits() const {
        std::string limits;
        for (const char* const file : {"cpu0/cpufreq/scaling_min_freq", "cpu0/cpufreq/scaling_max_freq",
                                       "cpu1/cpufreq/scaling_min_freq", "cpu1/cpufreq/scaling_max_freq"})
            limits += files->readTextFileContents(std::string("/sys/devices/system/cpu/") + file);
        return limits;
    }

    inline static const std::string GOVERNOR[] = {"/sys/devices/system/cpu/cpu0/cpufreq/scaling_governor",
                                                  "/sys/devices/system/cpu/cpu1/cpufreq/scaling_governor"};
    static constexpr char FREQUENCY[] = "/sys/devices/system/cpu/cpu1/cpufreq/scaling_setspeed";
    static constexpr char MAXIMUM[] = "/sys/devices/system/cpu/cpu0/cpufreq/scaling_max_freq";
    const boost::shared_ptr<FakeFileSystemOperations> files = boost::make_shared<FakeFileSystemOperations>();
    std::string highest = "9";  // what heat, or the firmware, allows
    bool hasModule = true;      // with the governor "userspace"
    bool isLoaded = false;
    std::string minimumOfDriver = "1";

private:
    void applyLimits(const std::string& prefix) {
        const auto update = [&](const std::string& name, const std::string& value) {
            files->write(prefix + name, value + "\n");
            return value;
        };
        const auto read = [&](const std::string& name) {
            const auto chosen = chosenLimits.find(prefix + name);
            return chosen != chosenLimits.end() ? chosen->second : files->readTextFileContents(prefix + name);
        };
        const std::string maximum = update("max_freq", std::min(read("max_freq"), highest));
        const std::string minimum = update("min_freq", std::min(read("min_freq"), maximum));
        const std::string speed = files->readTextFileContents(prefix + "setspeed");
        if (speed.size() == 1) update("setspeed", std::clamp(speed, minimum, maximum));
    }

    ServerInMemory& server;
    std::map<std::string, std::string> chosenLimits;
};

/// Sockets of two processors each.
struct Sockets : ProcessorPackageInformationFinder {
    std::string getLogicalProcessorSlotDesignation(UINT64 processor) override {
        return std::to_string(processor / 2);
    }
};
const UserMessage FIRST_SOCKET = Msg::processorPackageN % std::string("0");
const UserMessage SECOND_SOCKET = Msg::processorPackageN % std::string("1");

/// A server and one test on it.
struct Bench {
    ServerInMemory server;
    boost::shared_ptr<FakeTimeOperations> time = boost::make_shared<FakeTimeOperations>(1);
    boost::shared_ptr<FakeThreadOperations> threads = boost::make_shared<FakeThreadOperations>();
    boost::shared_ptr<FrequencyFiles> frequencies = boost::make_shared<FrequencyFiles>(server);
    Tavo::Tavo_OperationsPtr tavo = boost::make_shared<InMemoryTavo_Operations>(server);
    StressAlgorithmPtr stress = boost::make_shared<InMemoryStress>(server, time);
    LogicalProcessorDeviceOperationsMap processors = {{0, boost::make_shared<InMemoryProcessor>(server)},
                                                      {1, boost::make_shared<InMemoryProcessor>(server)}};
    std::string lockedFile;
    OwedSettings owed{time, [this] { ++exitHandlers; }, boost::make_shared<FileLock>(lockedFile)};
    int exitHandlers = 0;
    TestAlgorithmPtr test;

    explicit Bench(const std::string& lockedFile = "") : lockedFile(lockedFile) {
        threads->takesTurns = true;
    }
    /// All that tests change.
    auto getSettings() const {
        return std::tuple(server.powerCap, server.regulator, frequencies->getGovernors(),
                          frequencies->getLimits());
    }
    bool isAsBefore() const {
        return getSettings() == std::tuple(400u, Tavo::Dynamic, "performance powersave", "1919");
    }
    /// Whether the user canceled.
    bool run(RecordingFacade& facade) {
        try {
            test->run(facade);
        } catch (const Canceled&) {
            return true;
        } catch (const std::runtime_error&) {
        }
        return false;
    }
};

struct Kind {
    const char* name;
    TestAlgorithmPtr (*make)(Bench&);
};

const Kind THROTTLE_CHECK = {
    "ThrottleCheck",
    [](Bench& bench) -> TestAlgorithmPtr {
        return boost::make_shared<ThrottleCheckTestAlgorithm>(
            boost::ref(*bench.threads), bench.stress, bench.processors, boost::make_shared<Sockets>(),
            bench.tavo, boost::ref(*bench.time), boost::ref(bench.owed), 1, false);
    },
};
const Kind CPUFREQ = {
    "CPUFreq",
    [](Bench& bench) -> TestAlgorithmPtr {
        return boost::make_shared<PowerStateSwitchingTestAlgorithm>(
            boost::make_shared<PowerStateSwitchingTestAlgorithmCPUFreq>(
                boost::make_shared<ProcessorPowerRegulatorSettingSaveAndRestoreOS_Dependent>(
                    bench.frequencies->files, bench.frequencies, boost::ref(bench.owed)),
                bench.stress, bench.time, boost::ref(bench.owed), 10, 250));
    },
};
const Kind QUILBO = {
    "Quilbo",
    [](Bench& bench) -> TestAlgorithmPtr {
        return boost::make_shared<PowerStateSwitchingTestAlgorithm>(
            boost::make_shared<PowerStateSwitchingTestAlgorithmQuilbo>(
                boost::make_shared<LogicalProcessorDeviceOperationsMap>(bench.processors), bench.time,
                bench.tavo, bench.stress, bench.threads, boost::ref(bench.owed), 10, 250));
    },
};
const Kind PROC_HOT = {
    "ProcHot",
    [](Bench& bench) -> TestAlgorithmPtr {
        return boost::make_shared<ForcePowerReductionTestAlgorithm>(
            boost::make_shared<ForcePowerReductionTestAlgorithmVerifierProcHot>(
                bench.stress, bench.processors, bench.tavo, boost::ref(bench.owed)));
    },
};
const Kind POWER_PIC = {
    "PowerPIC",
    [](Bench& bench) -> TestAlgorithmPtr {
        return boost::make_shared<ForcePowerReductionTestAlgorithm>(
            boost::make_shared<ForcePowerReductionTestAlgorithmVerifierPowerPIC>(
                bench.stress, bench.tavo, bench.threads, bench.time, boost::ref(bench.owed)));
    },
};
const Kind ALL[] = {THROTTLE_CHECK, CPUFREQ, QUILBO, PROC_HOT, POWER_PIC};

}  // namespace cpu
