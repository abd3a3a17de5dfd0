// The fans' records in the platform definition, on management processors that support APML.
#pragma once

#include <boost/scoped_ptr.hpp>

#include "events/EventStatus.h"
#include "mgmt/SMIF/ChannelInterfaceMessenger.h"

namespace Tavo::SMIF {

constexpr UINT16 APML_FLAGS_ENABLE = 0x1000;  // a fan that blowout leaves alone

#pragma pack(push, 1)
struct PlatDefFanPWM {
    UINT8 type;
    UINT8 size;
    UINT16 recordID;
    UINT8 unused1[84];
    UINT16 flags;   // bit 8: locked
    UINT16 status;  // bit 0: present, bit 5: blowout
    UINT8 fanPWM;
    UINT8 unused2[3];
    UINT8 min;
    UINT8 max;
    UINT8 blowout_speed;
    UINT8 lock_speed;
    UINT8 unused3[5];
    UINT8 pct_blowout;
    UINT8 unused4[22];
};
#pragma pack(pop)
static_assert(sizeof(PlatDefFanPWM) == 128);

/// Finds the fans' records when it first reads. Reports what fails, except a platform definition that can't
/// be right (err::FirmwareError) and more fans than the table has places for (std::out_of_range).
class FanControllerAPML_RegistersHelper : boost::noncopyable {
public:
    FanControllerAPML_RegistersHelper(ChannelInterfaceMessenger& messenger, const TimeOperations&);
    virtual ~FanControllerAPML_RegistersHelper();

    // The table is 16 PlatDefFanPWM records; the first argument isn't used.
    virtual EventStatus readFanRegisters(UINT32, ByteBuffer& table);
    /// Writes the lock of every present fan, and nothing else of its record.
    virtual EventStatus writeFanRegisters(UINT32, const ByteBuffer& table);

private:
    class Implementation;
    boost::scoped_ptr<Implementation> implementation;
};

}  // namespace Tavo::SMIF
