// Read the inventory data of a replaceable unit (FRU) through the management controller.
#pragma once

#include "hwaccess/IPMI/Command.h"

namespace IPMI {

#pragma pack(push, 1)
struct FRU_Inventory_Area_Info_Request {
    UINT8 fruDeviceId;
};
struct FRU_Inventory_Area_Info_Response {
    UINT8 completionCode;
    UINT16 areaSize;   // in bytes
    UINT8 accessType;  // bit 0: by words
};
struct ReadFRU_Request {
    UINT8 fruDeviceId;
    UINT16 offset;
    UINT8 count;
};
struct ReadFRU_Response {
    UINT8 completionCode;
    UINT8 countReturned;
    UINT8 data[32];
};
#pragma pack(pop)
static_assert(sizeof(FRU_Inventory_Area_Info_Response) == 4 && sizeof(ReadFRU_Request) == 4 &&
              sizeof(ReadFRU_Response) == 34);

class GetFRU_InventoryAreaInfo_Command : public Command {
public:
    GetFRU_InventoryAreaInfo_Command(TransportPtr transport, UINT8 fruDeviceId);
    EventStatus execute() override;
    /// The whole response, from the completion code on.
    virtual void getFruInventory_DataBuffer(ByteVector& bytes) const;
    /// The size in bytes.
    virtual UINT16 getFruInventoryArea() const;

private:
    FRU_Inventory_Area_Info_Request request;
    FRU_Inventory_Area_Info_Response response = {};
};

class ReadFRU_Command : public Command {
public:
    /// A response has room for 32 bytes.
    ReadFRU_Command(TransportPtr transport, UINT8 fruDeviceId, UINT16 offset, UINT8 count);
    EventStatus execute() override;
    /// The whole response: the completion code, how many bytes were read, and 32 bytes.
    virtual void getReadFru_DataBuffer(ByteVector& bytes) const;

private:
    ReadFRU_Request request;
    ReadFRU_Response response = {};
};

typedef boost::shared_ptr<GetFRU_InventoryAreaInfo_Command> GetFRU_InventoryAreaInfo_CommandPtr;
typedef boost::shared_ptr<ReadFRU_Command> ReadFRU_CommandPtr;

}  // namespace IPMI
