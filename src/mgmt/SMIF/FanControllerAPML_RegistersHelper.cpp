/*
 * Reads the fan records of the platform definition into a table and writes the fans' speed locks
 * back as small patches. The first read walks the definition header by header to collect the
 * record IDs, which are then kept, and downloads each of those records whole. A write doesn't need
 * that list, as it takes the IDs from the table it is given. Requests of either kind go through
 * accessFanRegisters, which turns an APML error code into an event, so callers look at the status
 * for failures. Damaged definitions are thrown instead.
 */
#include "mgmt/SMIF/FanControllerAPML_RegistersHelper.h"

#include <cstddef>
#include <vector>

#include "events/Errors.h"
#include "events/Evt.h"
#include "events/Msg.h"
#include "events/OperationGuard.h"
#include "foundation/Debugger.h"
#include "mgmt/SMIF/APML_Command.h"
#include "mgmt/SMIF/FanRegisterAccess.h"

namespace Tavo::SMIF {

namespace {

constexpr unsigned int FAN_PWM_DEVICE = 3;
constexpr unsigned int END_OF_TABLE = 0xFF;
// A record's size field counts units of 16 bytes: a size of 8 means 128 bytes, the length of
// PlatDefFanPWM.
constexpr UINT32 APML_PLATDEF_HEADER_BYTES_PER_SIZE = 16;
// Bounds the walk over the headers, should the end record never turn up.
constexpr unsigned int MAXIMUM_RECORDS = 1024;
constexpr UINT32 RECORD_HEADER_SIZE = 32;

#pragma pack(push, 1)
/// What counts of a record's header. The rest may not come: the record that ends the table is shorter.
struct PlatDefRecordHeader {
    UINT8 type = 0;
    UINT8 size = 0;
    UINT16 recordID = 0;
};

/// Sets a byte of a record, or changes it by an AND mask and then an OR mask.
struct PlatDefDeltaPatchEntry {
    UINT16 recordId;
    UINT16 offset;  // and in bits 12 to 15 the kind
    UINT8 valueOrAndMask;
    UINT8 orMask;
};
#pragma pack(pop)
static_assert(sizeof(PlatDefRecordHeader) == 4);
static_assert(sizeof(PlatDefDeltaPatchEntry) == 6);

// Goes into the kind bits of an entry's offset. LOCK_SPEED is 99, so 99 | 0x1000 = 0x1063 sets
// byte 99 of the record; without this bit the entry's two masks are applied.
constexpr UINT16 SET_BYTE = 1 << 12;
constexpr UINT16 LOCK_SPEED = offsetof(PlatDefFanPWM, lock_speed);
// The high byte of the little-endian flags, byte 89 of the record. Bit 8 of the flags is bit 0
// here, so masks of one byte can change the lock.
constexpr UINT16 LOCK = offsetof(PlatDefFanPWM, flags) + 1;

}  // namespace

class FanControllerAPML_RegistersHelper::Implementation {
public:
    explicit Implementation(ChannelInterfaceMessenger& messenger) : messenger(messenger) {}

    EventStatus readFanRegisters(ByteBuffer& table) {
        dbg::info(0) << "EventStatus Tavo::SMIF::FanControllerAPML_RegistersHelper::Implementation::"
                        "readFanRegisters(UINT32, ByteBuffer&)"
                     << std::endl;
        EventStatus status;
        // Once found, the IDs stay for the lifetime of this object. An empty list, after a failed
        // search or one without fans, is searched for again at the next read.
        if (recordIDs.empty()) status.append(getFanPWMDeviceRecordIDs());
        // Leaves before the table is touched, so after a failed search it still holds what the
        // caller put in.
        if (status.hasFailureEvents()) return status;
        dbg::info(0) << "Found " << recordIDs.size() << " Fan devices." << std::endl;
        std::size_t end = 0;
        // Records land in the table in the order in which the search found them. For the third,
        // end is 384, the last byte is 383 and the record starts at 384 - 128 = 256. A failed
        // download doesn't stop the later ones.
        for (const UINT16 recordID : recordIDs) {
            end += sizeof(PlatDefFanPWM);
            // The table itself refuses a record that doesn't fit.
            UINT8* const last = &table[end - 1];
            WrappingByteBuffer record(last + 1 - sizeof(PlatDefFanPWM), sizeof(PlatDefFanPWM));
            // If the download fails, the place holds zeros instead of an older record. Its status
            // then lacks the present bit, and a later write of this table passes over it.
            record.clearAll();
            status.append(accessFanRegisters(
                {.operation = APML_Command::APML_OPERATION_DOWNLOAD_PLATDEF_RECORD, .recordId = recordID},
                nothing, record));
        }
        return status;
    }

