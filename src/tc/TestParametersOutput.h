// Lists test parameters in the debug log.
#pragma once

#include <ostream>

#include "model/TestParameters.h"

std::ostream& operator<<(std::ostream& out, const TestParameters& parameters);
