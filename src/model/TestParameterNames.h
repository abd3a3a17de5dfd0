// The names of test parameters and of their namespaces, and the values that some of them take.
#pragma once

namespace TestParameterNames {

#define GROUP(name) namespace name {
#define END_GROUP }
#define NAME(constant, text) inline constexpr char constant[] = text;
#include "model/TestParameterNames.def"
#undef GROUP
#undef END_GROUP
#undef NAME

}  // namespace TestParameterNames
