// How processors name their makers; compared with StandardFunction0000_Command::getVendorID_String().
#pragma once

#include <string>

namespace cpu {

extern const std::string INTEL_VENDOR_ID;
extern const std::string AMD_VENDOR_ID;
extern const std::string ARM_VENDOR_ID;

}  // namespace cpu
