/*
 * Computes the CRC that the POSIX cksum utility prints, over the text and then its length.
 */
#include <boost/crc.hpp>

#include "foundation/Utility.h"

namespace Utility {

UINT32 checksum(const std::string& text) {
    boost::crc_optimal<32, 0x04C11DB7, 0, 0xFFFFFFFF, false, false> crc;
    crc.process_bytes(text.data(), text.size());
    // The length goes in lowest byte first, without leading zeros: 300 adds 0x2C and 0x01, and 0
    // adds nothing.
    for (std::size_t length = text.size(); length != 0; length >>= 8) crc.process_byte(length & 0xFF);
    return crc.checksum();
}

}  // namespace Utility
