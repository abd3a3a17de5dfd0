#include "hwaccess/IPMI/Transport.h"

#include <stdexcept>

namespace IPMI {

UINT16 Transport::getResponseLength() {
    throw std::domain_error("IPMI::Transport::getResponseLength is not implemented for this transport");
}

}  // namespace IPMI
