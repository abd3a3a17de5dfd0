// The Python interpreter of the process: the host's, when it runs one, else the component's own.
#pragma once

#include <boost/noncopyable.hpp>

#include <optional>
#include <string>

struct _ts;  // Python's PyThreadState

/// Starts the interpreter unless one runs, and tells whether one runs then. It is never ended. Nobody keeps
/// its lock: the host may use Python too.
bool startInterpreter();
/// Python's reason, after it couldn't start.
std::string getStartFailure();
/// Python objects may only be touched while it does.
bool interpreterRuns();
/// From then on it counts as ended: Python, which is ending, ends each thread that still asks for its lock.
void leaveInterpreter();

/// Held around everything that touches Python objects, until the last of them is released. Whoever holds it
/// may take it again.
class InterpreterLock : boost::noncopyable {
public:
    InterpreterLock();
    ~InterpreterLock();

private:
    std::optional<int> state;
};

/// Leaves that lock to other threads for a while, if this one has it. Whoever calls the component may; the
/// component waits for threads and locks, and must not keep them from the interpreter.
class InterpreterPause : boost::noncopyable {
public:
    InterpreterPause();
    /// Ends the thread instead, as Python does, when the interpreter is ending.
    ~InterpreterPause() noexcept(false);
    /// Whether this thread had the lock.
    bool isInForce() const { return state; }

private:
    _ts* const state;
};
