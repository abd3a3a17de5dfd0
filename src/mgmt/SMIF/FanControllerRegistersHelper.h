// The fan controller's registers, through the management processor's pass-through service.
#pragma once

#include <boost/scoped_ptr.hpp>

#include "mgmt/SMIF/ChannelInterfaceMessenger.h"

namespace Tavo::SMIF {

#pragma pack(push, 1)
/// One of the 16 entries of the table at FAN_PWM_TABLE. A present fan with a lock speed keeps that speed.
struct FAN_PWM {
    UINT8 unused1[16];
    UINT8 out;
    UINT8 min;
    UINT8 max;
    UINT8 unused2;
    UINT8 blowout_speed;
    UINT8 status;  // bit 0: present, bit 5: blowout
    UINT8 unused3;
    UINT8 lock_speed;
    UINT8 pct_blowout;
    UINT8 unused4[7];
};
#pragma pack(pop)
static_assert(sizeof(FAN_PWM) == 32);

constexpr UINT32 FAN_PWM_TABLE = 0x1D20;

/// The management processor monitors the fans after every read and write. Throws what fails: the transport's
/// exceptions, and err::HardwareAccessError when monitoring can't be stopped or started.
class FanControllerRegistersHelper : boost::noncopyable {
public:
    FanControllerRegistersHelper(ChannelInterfaceMessenger& messenger, const TimeOperations& timeOperations);
    virtual ~FanControllerRegistersHelper();

    virtual void readFanRegisters(UINT32 address, ByteBuffer& out);
    virtual void writeFanRegisters(UINT32 address, const ByteBuffer& in);

private:
    class Implementation;
    boost::scoped_ptr<Implementation> implementation;
};

}  // namespace Tavo::SMIF
