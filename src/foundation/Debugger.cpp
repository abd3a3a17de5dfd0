/*
 * Holds the process-wide debug log and gives access to its parts. The free functions info, err and
 * dump fetch the streamer of their severity from the single DebuggerImpl and return the calling
 * thread's stream from it. That instance is made at the first request, from whichever unit asks
 * first, so logging works during static initialization too.
 */
#include "foundation/Debugger.h"

#include <boost/core/null_deleter.hpp>
#include <boost/make_shared.hpp>
#include <boost/ref.hpp>

#include <iostream>

namespace dbg {

class Debugger::DebuggerImpl : boost::noncopyable {
public:
    // The language lets only one thread initialize the static; others that arrive meanwhile wait
    // for it.
    static DebuggerImpl& getInstance() {
        // Never ends: a host may exit while threads of a test still write to the log.
        static DebuggerImpl& instance = *new DebuggerImpl;
        return instance;
    }

    // Must be declared before the streamers, whose constructors take a reference to it. Sharing
    // one registrar is what gives an output attached to several severities a single lock.
    InstanceMutexRegistrar registrar;
    const boost::shared_ptr<CallStackTracer> tracer = PlatformSpecificCallStackTracerFactory().create();
    const boost::shared_ptr<DebugStreamer> dump = boost::make_shared<DebugStreamer>(boost::ref(registrar));
    const boost::shared_ptr<DebugStreamer> err = boost::make_shared<DebugStreamer>(boost::ref(registrar));
    const boost::shared_ptr<DebugStreamer> info = boost::make_shared<DebugStreamer>(boost::ref(registrar));
};

boost::shared_ptr<DebugStreamer> Debugger::getInfoDebugStreamer() {
    return DebuggerImpl::getInstance().info;
}
boost::shared_ptr<DebugStreamer> Debugger::getErrDebugStreamer() {
    return DebuggerImpl::getInstance().err;
}
boost::shared_ptr<DebugStreamer> Debugger::getDumpDebugStreamer() {
    return DebuggerImpl::getInstance().dump;
}
boost::shared_ptr<CallStackTracer> Debugger::getCallStackTracer() {
    return DebuggerImpl::getInstance().tracer;
}

// The reference must not be passed to another thread, as the stream behind it has no lock.
std::ostream& info(unsigned int indentation) {
    return Debugger::getInfoDebugStreamer()->getStream(indentation, Debugger::getCallStackTracer());
}
std::ostream& err(unsigned int indentation) {
    return Debugger::getErrDebugStreamer()->getStream(indentation, Debugger::getCallStackTracer());
}
std::ostream& dump(unsigned int indentation) {
    return Debugger::getDumpDebugStreamer()->getStream(indentation, Debugger::getCallStackTracer());
}

// The null deleter keeps the shared pointer from deleting std::cerr, which it doesn't own.
boost::shared_ptr<std::ostream> getCerrPtr() {
    static const boost::shared_ptr<std::ostream> cerrPtr(&std::cerr, boost::null_deleter());
    return cerrPtr;
}

}  // namespace dbg
