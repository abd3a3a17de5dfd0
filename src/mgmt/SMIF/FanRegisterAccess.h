// What both roads to the fans' settings share: a header and bytes go out, a header and bytes come back.
#pragma once

#include <boost/function.hpp>

#include "foundation/ByteBuffer.h"

namespace Tavo::SMIF {

constexpr UINT8 FAN_PRESENT = 0x01;  // in the status of a fan on either road

/// Fills `filled` with the bytes after the reply's header, or throws err::HardwareAccessError when the reply
/// ends before them. `exchange` gets the request and, with its header filled in, the buffer for the reply,
/// and tells whether the request was accepted; `spareBytes` is the room that it has beyond what is read.
void exchangeFanRegisters(const ByteBuffer& requestHeader, const ByteBuffer& sent,
                          const ByteBuffer& responseHeader, ByteBuffer& filled, std::size_t spareBytes,
                          const boost::function<bool(ByteBuffer&, ByteBuffer&)>& exchange);

}  // namespace Tavo::SMIF
