#include "events/Msg.h"

// Built by the compiler, so that code which runs while the library loads may use them.
namespace Msg {

#define MSG(key, name) constinit const UserMessage name{UserMessageKey(key)};
#include "events/Msg.def"
#undef MSG

}  // namespace Msg
