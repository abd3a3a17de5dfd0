// What a program sees of the simulated server's processors.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "support/RunCommand.h"
#include "support/TemporaryDirectory.h"

namespace {

/// A script's beginning: access to registers, and hard work, which tells whether the processors were slow.
/// Threads see it on their clock; that of the process keeps the true time.
const char PRELUDE[] = R"(
import os, struct, time
open_file = lambda path: os.open(path, os.O_RDWR)
thermal = [(open_file('/dev/cpu/0/msr'), 0x19C), (open_file('/dev/cpu/0/msr'), 0x1B1),
           (open_file('/sys/bus/pci/devices/0000:00:18.3/config'), 0x64)]
read = lambda: [hex(struct.unpack('I', os.pread(file, 4, register))[0]) for file, register in thermal]
def work():
    true, shown = time.process_time(), time.thread_time()
    while time.process_time() < true + 0.4: pass
    return 'slow' if time.thread_time() - shown > 2 * (time.process_time() - true) else 'fast'
)";

std::string runScript(const std::string& script, const std::string& serverOptions = "") {
    const TemporaryDirectory directory;
    return runOnSimulatedServer("python3 " + directory.write("script.py", PRELUDE + script), serverOptions);
}

TEST(SimulatedServerTest, SettingsAndHeatShowAtWork) {
    const struct {
        const char* serverOptions;
        const char* output;
    } cases[] = {
        {"", "fast ['0x80370000', '0x370000', '0x4c0000'] -\n"},
        {"--state regulator=Min", "slow ['0x80370000', '0x370000', '0x4c0000'] -\n"},
        {"--state regulator=Min --state neverSlowed=1", "fast ['0x80370000', '0x370000', '0x4c0000'] -\n"},
        {"--state powerCap=100", "slow ['0x80370008', '0x370008', '0x4c0000'] counted\n"},
        {"--state powerCap=100 --state neverThrottled=1 --state dutyCycleFrozen=1",
         "slow ['0x80370000', '0x370000', '0x4c0000'] -\n"},
        {"--state powerCap=250", "slow ['0x80370008', '0x370008', '0x4c0000'] counted\n"},
        {"--state tooHot=1", "fast ['0x8037000a', '0x37000a', '0x4c0020'] -\n"},
        {"--temperature 110", "fast ['0x8000001a', '0x1a', '0x4c0020'] -\n"},
    };
    const std::string script = R"(
counter = os.environ['SIMULATED_MANAGEMENT_PROCESSOR'] + '/dutyCycle'
print(work(), read(), 'counted' if os.path.exists(counter) else '-')
)";
    for (const auto& row : cases)
        EXPECT_EQ(runScript(script, row.serverOptions), row.output) << row.serverOptions;
}

TEST(SimulatedServerTest, WhatCannotBeMeantIsRefused) {
    EXPECT_EQ(runOnSimulatedServer("echo --state", "--register 0x1B2=0x10 --state refused.SET_POWER_CAP=1"),
              "--state\n");
    for (const char* const option : {"--temperature hot", "--register 5", "--state tohot=1",
                                     "--state refused.=1", "--state tooHot", "--time-lapse 0", "--hot"})
        EXPECT_THROW(runOnSimulatedServer("echo", option), std::runtime_error) << option;
}

TEST(SimulatedServerTest, LogsAreClearedAsTheProcessorsWantIt) {
    EXPECT_EQ(runScript(R"(
work()
open(os.environ['SIMULATED_MANAGEMENT_PROCESSOR'] + '/tooHot', 'w').write('0')
for bits in 0xFFFFFFFF, 0:
    for file, register in thermal: os.pwrite(file, struct.pack('I', bits), register)
    print(read())
)",
                        "--state tooHot=1"),
              "['0x8037000a', '0x37000a', '0x4c0000']\n"
              "['0x80370000', '0x370000', '0x4c0000']\n");
}

TEST(SimulatedServerTest, FrequenciesAreSetThroughTheKernel) {
    EXPECT_EQ(runScript(R"(
def set(**values):
    for name, value in values.items():
        os.system(f'echo {value} | tee /sys/devices/system/cpu/cpu*/cpufreq/scaling_{name} > /dev/null')
    print(work(), flush=True)
os.system('modprobe cpufreq_userspace; lsmod; rmmod cpufreq_userspace; lsmod')
set(governor='userspace')
set(setspeed=800000)
set(setspeed=3200000)
set(max_freq=800000)
)"),
              "cpufreq_userspace\nfast\nslow\nfast\nslow\n");
}

TEST(SimulatedServerTest, SignalsToItAreForItsProgram) {
    EXPECT_EQ(runScript(R"(
import signal
signals = signal.SIGHUP, signal.SIGTERM
signal.pthread_sigmask(signal.SIG_BLOCK, signals)
for number in signals:
    os.kill(os.getppid(), number)
    print(signal.sigwait(signals).name)
)"),
              "SIGHUP\nSIGTERM\n");
}

TEST(SimulatedServerTest, NoLockOutlivesItsRun) {
    const std::string name = "lockOfSimulatedServer" + std::to_string(getpid());
    const std::string script = R"(
import ctypes
library = ctypes.CDLL(None)
library.sem_open.restype = ctypes.c_void_p
print(bool(library.sem_open(b')" +
                               name + R"(', os.O_CREAT | os.O_EXCL, 0o600, 0)))
)";
    for (int run = 0; run < 2; ++run) {
        EXPECT_EQ(runScript(script), "True\n");
        EXPECT_EQ(runCommand("ls /dev/shm | grep -c " + name + " || true"), "0\n");
    }
}

}  // namespace
