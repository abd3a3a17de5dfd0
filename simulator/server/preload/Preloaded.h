// What stands before the C library in the tested process and in the programs that it starts.
#pragma once

#include <dlfcn.h>

#include <string>

#define REPLACEMENT extern "C" __attribute__((visibility("default")))

/// The C library's function, behind the replacement of the same name.
template <typename Function>
Function* getOriginal(Function*, const char* name) {
    return reinterpret_cast<Function*>(dlsym(RTLD_NEXT, name));
}
#define ORIGINAL(name) getOriginal(&name, #name)

/// The environment variable that says how many seconds pass in one.
constexpr const char* TIME_LAPSE = "SIMULATED_TIME_LAPSE";

/// The cpufreq files' limits, in kHz.
constexpr long LOWEST_FREQUENCY = 800000;
constexpr long HIGHEST_FREQUENCY = 3200000;

/// The simulated server's directory, which only this run has.
std::string getServerDirectory();
/// An open file's path on the simulated server, such as "/dev/ipmi0"; empty for files outside of it.
std::string getPathOnServer(int file);
