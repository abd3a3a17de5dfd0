// Guards that change how the calling thread is scheduled, until they are destroyed on that thread.
#pragma once

#include <sched.h>

#include <boost/noncopyable.hpp>

#include <array>

#include "foundation/Types.h"

typedef UINT64 LogicalProcessorIndex;

/// The most that Linux can have.
constexpr LogicalProcessorIndex LOGICAL_PROCESSOR_LIMIT = 8192;
/// For the macros that end in "_S". Linux fills no mask that is too short for the server's processors.
typedef std::array<cpu_set_t, LOGICAL_PROCESSOR_LIMIT / CPU_SETSIZE> AffinityMask;

/// Pins the thread to one logical processor.
class ThreadAffinityContext : boost::noncopyable {
public:
    virtual ~ThreadAffinityContext() {}
    /// Whether the thread is still on that processor alone. Linux moves it when the processor goes offline.
    virtual bool isStillPinned() const { return true; }
};

class LinuxThreadAffinityContext : public ThreadAffinityContext {
public:
    explicit LinuxThreadAffinityContext(LogicalProcessorIndex index);
    ~LinuxThreadAffinityContext() override;
    bool isStillPinned() const override;

private:
    LogicalProcessorIndex index;
    AffinityMask savedMask = {};
};

enum ThreadPriority {
    LOWEST_PRIORITY = 0,
    LOW_PRIORITY = 1,
    NORMAL_PRIORITY = 2,
    HIGH_PRIORITY = 3,
    HIGHEST_PRIORITY = 4
};

/// Sets the thread's priority; silently refused without the right to raise it.
class ThreadPriorityContext : boost::noncopyable {
public:
    virtual ~ThreadPriorityContext() {}
};

class UnixLikeThreadPriorityContext : public ThreadPriorityContext {
public:
    explicit UnixLikeThreadPriorityContext(ThreadPriority priority);
    ~UnixLikeThreadPriorityContext() override;

private:
    int savedNiceValue;
};
