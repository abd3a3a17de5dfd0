// The message texts of the suite, by name: Msg::exceptionMessage.
#pragma once

#include "events/UserMessage.h"

namespace Msg {

#define MSG(key, name) extern const UserMessage name;
#include "events/Msg.def"
#undef MSG

}  // namespace Msg
