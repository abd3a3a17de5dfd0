// The checksums of the suite's messages and events files, by the file's path. Only this component's two files
// ship with it; the build computes theirs. The others are 0.
#pragma once

#include "foundation/Types.h"
#include "model/ShippedChecksums.h"

namespace Checksums {

inline constexpr UINT32 UserMessageListHeaderChecksum = 0;
inline constexpr UINT32 UserMessageListDefinitionsHeaderChecksum = 0;
inline constexpr UINT32 EventListHeaderChecksum = 0;
inline constexpr UINT32 EventListDefinitionsHeaderChecksum = 0;

#define NOT_SHIPPED(component)                                        \
    inline constexpr UINT32 component##_UserMessagesXML_Checksum = 0; \
    inline constexpr UINT32 component##_EventsXML_Checksum = 0;

NOT_SHIPPED(tcaudio)
NOT_SHIPPED(tccpu)
NOT_SHIPPED(tcdld)
NOT_SHIPPED(tcdsc)
NOT_SHIPPED(tcfirewire)
NOT_SHIPPED(tcinspect)
NOT_SHIPPED(tcordex)
NOT_SHIPPED(tckeyboard)
NOT_SHIPPED(tcmemory)
NOT_SHIPPED(tcmodem)
NOT_SHIPPED(tcmouse)
NOT_SHIPPED(tcnetwork)
NOT_SHIPPED(tcparallel)
NOT_SHIPPED(tcpci)
NOT_SHIPPED(tcpdu)
NOT_SHIPPED(tcprocess)
NOT_SHIPPED(tcpwrman)
NOT_SHIPPED(tcrack)
NOT_SHIPPED(tcqav)
NOT_SHIPPED(tcsasmic)
NOT_SHIPPED(tcsasmic2)
NOT_SHIPPED(tcserial)
NOT_SHIPPED(tcstorage)
NOT_SHIPPED(tcstress)
NOT_SHIPPED(tcsysman)
NOT_SHIPPED(tcups)
NOT_SHIPPED(tcusb)
NOT_SHIPPED(tcvideo)
NOT_SHIPPED(test_components_tavo)
NOT_SHIPPED(test_components_keyboard)
NOT_SHIPPED(test_components_memory)
NOT_SHIPPED(test_components_mouse)
NOT_SHIPPED(test_components_network)
NOT_SHIPPED(test_components_powercooling)
NOT_SHIPPED(test_components_security)
NOT_SHIPPED(test_components_storage)

#undef NOT_SHIPPED

}  // namespace Checksums
