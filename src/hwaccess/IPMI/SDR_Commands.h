// Read one sensor data record (SDR) of a management controller: from its repository, or from the records that
// a controller without one keeps of its own sensors.
#pragma once

#include <set>

#include "hwaccess/IPMI/Command.h"

namespace IPMI {

constexpr UINT16 FIRST_SDR_RECORD = 0x0000;
constexpr UINT16 LAST_SDR_RECORD = 0xFFFF;  // follows the last one

constexpr UINT8 FULL_SDR_RECORD = 0x01;
constexpr UINT8 COMPACT_SDR_RECORD = 0x02;
constexpr UINT8 FRU_DEVICE_RECORD_TYPE = 0x11;

#pragma pack(push, 1)
struct SDR_Request {
    UINT16 reservationID;
    UINT16 recordID;
    UINT8 offset;
    UINT8 bytesToRead;  // 0xFF: the whole record
};
struct SDR_Response {
    UINT8 completionCode;
    UINT16 nextRecordID;
    UINT8 record[65];
};
#pragma pack(pop)
static_assert(sizeof(SDR_Request) == 6 && sizeof(SDR_Response) == 68);

/// What a kind of record doesn't have reads as 0 or empty.
class SDR_Command : public Command {
public:
    EventStatus execute() override;

    virtual UINT16 getNextRecordID() const;
    virtual UINT8 getEntityID() const;
    virtual UINT8 getEntityInstance() const;
    virtual UINT8 getSensorNumber() const;
    virtual UINT8 getSensorType() const;
    virtual UINT8 getReadingType() const;
    virtual UINT8 getSensorUnits() const;
    virtual std::string getSensorID_String() const;
    virtual UINT8 getSensorOwnerID() const;
    virtual UINT8 getSensorOwnerLUN() const;
    virtual UINT8 getSensorChannel() const;

    // How a raw reading becomes a value: in full records alone.
    virtual UINT8 getLinearization() const;
    virtual UINT16 getM_tolerance() const;
    virtual UINT32 getB_accuracy_exp_direction_rExp_bExp() const;

    /// The whole response, from the completion code on.
    virtual void getSDR_DataBuffer(ByteVector& bytes) const;

    // These answer without a good response too.
    virtual UINT16 getRecordID() const;  // the one asked for; of the first record, its own
    virtual SDR_Response getSDR_Response() const { return response; }
    virtual UINT8 getRecordType() const;
    virtual UINT8 getFruID() const;

protected:
    SDR_Command(const std::string& className, UINT8 netFn, UINT8 command, const TransportPtr& transport,
                UINT16 recordID);

private:
    void check(const std::string& type, const std::string& getter) const;
    UINT8 read(const char* getter, std::size_t byte, bool isInRecord = true) const;
    bool isSensorRecord() const;

    const std::string className;
    const UINT8 netFn;
    const UINT8 command;
    const UINT16 recordID;
    SDR_Response response = {};
};

class GetSDR_Command : public SDR_Command {
public:
    GetSDR_Command(TransportPtr transport, UINT16 recordID)
        : SDR_Command("GetSDR_Command", STORAGE_NETFN, GET_SDR_COMMAND_CODE, transport, recordID) {}
};

class GetDeviceSDR_Command : public SDR_Command {
public:
    GetDeviceSDR_Command(TransportPtr transport, UINT16 recordID)
        : SDR_Command("GetDeviceSDR_Command", SENSOR_NETFN, GET_DEVICE_SDR_COMMAND_CODE, transport,
                      recordID) {}
};

typedef boost::shared_ptr<SDR_Command> SDR_CommandPtr;
typedef boost::shared_ptr<GetSDR_Command> GetSDR_CommandPtr;
typedef boost::shared_ptr<GetDeviceSDR_Command> GetDeviceSDR_CommandPtr;

/// Visits the records in their order, until one can't be read. A chain that points back ends there.
template <typename Record, typename Read, typename Visit>
EventStatus walkSDR_Records(const Read& read, const Visit& visit) {
    EventStatus status;
    std::set<UINT16> seen;
    for (UINT16 recordID = FIRST_SDR_RECORD; recordID != LAST_SDR_RECORD && seen.insert(recordID).second;) {
        Record record;  // a new one: nothing of the one before may show
        status = read(recordID, record);
        if (status.hasFailureEvents()) break;
        seen.insert(record.recordID);  // the first one has another than the one that asks for it
        visit(record);
        recordID = record.nextRecordID;
    }
    return status;
}

}  // namespace IPMI
