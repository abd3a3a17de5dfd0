// Finds the hardware and puts it into the discovery repository.
#pragma once

#include <boost/noncopyable.hpp>

#include "events/UI_Facade.h"

class DiscoveryAlgorithm : boost::noncopyable {
public:
    virtual ~DiscoveryAlgorithm() {}
    /// Reports what went wrong through the facade, at its end.
    virtual void run(UI_Facade& facade) = 0;
};
