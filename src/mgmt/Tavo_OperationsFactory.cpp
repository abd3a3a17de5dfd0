#include "mgmt/Tavo_OperationsFactory.h"

#include <boost/make_shared.hpp>

namespace Tavo {

Tavo_OperationsFactory::Tavo_OperationsFactory()
    : pciOperationsFactory(boost::make_shared<PCI_OperationsFactory>()) {}

Tavo_OperationsPtr Tavo_OperationsFactory::create() {
    return boost::make_shared<Tavo_Operations>(pciOperationsFactory->create());
}

}  // namespace Tavo