    EventStatus writeFanRegisters(const ByteBuffer& table) {
        dbg::info(0) << "EventStatus Tavo::SMIF::FanControllerAPML_RegistersHelper::Implementation::"
                        "writeFanRegisters(UINT32, const ByteBuffer&)"
                     << std::endl;
        EventStatus status;
        // The division drops an incomplete record at the end of the table, so the copy below stays
        // inside it.
        for (std::size_t index = 0; index < table.size() / sizeof(PlatDefFanPWM); ++index) {
            PlatDefFanPWM fan;
            std::memcpy(&fan, table.begin() + index * sizeof fan, sizeof fan);
            // An absent fan is skipped. One that fails doesn't keep the others from being written;
            // the events of all are gathered in the status.
            if (fan.status & FAN_PRESENT)
                status.append(setFanPWMSpeedAPML(fan.recordID, fan.lock_speed, fan.blowout_speed));
        }
        return status;
    }

private:
    /// One send and one receive, beside the lock under which the other roads talk.
    EventStatus accessFanRegisters(FanGetSetRequestHeader requestHeader, const ByteBuffer& in,
                                   ByteBuffer& out, std::size_t spareBytes = 0) {
        constexpr char SIGNATURE[] =
            "EventStatus Tavo::SMIF::FanControllerAPML_RegistersHelper::Implementation::accessFanRegisters("
            "UINT16, UINT32, UINT32, UINT32, UINT16, UINT16, const ByteBuffer&, ByteBuffer&)";
        return guardOperation(SIGNATURE, [&](EventStatus& status) {
            FanGetSetResponseHeader responseHeader;
            exchangeFanRegisters(WrappingByteBuffer(requestHeader), in, WrappingByteBuffer(responseHeader),
                                 out, spareBytes, [&](ByteBuffer& request, ByteBuffer& response) {
                                     messenger.send(request, true);
                                     messenger.receive(response, true);
                                     // The error code is needed here, before the exchange returns,
                                     // so the header is copied out of the received packet first.
                                     std::memcpy(&responseHeader, response.begin(), sizeof responseHeader);
                                     const UINT32 errorCode = responseHeader.errorCode;
                                     if (errorCode == APML_SUCCESS) return true;
                                     dbg::err(0)
                                         << SIGNATURE << " Got error_code = " << errorCode << std::endl;
                                     status.append(Evt::invalidAPML_Response + Msg::errorDetails % errorCode);
                                     return false;
                                 });
        });
    }

    /// Keeps the fans only when the platform definition was read to its end.
    EventStatus getFanPWMDeviceRecordIDs() {
        constexpr char SIGNATURE[] =
            "EventStatus Tavo::SMIF::FanControllerAPML_RegistersHelper::Implementation::"
            "getFanPWMDeviceRecordIDs()";
        dbg::info(0) << SIGNATURE << std::endl;
        dbg::info(0) << "looking for device records of type = " << FAN_PWM_DEVICE << std::endl;
        EventStatus status;
        // Collected apart from recordIDs and swapped in at the end. An early return or a throw
        // thus leaves the member empty, and half a list is not mistaken for the whole.
        std::vector<UINT16> found;
        PlatDefRecordHeader header;
        UINT32 offset = 0;
        // The header starts with type 0, so at least one is read. The end record itself passes
        // through the body once.
        for (unsigned int index = 0; header.type != END_OF_TABLE; ++index) {
            if (index == MAXIMUM_RECORDS)
                throw err::FirmwareError(SIGNATURE, "The platform definition doesn't end.");
            dbg::info(0) << "Reading APML Header index = " << index << std::endl;
            dbg::info(0) << "apmlPlatDefOffset = " << offset << std::endl;
            // Wiped so that a reply which fills nothing can't pass for the previous record. It
            // then has type 0 and size 0 and is caught by the length check below.
            header = PlatDefRecordHeader();
            WrappingByteBuffer headerBytes(header);
            // Asks for 32 bytes but keeps the first 4; the other 28 are announced as spare bytes.
            status.append(
                accessFanRegisters({.operation = APML_Command::APML_OPERATION_DOWNLOAD_CHUNK_PLATDEF_DATA,
                                    .dataSize = RECORD_HEADER_SIZE,
                                    .offset = offset},
                                   nothing, headerBytes, RECORD_HEADER_SIZE - sizeof header));
            if (status.hasFailureEvents()) return status;
            if (header.type == FAN_PWM_DEVICE) {
                found.push_back(header.recordID);
                dbg::info(0) << "Device of Type " << FAN_PWM_DEVICE
                             << " found ... recordID = " << found.back() << std::endl;
            }
            // A size of 0 wouldn't move the offset, and the same header would be read over and
            // over. The end record is exempt, as nothing is read after it. The error is thrown
            // outside the guard in accessFanRegisters and so leaves this function.
            if (header.size == 0 && header.type != END_OF_TABLE)
                throw err::FirmwareError(SIGNATURE, "The platform definition has a record without length.");
            // Records of size 2 and 8 put the following headers at offsets 32 and 160. Even 1024
            // records of the largest size, 255 * 16 = 4080 bytes, stay far below the range of
            // UINT32.
            offset += header.size * APML_PLATDEF_HEADER_BYTES_PER_SIZE;
        }
        dbg::info(0) << "found " << found.size() << " records of type = " << FAN_PWM_DEVICE << std::endl;
        recordIDs.swap(found);
        return status;
    }

