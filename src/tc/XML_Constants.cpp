#include "tc/XML_Constants.h"

namespace XML_Constants {

#define XML_NAME(constant, text) const std::string constant = text;
#include "tc/XML_Constants.def"
#undef XML_NAME

}  // namespace XML_Constants
