// Remembers which process something belongs to.
#pragma once

#include <unistd.h>

/// A forked child has a copy of every object, and runs its exit handlers and destructors too. What belongs to
/// the parent (a session, a channel, a changed setting) must survive that.
class OwningProcess {
public:
    bool isThisOne() const { return ::getpid() == process; }

private:
    pid_t process = ::getpid();
};
