/*
 * Expands the list in the .def file into string constants within nested namespaces.
 */
#include "model/TestParameterNames.h"

namespace TestParameterNames {

#define GROUP(name) namespace name {
#define END_GROUP }
#define NAME(constant, text) const std::string constant = text;
#include "model/TestParameterNames.def"
#undef GROUP
#undef END_GROUP
#undef NAME

}  // namespace TestParameterNames
