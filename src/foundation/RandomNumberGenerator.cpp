#include "foundation/RandomNumberGenerator.h"

#include <boost/date_time/posix_time/posix_time.hpp>

UINT32 getSeedFromClock() {
    return static_cast<UINT32>(
        boost::posix_time::microsec_clock::local_time().time_of_day().total_milliseconds());
}
