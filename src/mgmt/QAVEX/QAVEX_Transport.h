// Runs scripts on the management processor: quilbo, its maker's configuration tool, takes them there.
#pragma once

#include <boost/make_shared.hpp>

#include "mgmt/ManagementProcessorLock.h"
#include "xml/XML_Element.h"

namespace Tavo::QAVEX {

/// For one thread at a time. Script and reply pass through files in the working directory.
class QAVEX_Transport : boost::noncopyable {
public:
    explicit QAVEX_Transport(const InterprocessOperationsPtr& interprocessOperations)
        : interprocessOperations(interprocessOperations) {}
    virtual ~QAVEX_Transport() {}

    /// The elements of the reply are children of the root. A refusal is a RESPONSE or COMMENT among them
    /// whose STATUS isn't "0x0000". Throws when there is no reply.
    virtual XML_ElementPtr execute(const XML_ElementPtr& script);

private:
    InterprocessOperationsPtr interprocessOperations;
    ManagementProcessorLock lock;
};

class QAVEX_TransportFactory : boost::noncopyable {
public:
    QAVEX_TransportFactory() : QAVEX_TransportFactory(boost::make_shared<InterprocessOperations>()) {}
    /// Throws err::SoftwareAssertionError for a null pointer.
    explicit QAVEX_TransportFactory(const InterprocessOperationsPtr& interprocessOperations);
    virtual ~QAVEX_TransportFactory() {}
    virtual boost::shared_ptr<QAVEX_Transport> create();

private:
    InterprocessOperationsPtr interprocessOperations;
};

}  // namespace Tavo::QAVEX
