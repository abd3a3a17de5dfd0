// How processors name their makers; compared with StandardFunction0000_Command::getVendorID_String().
#pragma once

namespace cpu {

inline constexpr char INTEL_VENDOR_ID[] = "GenuineIntel";
inline constexpr char AMD_VENDOR_ID[] = "AuthenticAMD";
inline constexpr char ARM_VENDOR_ID[] = "ARM";

}  // namespace cpu
