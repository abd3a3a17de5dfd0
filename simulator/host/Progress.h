// How far a running test is, and how long it will still take.
#pragma once

#include <chrono>
#include <limits>
#include <string>

/// Foretells a test from its reports, if they come steadily: of others it says nothing.
class RemainingTime {
public:
    /// The percentage is rounded down.
    void report(unsigned int percent, double secondsSinceStart);
    /// "about 19 min left", "more than 1 h 35 min left", or nothing.
    std::string describe() const;

private:
    double elapsed = 0;
    double shortest = 0;  // the whole test takes between the two
    double longest = std::numeric_limits<double>::infinity();
    unsigned int agreeingReports = 0;
};

/// Begins with a test. On a terminal it is one line that changes; elsewhere a line a minute at most, and one
/// for each percentage.
class Progress {
public:
    void show(unsigned int percent);
    void show(const std::string& operation);
    /// Makes room for the verdict.
    static void clearLine();

private:
    typedef std::chrono::steady_clock Clock;

    Clock::time_point start = Clock::now();
    Clock::time_point lastLine = start;
    unsigned int lastPercent = 0;
    unsigned int percentOfLastLine = 100;
    RemainingTime remaining;
};
