// The names by which commands, replies and templates identify the tests of the suite.
#pragma once

namespace TestNames {

#define TEST_NAME(constant, text) inline constexpr char constant[] = text;
#include "descriptors/TestNames.def"
#undef TEST_NAME

}  // namespace TestNames
