// Everything that the server's management processor is asked and told.
//
// Each group of operations below has a source file in mgmt/operations/.
#pragma once

#include <boost/shared_ptr.hpp>

#include "events/EventStatus.h"
#include "os/pci/PCI_Operations.h"

namespace Tavo {

/// Output arguments change only when the operation succeeds.
class Tavo_Operations {
public:
    explicit Tavo_Operations(const PCI_OperationsPtr& pciOperations) : pciOperations(pciOperations) {}
    virtual ~Tavo_Operations() {}

    // StatusQueries.cpp: the management processor itself.
    /// Whether the server has the older Pexa100 board instead; false when that can't be told.
    virtual EventStatus isPexa100(bool& isPexa100);

private:
    PCI_OperationsPtr pciOperations;
};

typedef boost::shared_ptr<Tavo_Operations> Tavo_OperationsPtr;

}  // namespace Tavo
