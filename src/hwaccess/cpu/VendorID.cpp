#include "hwaccess/cpu/VendorID.h"

namespace cpu {

const std::string INTEL_VENDOR_ID = "GenuineIntel";
const std::string AMD_VENDOR_ID = "AuthenticAMD";
const std::string ARM_VENDOR_ID = "ARM";

}  // namespace cpu
