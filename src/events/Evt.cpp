#include "events/Evt.h"

// Built by the compiler, so that code which runs while the library loads may use them.
namespace Evt {

#define EVT(key, name, category) constinit const Event name(EventKey(key, category));
#include "events/Evt.def"
#undef EVT

}  // namespace Evt
