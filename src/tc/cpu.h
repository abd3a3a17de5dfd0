// Start-up of the processor component, and its end.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>
#include <boost/smart_ptr/atomic_shared_ptr.hpp>

#include <mutex>

#include "tc/TC_Adapter.h"

/// What serves the host; empty before the first start. Whoever uses it holds it: the process may end
/// meanwhile. Then an adapter takes its place that does nothing.
extern boost::atomic_shared_ptr<TC_Adapter>& tcAdapter;

/// Around a whole start, for which an exit waits. Replaced services end with it, unless still in use.
class Start : boost::noncopyable {
public:
    Start();
    ~Start();
    /// Not once the host exits.
    bool isPossible() const { return lock.owns_lock(); }

private:
    std::unique_lock<std::recursive_timed_mutex> lock;
};

/// Builds every service anew, and an adapter that keeps them alive. Throws when a data file of the component
/// is missing or isn't the one it was built with.
boost::shared_ptr<TC_Adapter> setupTC_Adapter();
