// What every command to the management processor has in common, SMIF packet or QAVEX script.
#pragma once

#include <boost/noncopyable.hpp>

#include <string>

#include "events/EventStatus.h"
#include "foundation/Types.h"

namespace Tavo {

/// Made for one use: execute it, look at the status, then read the getters. `execute` lets exceptions of the
/// transport pass.
class Tavo_Command : boost::noncopyable {
public:
    virtual ~Tavo_Command() {}
    virtual EventStatus execute() = 0;
    /// What the management processor answered; 0 is success.
    virtual UINT32 getErrorCode() { return 0; }

protected:
    /// Throws err::SoftwareAssertionError unless the reply may be read.
    void checkValid(const std::string& where) const;

    bool valid = false;
};

}  // namespace Tavo
