// Start-up of the processor component.
#pragma once

#include <boost/shared_ptr.hpp>

#include "tc/TC_Adapter.h"

/// Builds every service anew, and an adapter that keeps them alive. Throws when a data file of the component
/// is missing or isn't the one it was built with.
boost::shared_ptr<TC_Adapter> setupTC_Adapter();
