// Carries one request to a management controller and brings its answer back.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include "events/EventStatus.h"
#include "foundation/ByteBuffer.h"

namespace IPMI {

class Transport : boost::noncopyable {
public:
    virtual ~Transport() {}
    /// The answer begins with the completion code, for the caller to judge. What is longer than the buffer is
    /// cut. Throws when none comes that belongs to the request.
    virtual EventStatus execute(UINT8 netFn, UINT8 command, const ByteBuffer& request,
                                ByteBuffer& response) = 0;
    /// Throws std::domain_error where a transport can't tell.
    virtual UINT16 getResponseLength();
};

typedef boost::shared_ptr<Transport> TransportPtr;

}  // namespace IPMI
