#include "os/ShellTransport.h"

#include <boost/make_shared.hpp>

#include "events/Errors.h"

namespace shell {

ShellTransportFactory::ShellTransportFactory() : ShellTransportFactory(boost::make_shared<ShellWrapper>()) {}

ShellTransportFactory::ShellTransportFactory(const ShellWrapperPtr& shellWrapper)
    : shellWrapper(shellWrapper) {
    if (!shellWrapper)
        throw err::SoftwareAssertionError("void shell::ShellTransportFactory::Init(ShellWrapperPtr)",
                                          "Invalid ShellWrapperPtr pointer in ShellTransportFactory ctor.");
}

ShellTransportPtr ShellTransportFactory::create() {
    return boost::make_shared<ShellTransport>(shellWrapper);
}

}  // namespace shell
