// The integer types of every interface and record, and how a byte is printed.
#pragma once

#include <ostream>
#include <vector>

using UINT8 = unsigned char;
using UINT16 = unsigned short;
using UINT32 = unsigned int;
using UINT64 = unsigned long long;

using ByteVector = std::vector<UINT8>;

namespace std {

/// Prints a byte as a number in the stream's base, never as a character.
ostream& operator<<(ostream& out, const unsigned char& value);

}  // namespace std
