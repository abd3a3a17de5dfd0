#include "os/TimeOperations.h"

#include <unistd.h>

#include <boost/make_shared.hpp>

#include <fstream>
#include <limits>
#include <locale>
#include <stdexcept>
#include <thread>

boost::posix_time::time_duration ElapsedTimer::getElapsedDuration() const {
    const auto elapsed = std::chrono::steady_clock::now() - start;
    return boost::posix_time::microseconds(
        std::chrono::duration_cast<std::chrono::microseconds>(elapsed).count());
}

void CommonTimeOperations::sleepMilliseconds(unsigned int milliseconds) const {
    std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
}

boost::shared_ptr<ElapsedTimer> CommonTimeOperations::createElapsedTimer() const {
    return boost::make_shared<ElapsedTimer>();
}

boost::posix_time::time_duration CommonTimeOperations::getThreadProcessorTime() const {
    std::timespec time = {};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return boost::posix_time::seconds(time.tv_sec) + boost::posix_time::microseconds(time.tv_nsec / 1000);
}

boost::posix_time::time_duration CommonTimeOperations::getIdleTime(const std::set<UINT64>& processors) const {
    std::ifstream file("/proc/stat");
    file.imbue(std::locale::classic());
    long sum = 0;
    std::string name;
    for (long user, nice, system, idle, ioWait;  // idle as well, while somebody's data are on their way
         file >> name >> user >> nice >> system >> idle >> ioWait && name.starts_with("cpu");
         file.ignore(std::numeric_limits<std::streamsize>::max(), '\n'))
        if (name.size() > 3 && processors.contains(std::stoull(name.substr(3)))) sum += idle + ioWait;
    return boost::posix_time::milliseconds(sum * 1000 / sysconf(_SC_CLK_TCK));
}

std::time_t CommonTimeOperations::getCurrentPOSIX_Time() const {
    const std::time_t now = std::time(nullptr);
    if (now == -1) throw std::range_error("getCurrentPOSIX_Time: time( NULL ) failed!");
    return now;
}

std::string CommonTimeOperations::getCurrentTime() const {
    const std::time_t now = getCurrentPOSIX_Time();
    char buffer[26];  // what ctime_r asks for; it refuses years that don't fit
    tzset();          // ctime_r may go on with the time zone of the process start
    const char* const line = ctime_r(&now, buffer);
    std::string text(line ? line : "");
    if (!text.empty()) text.pop_back();
    return text;
}
