#include "hwaccess/IPMI/IPMI_CompletionHandler.h"

#include "events/Evt.h"
#include "events/Msg.h"
#include "foundation/Utility.h"

namespace IPMI {

namespace {

const UserMessage& getFault(UINT8 completionCode) {
    switch (completionCode) {
        case 0xC0:
        case 0xC3:
        case 0xD0:
        case 0xD1:
        case 0xD2:
        case 0xD3:
        case 0xD5:
            return Msg::ipmiNodeBusy;
        // Our request was wrong.
        case 0xC1:
        case 0xC2:
        case 0xC7:
        case 0xC8:
        case 0xC9:
        case 0xCC:
        case 0xCD:
        case 0xCF:
            return Msg::ipmiDiagsFault;
    }
    const bool isOfDevice = completionCode >= 0x01 && completionCode <= 0x7E;
    const bool isOfCommand = completionCode >= 0x80 && completionCode <= 0xBE;
    return isOfDevice || isOfCommand ? Msg::ipmiDiagsFault : Msg::ipmiTAVOFault;
}

}  // namespace

Event IPMI_CompletionHandler::getEventStatus(UINT8 completionCode) const {
    return Evt::unexpectedErrorWhileReadingTemperature +
           getFault(completionCode) % Utility::hexify(completionCode, true);
}

}  // namespace IPMI
