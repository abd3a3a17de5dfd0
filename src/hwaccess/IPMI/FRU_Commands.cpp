#include "hwaccess/IPMI/FRU_Commands.h"

#include <cstddef>
#include <iostream>

#include "foundation/Debugger.h"
#include "foundation/Utility.h"

namespace IPMI {

namespace {

template <typename Response>
ByteVector toBytes(const Response& response) {
    const auto* const bytes = reinterpret_cast<const UINT8*>(&response);
    return ByteVector(bytes, bytes + sizeof response);
}

/// True, for a command to accept the response.
template <typename Response>
bool logGoodResponse(const std::string& name, const Response& response) {
    if (response.completionCode == IPMI_NO_ERROR)
        dbg::info(0) << name << " Response Buffer: \n"
                     << Utility::hexdump(toBytes(response), true, 16) << std::endl;
    return true;
}

}  // namespace

GetFRU_InventoryAreaInfo_Command::GetFRU_InventoryAreaInfo_Command(TransportPtr transport, UINT8 fruDeviceId)
    : Command(
          "IPMI::GetFRU_InventoryAreaInfo_Command::GetFRU_InventoryAreaInfo_Command(IPMI::TransportPtr, "
          "UINT8)",
          transport),
      request{fruDeviceId} {}

EventStatus GetFRU_InventoryAreaInfo_Command::execute() {
    const WrappingByteBuffer requestBytes(request);
    WrappingByteBuffer responseBytes(response);
    return exchange("IPMI::GetFRU_InventoryAreaInfo_Command::execute", STORAGE_NETFN,
                    GET_FRU_INVENTORY_AREA_INFO_COMMAND_CODE, requestBytes, responseBytes, [&] {
                        std::cout << " Get FRU Inventory Area Info Command Completion Code:\n" +
                                         std::to_string(response.completionCode) + "\n"
                                  << std::flush;
                        return logGoodResponse("Get FRU Inventory Area Info", response);
                    });
}

void GetFRU_InventoryAreaInfo_Command::getFruInventory_DataBuffer(ByteVector& bytes) const {
    checkValid(
        "virtual void IPMI::GetFRU_InventoryAreaInfo_Command::getFruInventory_DataBuffer(ByteVector&)");
    bytes = toBytes(response);
}

UINT16 GetFRU_InventoryAreaInfo_Command::getFruInventoryArea() const {
    checkValid("virtual UINT16 IPMI::GetFRU_InventoryAreaInfo_Command::getFruInventoryArea()");
    return response.areaSize;
}

ReadFRU_Command::ReadFRU_Command(TransportPtr transport, UINT8 fruDeviceId, UINT16 offset, UINT8 count)
    : Command("IPMI::ReadFRU_Command::ReadFRU_Command(IPMI::TransportPtr, UINT8, UINT16, UINT8)", transport),
      request{fruDeviceId, offset, count} {}

EventStatus ReadFRU_Command::execute() {
    const WrappingByteBuffer requestBytes(request);
    WrappingByteBuffer responseBytes(response);
    return exchange("IPMI::ReadFRU_Command::execute", STORAGE_NETFN, READ_FRU_COMMAND_CODE, requestBytes,
                    responseBytes, [&] {
                        return logGoodResponse("Read FRU", response) &&
                               getResponseLength() >=
                                   offsetof(ReadFRU_Response, data) + response.countReturned;
                    });
}

void ReadFRU_Command::getReadFru_DataBuffer(ByteVector& bytes) const {
    checkValid("virtual void IPMI::ReadFRU_Command::getReadFru_DataBuffer(ByteVector&)");
    bytes = toBytes(response);
}

}  // namespace IPMI
