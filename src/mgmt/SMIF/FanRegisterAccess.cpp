#include "mgmt/SMIF/FanRegisterAccess.h"

#include <algorithm>

#include "events/Errors.h"
#include "foundation/Debugger.h"
#include "foundation/Utility.h"
#include "mgmt/SMIF/Exchange.h"

namespace Tavo::SMIF {

namespace {

void dump(const char* name, const ByteBuffer& packet) {
    const std::string text = Utility::hexdump(packet.begin(), packet.end(), true, 16);
    dbg::dump(0) << name << " (size " << packet.size() << "):\n" << text << std::endl;
}

}  // namespace

void exchangeFanRegisters(const ByteBuffer& requestHeader, const ByteBuffer& sent,
                          const ByteBuffer& responseHeader, ByteBuffer& filled, std::size_t spareBytes,
                          const boost::function<bool(ByteBuffer&, ByteBuffer&)>& exchange) {
    OwningByteBuffer request(requestHeader.size() + sent.size());
    std::copy(sent.begin(), sent.end(),
              std::copy(requestHeader.begin(), requestHeader.end(), request.begin()));
    OwningByteBuffer response(responseHeader.size() + filled.size() + spareBytes);
    std::copy(responseHeader.begin(), responseHeader.end(), response.begin());

    const bool isAccepted = exchange(request, response);
    dump("accessFanRegisters REQUESTBUFFER", request);
    dump("accessFanRegisters RESPONSEBUFFER", response);
    if (isAccepted && getLength(response) < responseHeader.size() + filled.size())
        throw err::HardwareAccessError("exchangeFanRegisters", "The reply about the fans ends too early.");
    std::copy_n(response.begin() + responseHeader.size(), filled.size(), filled.begin());
}

}  // namespace Tavo::SMIF
