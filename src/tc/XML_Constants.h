// The element, attribute and value names of the reply XML that describes devices and tests.
#pragma once

namespace XML_Constants {

#define XML_NAME(constant, text) inline constexpr char constant[] = text;
#include "tc/XML_Constants.def"
#undef XML_NAME

}  // namespace XML_Constants
