#include "descriptors/TestNames.h"

namespace TestNames {

#define TEST_NAME(constant, text) const std::string constant = text;
#include "descriptors/TestNames.def"
#undef TEST_NAME

}  // namespace TestNames
