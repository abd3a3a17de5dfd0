// The names of test parameters and of their namespaces, and the values that some of them take.
#pragma once

#include <string>

/// Built when the library loads: don't read them in initialisers of static data.
namespace TestParameterNames {

#define GROUP(name) namespace name {
#define END_GROUP }
#define NAME(constant, text) extern const std::string constant;
#include "model/TestParameterNames.def"
#undef GROUP
#undef END_GROUP
#undef NAME

}  // namespace TestParameterNames
