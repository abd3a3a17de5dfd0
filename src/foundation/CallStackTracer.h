// Tells who called whom, where a platform can. This one can't.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include <string>

// Answers are returned as strings by value, so a caller can keep them after the tracer is gone.
class CallStackTracer : boost::noncopyable {
public:
    virtual ~CallStackTracer() {}
    virtual std::string getCallStack() const = 0;
    virtual std::string whoAmI() const = 0;
    virtual std::string whoCalledMe() const = 0;
};

// Has no state, so threads can share one instance without a lock.
class DummyCallStackTracer : public CallStackTracer {
public:
    std::string getCallStack() const override;
    std::string whoAmI() const override;
    std::string whoCalledMe() const override;
};

class CallStackTracerFactory : boost::noncopyable {
public:
    virtual ~CallStackTracerFactory() {}
    virtual boost::shared_ptr<CallStackTracer> create() = 0;
};

// The debugger calls create while it builds its single instance. An implementation must therefore
// not log, which would enter that unfinished initialization again.
class PlatformSpecificCallStackTracerFactory : public CallStackTracerFactory {
public:
    boost::shared_ptr<CallStackTracer> create() override;
};
