#include "Progress.h"

#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <iostream>

namespace {

const unsigned int ENOUGH_REPORTS = 4;
const double TOLERANCE = 1.05;  // of a busy machine's clockwork

std::string formatSeconds(double seconds) {
    const long minutes = std::lround(seconds / 60);
    if (seconds < 100) return std::to_string(std::lround(seconds)) + " s";
    if (minutes < 100) return std::to_string(minutes) + " min";
    return std::to_string(minutes / 60) + " h " + std::to_string(minutes % 60) + " min";
}

bool onTerminal() {
    static const bool terminal = isatty(STDOUT_FILENO);
    return terminal;
}

}  // namespace

void RemainingTime::report(unsigned int percent, double secondsSinceStart) {
    const double least = secondsSinceStart * 100 / (percent + 1);
    const double most = percent ? secondsSinceStart * 100 / percent : std::numeric_limits<double>::infinity();
    if (least > longest * TOLERANCE || most * TOLERANCE < shortest) *this = RemainingTime();
    elapsed = secondsSinceStart;
    shortest = std::max(shortest, least);
    longest = std::min(longest, most);
    ++agreeingReports;
}

std::string RemainingTime::describe() const {
    if (agreeingReports < ENOUGH_REPORTS) return "";
    const bool known = std::isfinite(longest);
    const double seconds = (known ? (shortest + longest) / 2 : shortest) - elapsed;
    if (seconds < 1) return "";
    return (known ? "about " : "more than ") + formatSeconds(seconds) + " left";
}

void Progress::clearLine() {
    if (onTerminal()) std::cout << "\r\x1b[K";
}

void Progress::show(unsigned int percent) {
    if (percent < lastPercent) {
        *this = Progress();
        show("The test has failed and is tried again");
    }
    lastPercent = percent;
    const Clock::time_point now = Clock::now();
    remaining.report(percent, std::chrono::duration<double>(now - start).count());
    if (!onTerminal()) {
        if (now - lastLine < std::chrono::minutes(1) || percent == percentOfLastLine) return;
        lastLine = now;
        percentOfLastLine = percent;
    }
    const std::string time = remaining.describe();
    clearLine();
    std::cout << "  " << percent << " %" << (time.empty() ? "" : ", " + time) << (onTerminal() ? "" : "\n")
              << std::flush;
}

void Progress::show(const std::string& operation) {
    clearLine();
    std::cout << "  " << operation << std::endl;
}
