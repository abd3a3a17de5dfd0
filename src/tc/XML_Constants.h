// The element, attribute and value names of the reply XML that describes devices and tests.
#pragma once

#include <string>

/// Built when the library loads: don't read them in initialisers of static data.
namespace XML_Constants {

#define XML_NAME(constant, text) extern const std::string constant;
#include "tc/XML_Constants.def"
#undef XML_NAME

}  // namespace XML_Constants
