// Start-up of the processor component, and its end.
#pragma once

#include <boost/shared_ptr.hpp>
#include <boost/smart_ptr/atomic_shared_ptr.hpp>

#include "tc/TC_Adapter.h"

/// What serves the host; empty before the first start. Whoever uses it holds it: the process may end
/// meanwhile. Then an adapter takes its place that does nothing.
extern boost::atomic_shared_ptr<TC_Adapter>& tcAdapter;

/// Builds every service anew, and an adapter that keeps them alive. Throws when a data file of the component
/// is missing or isn't the one it was built with.
boost::shared_ptr<TC_Adapter> setupTC_Adapter();
