// Time lapse and slow motion, for timers and sleeps of programs in C++. Python, and waits with a deadline,
// keep the true time.
#include <time.h>

#include <chrono>
#include <cstdlib>

#include "simulator/server/preload/Preloaded.h"

namespace {

typedef std::chrono::nanoseconds Nanoseconds;

double getTimeLapse() {
    static const double timeLapse = [] {
        const char* const text = std::getenv(TIME_LAPSE);
        return text ? std::atof(text) : 1;
    }();
    return timeLapse;
}

Nanoseconds stretch(const timespec& time, double factor) {
    const Nanoseconds whole = std::chrono::seconds(time.tv_sec) + Nanoseconds(time.tv_nsec);
    return std::chrono::duration_cast<Nanoseconds>(whole * factor);
}

timespec makeTimespec(Nanoseconds time) {
    const auto seconds = std::chrono::duration_cast<std::chrono::seconds>(time);
    return {seconds.count(), (time - seconds).count()};
}

}  // namespace

std::chrono::steady_clock::time_point std::chrono::steady_clock::now() noexcept {
    timespec time;
    ::clock_gettime(CLOCK_MONOTONIC, &time);
    return time_point(stretch(time, getTimeLapse()));
}

REPLACEMENT int nanosleep(const timespec* wanted, timespec* left) {
    const timespec time = makeTimespec(stretch(*wanted, 1 / getTimeLapse()));
    timespec remaining = {};
    const int result = ORIGINAL(nanosleep)(&time, &remaining);
    if (left) *left = makeTimespec(stretch(remaining, getTimeLapse()));
    return result;
}
