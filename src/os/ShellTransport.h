// Command lines for the operating system, as the processor tests run them.
#pragma once

#include "os/ShellWrapper.h"

namespace shell {

class ShellTransport : boost::noncopyable {
public:
    explicit ShellTransport(const ShellWrapperPtr& shellWrapper) : shellWrapper(shellWrapper) {}
    virtual ~ShellTransport() {}
    /// The exit status, as ShellWrapper tells it.
    virtual int execute(const std::string& commandLine) { return shellWrapper->run(commandLine); }

private:
    ShellWrapperPtr shellWrapper;
};

typedef boost::shared_ptr<ShellTransport> ShellTransportPtr;

/// All transports of a factory share its wrapper.
class ShellTransportFactory : boost::noncopyable {
public:
    ShellTransportFactory();
    /// Throws err::SoftwareAssertionError for a null pointer.
    explicit ShellTransportFactory(const ShellWrapperPtr& shellWrapper);
    virtual ~ShellTransportFactory() {}
    virtual ShellTransportPtr create();

private:
    ShellWrapperPtr shellWrapper;
};

}  // namespace shell
