// Makes the objects through which discovery and tests talk to the management processor.
#pragma once

#include "mgmt/Tavo_Operations.h"
#include "os/pci/PCI_OperationsFactory.h"

namespace Tavo {

class Tavo_OperationsFactory : boost::noncopyable {
public:
    Tavo_OperationsFactory();
    explicit Tavo_OperationsFactory(const boost::shared_ptr<PCI_OperationsFactory>& pciOperationsFactory)
        : pciOperationsFactory(pciOperationsFactory) {}
    virtual ~Tavo_OperationsFactory() {}
    /// A new object each time; all share the factory's services.
    virtual Tavo_OperationsPtr create();

private:
    boost::shared_ptr<PCI_OperationsFactory> pciOperationsFactory;
};

}  // namespace Tavo
