/*
 * Supplies the tracer used where the call stack can't be inspected. The factory makes a
 * DummyCallStackTracer, whose answers are fixed placeholder texts, so callers get a printable
 * string instead of a failure.
 */
#include "foundation/CallStackTracer.h"

#include <boost/make_shared.hpp>

namespace {

const char UNKNOWN_CALL_STACK[] = "{unknown call stack}";
const char UNKNOWN_FUNCTION[] = "{unknown function}";

}  // namespace

std::string DummyCallStackTracer::getCallStack() const {
    return UNKNOWN_CALL_STACK;
}
std::string DummyCallStackTracer::whoAmI() const {
    return UNKNOWN_FUNCTION;
}
std::string DummyCallStackTracer::whoCalledMe() const {
    return UNKNOWN_FUNCTION;
}

boost::shared_ptr<CallStackTracer> PlatformSpecificCallStackTracerFactory::create() {
    return boost::make_shared<DummyCallStackTracer>();
}
