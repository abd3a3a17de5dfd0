// The debug log: dbg::info(0) << "text" << std::endl; writes one message to whatever is attached.
//
// Each thread has its own stream per severity and keeps its format flags: format hexadecimal parts apart.
// Compute values before the statement: a function that logs too flushes the half-written line.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include <ostream>
#include <string>

#include "foundation/CallStackTracer.h"
#include "foundation/DebugStreamer.h"

namespace dbg {

// The calling thread's stream of a severity. The indentation is a number of spaces before the message.
std::ostream& info(unsigned int indentation);
std::ostream& err(unsigned int indentation);
std::ostream& dump(unsigned int indentation);

/// The one set of streamers of the process.
class Debugger {
public:
    static boost::shared_ptr<DebugStreamer> getInfoDebugStreamer();
    static boost::shared_ptr<DebugStreamer> getErrDebugStreamer();
    static boost::shared_ptr<DebugStreamer> getDumpDebugStreamer();
    static boost::shared_ptr<CallStackTracer> getCallStackTracer();
    /// Whoever has this can log, also when the process exits meanwhile.
    static boost::shared_ptr<void> hold();

private:
    class DebuggerImpl;
};

/// The standard error stream as a destination; nobody deletes it.
boost::shared_ptr<std::ostream> getCerrPtr();

// Every unit that logs makes the debugger before its own static data, whose destructors can so still write.
namespace {
[[maybe_unused]] const boost::shared_ptr<CallStackTracer> callStackPtr = Debugger::getCallStackTracer();
[[maybe_unused]] const boost::shared_ptr<DebugStreamer> dumpDebugPtr = Debugger::getDumpDebugStreamer();
[[maybe_unused]] const boost::shared_ptr<DebugStreamer> errDebugStream = Debugger::getErrDebugStreamer();
[[maybe_unused]] const boost::shared_ptr<DebugStreamer> infoDebugPtr = Debugger::getInfoDebugStreamer();
}  // namespace

}  // namespace dbg
