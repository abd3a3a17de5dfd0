// The PCI Express capability of a function: the link's speed and width as texts.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include <string>
#include <vector>

#include "foundation/Types.h"

namespace PCI {

/// The capability structure up to the Slot Status 2 register, as configuration space holds it.
struct PCI_ExpressCapabilityData {
    UINT8 beforeLinkStatus[0x12];
    UINT16 currentLinkSpeed : 4;
    UINT16 negotiatedLinkWidth : 6;
    UINT16 otherLinkStatus : 6;
    UINT8 afterLinkStatus[40];
};
static_assert(sizeof(PCI_ExpressCapabilityData) == 60);

/// What doesn't fit throws std::domain_error.
class PCI_ExpressCapability : boost::noncopyable {
public:
    /// Takes the first 60 bytes.
    virtual void setBytes(std::vector<UINT8>& bytes);
    /// "8.0GT/s"
    virtual std::string getCurrentLinkSpeed();
    /// "x16"
    virtual std::string getNegotiatedLinkWidth();
    virtual ~PCI_ExpressCapability() {}

private:
    PCI_ExpressCapabilityData data = {};
};

typedef boost::shared_ptr<PCI_ExpressCapability> PCI_ExpressCapabilityPtr;

}  // namespace PCI