    EventStatus setFanPWMSpeedAPML(UINT16 recordId, UINT8 lockSpeed, UINT8 blowoutSpeed) {
        dbg::info(0) << "EventStatus Tavo::SMIF::FanControllerAPML_RegistersHelper::Implementation::"
                        "setFanPWMSpeedAPML(UINT16, UINT8, UINT8)"
                     << std::endl;
        // 255 stands for no speed of its own: with lockSpeed 255 and blowoutSpeed 40 the fan gets
        // 40. A lockSpeed of 0 stays 0 and means release.
        const UINT8 newLockedSpeed = lockSpeed < 255 ? lockSpeed : blowoutSpeed;
        dbg::info(0) << "newLockedSpeed = " << newLockedSpeed << std::endl;
        const PlatDefDeltaPatchEntry speed = {recordId, LOCK_SPEED | SET_BYTE, newLockedSpeed, 0};
        // AND 0xFF keeps the byte and OR 0x01 sets the lock bit. The release below clears that bit
        // with AND 0xFE. Both leave the other seven flags alone.
        const PlatDefDeltaPatchEntry lock = {recordId, LOCK, 0xFF, 0x01};
        const PlatDefDeltaPatchEntry release = {recordId, LOCK, 0xFE, 0};
        // Whatever fails, no fan is locked at speed 0, or at the speed that the record happens to hold. One
        // that stays locked while the others are released is worth a second try.
        const bool isLocked = lockSpeed != 0;
        // The order depends on the direction. For lockSpeed 30 the speed goes in first and the
        // lock is set after it; for 0 the lock is cleared first and the speed overwritten after
        // it.
        EventStatus status = patch(isLocked ? speed : release);
        // Replaces the status of the first try, so a release that works the second time is
        // reported as a success.
        if (status.hasFailureEvents() && !isLocked) status = patch(release);
        // Skipped when the first step failed: no lock is set on a speed that wasn't written.
        if (!status.hasFailureEvents()) status.append(patch(isLocked ? lock : speed));
        return status;
    }

    // Sends one 6-byte entry, which changes one byte of one record. Two patches are thus two
    // exchanges, and the first stays in effect if the second fails.
    EventStatus patch(PlatDefDeltaPatchEntry entry) {
        return accessFanRegisters({.operation = APML_Command::APML_OPERATION_PATCH_PLATDEF_DATA,
                                   .dataSize = sizeof entry,
                                   .option = 1},
                                  WrappingByteBuffer(entry), nothing);
    }

    ChannelInterfaceMessenger& messenger;
    // An empty buffer for the direction in which an operation carries no data.
    OwningByteBuffer nothing{0};
    std::vector<UINT16> recordIDs;
};

FanControllerAPML_RegistersHelper::FanControllerAPML_RegistersHelper(ChannelInterfaceMessenger& messenger,
                                                                     const TimeOperations&)
    : implementation(new Implementation(messenger)) {}

// Defined here, where Implementation is complete. In the header scoped_ptr would have to delete a
// type that is only declared.
FanControllerAPML_RegistersHelper::~FanControllerAPML_RegistersHelper() {}

EventStatus FanControllerAPML_RegistersHelper::readFanRegisters(UINT32, ByteBuffer& table) {
    return implementation->readFanRegisters(table);
}

EventStatus FanControllerAPML_RegistersHelper::writeFanRegisters(UINT32, const ByteBuffer& table) {
    return implementation->writeFanRegisters(table);
}

}  // namespace Tavo::SMIF
