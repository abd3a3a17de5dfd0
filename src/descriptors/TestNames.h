// The names by which commands, replies and templates identify the tests of the suite.
#pragma once

#include <string>

/// Built when the library loads: don't read them in initialisers of static data.
namespace TestNames {

#define TEST_NAME(constant, text) extern const std::string constant;
#include "descriptors/TestNames.def"
#undef TEST_NAME

}  // namespace TestNames
