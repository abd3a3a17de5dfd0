// The events of the suite, by name: Evt::operationException.
#pragma once

#include "events/Event.h"

namespace Evt {

#define EVT(key, name, category) extern const Event name;
#include "events/Evt.def"
#undef EVT

}  // namespace Evt
