// Tells whose fault it is that a management controller refused a request.
#pragma once

#include "events/Event.h"

namespace IPMI {

class IPMI_CompletionHandler {
public:
    virtual ~IPMI_CompletionHandler() {}
    virtual Event getEventStatus(UINT8 completionCode) const;
};

}  // namespace IPMI
