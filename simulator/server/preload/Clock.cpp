// Time lapse and slow motion, for timers and sleeps of programs in C++. Python, and waits with a deadline,
// keep the true time. On slow processors, threads need more processor time for the same work.
#include <sched.h>
#include <time.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <fstream>

#include "simulator/management_processor/State.h"
#include "simulator/server/preload/Preloaded.h"

namespace {

typedef std::chrono::nanoseconds Nanoseconds;

/// How many times longer slow processors take.
constexpr double SLOWNESS = 5;

double getTimeLapse() {
    static const double timeLapse = [] {
        const char* const text = std::getenv(TIME_LAPSE);
        return text ? std::atof(text) : 1;
    }();
    return timeLapse;
}

Nanoseconds getNanoseconds(const timespec& time) {
    return std::chrono::seconds(time.tv_sec) + Nanoseconds(time.tv_nsec);
}

Nanoseconds stretch(Nanoseconds time, double factor) {
    return std::chrono::duration_cast<Nanoseconds>(time * factor);
}

timespec makeTimespec(Nanoseconds time) {
    const auto seconds = std::chrono::duration_cast<std::chrono::seconds>(time);
    return {seconds.count(), (time - seconds).count()};
}

template <typename Value>
Value read(const std::string& path, Value otherwise) {
    Value value;
    return std::ifstream(path) >> value ? value : otherwise;
}

// Of the processor that the calling thread runs on.

bool isAtLowestFrequency() {
    const std::string scaling =
        "/sys/devices/system/cpu/cpu" + std::to_string(::sched_getcpu()) + "/cpufreq/scaling_";
    const std::string governor = read<std::string>(scaling + "governor", "");
    long frequency = governor == "powersave" ? LOWEST_FREQUENCY : HIGHEST_FREQUENCY;
    if (governor == "userspace") frequency = read(scaling + "setspeed", frequency);
    frequency = std::min(frequency, read(scaling + "max_freq", HIGHEST_FREQUENCY));
    return std::max(frequency, read(scaling + "min_freq", LOWEST_FREQUENCY)) <= LOWEST_FREQUENCY;
}

bool isSlow() {
    const simulator::State state;
    const bool shouldBeSlow = simulator::isSlowed(state) || isAtLowestFrequency();
    const int processor = ::sched_getcpu();
    if (state.getNumber(simulator::FAULTY_PROCESSOR, processor) != processor) return shouldBeSlow;
    return (shouldBeSlow && !state.getNumber(simulator::NEVER_SLOWED)) !=
           (state.getNumber(simulator::SLOWED_BACKWARDS) != 0);
}

}  // namespace

REPLACEMENT int clock_gettime(clockid_t clock, timespec* time) noexcept {
    static const auto original = ORIGINAL(clock_gettime);
    const int result = original(clock, time);
    if (clock != CLOCK_THREAD_CPUTIME_ID || result != 0) return result;
    // What has passed since the thread's last look counts at the present speed.
    thread_local Nanoseconds counted(0);
    thread_local Nanoseconds shown(0);
    shown += stretch(getNanoseconds(*time) - counted, getTimeLapse() * (isSlow() ? SLOWNESS : 1));
    original(clock, time);  // finding out the speed isn't the thread's work
    counted = getNanoseconds(*time);
    *time = makeTimespec(shown);
    return 0;
}

std::chrono::steady_clock::time_point std::chrono::steady_clock::now() noexcept {
    timespec time;
    ::clock_gettime(CLOCK_MONOTONIC, &time);
    return time_point(stretch(getNanoseconds(time), getTimeLapse()));
}

REPLACEMENT int nanosleep(const timespec* wanted, timespec* left) {
    const timespec time = makeTimespec(stretch(getNanoseconds(*wanted), 1 / getTimeLapse()));
    timespec remaining = {};
    const int result = ORIGINAL(nanosleep)(&time, &remaining);
    if (left) *left = makeTimespec(stretch(getNanoseconds(remaining), getTimeLapse()));
    return result;
}
