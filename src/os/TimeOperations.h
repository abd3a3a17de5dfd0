// Sleeping, elapsed times, processor time and the current time.
#pragma once

#include <boost/date_time/posix_time/posix_time_types.hpp>
#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include <chrono>
#include <ctime>
#include <set>
#include <string>

#include "foundation/Types.h"

/// Measures on the monotonic clock: a step of the wall clock doesn't show.
class ElapsedTimer : boost::noncopyable {
public:
    ElapsedTimer() { ElapsedTimer::restart(); }
    virtual ~ElapsedTimer() {}
    virtual void restart() { start = std::chrono::steady_clock::now(); }
    virtual boost::posix_time::time_duration getElapsedDuration() const;

private:
    std::chrono::steady_clock::time_point start;
};

class TimeOperations : boost::noncopyable {
public:
    virtual ~TimeOperations() {}
    virtual void sleepMilliseconds(unsigned int milliseconds) const = 0;
    virtual boost::shared_ptr<ElapsedTimer> createElapsedTimer() const = 0;
    /// How long the calling thread has had a processor: other programs don't lengthen it.
    virtual boost::posix_time::time_duration getThreadProcessorTime() const = 0;
    /// How long these logical processors have had nothing to do, together; 0 when the system doesn't tell.
    virtual boost::posix_time::time_duration getIdleTime(const std::set<UINT64>& processors) const = 0;
    /// Throws std::range_error when the system can't tell the time.
    virtual std::time_t getCurrentPOSIX_Time() const = 0;
    /// Local time as text, such as "Wed Dec 23 04:00:00 2026".
    virtual std::string getCurrentTime() const = 0;
};

typedef boost::shared_ptr<TimeOperations> TimeOperationsPtr;

class CommonTimeOperations : public TimeOperations {
public:
    void sleepMilliseconds(unsigned int milliseconds) const override;
    boost::shared_ptr<ElapsedTimer> createElapsedTimer() const override;
    boost::posix_time::time_duration getThreadProcessorTime() const override;
    boost::posix_time::time_duration getIdleTime(const std::set<UINT64>& processors) const override;
    std::time_t getCurrentPOSIX_Time() const override;
    std::string getCurrentTime() const override;
};
