#include "tc/CorvaneTC_AdapterUtility.h"

#include "foundation/Utility.h"

namespace CorvaneTC_AdapterUtility {

const char REALLY_SHORT_TIME[] = "< 1 ms";

std::string formatElapsedTime(const boost::posix_time::time_duration& duration) {
    const auto milliseconds = duration.total_milliseconds();
    if (milliseconds < 1) return REALLY_SHORT_TIME;
    if (milliseconds < 1000) return std::to_string(milliseconds) + " ms";
    return Utility::formatText("%02d:%02d:%02d", duration.hours(), duration.minutes(), duration.seconds());
}

}  // namespace CorvaneTC_AdapterUtility
