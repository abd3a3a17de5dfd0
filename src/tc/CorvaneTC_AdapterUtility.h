// How replies show the time that a test took.
#pragma once

#include <boost/date_time/posix_time/posix_time_types.hpp>

#include <string>

namespace CorvaneTC_AdapterUtility {

extern const char REALLY_SHORT_TIME[];

/// "< 1 ms", "250 ms", or hours, minutes and seconds: "01:02:05".
std::string formatElapsedTime(const boost::posix_time::time_duration& duration);

}  // namespace CorvaneTC_AdapterUtility
