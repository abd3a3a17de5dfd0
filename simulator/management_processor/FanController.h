// The server's fans, as the simulated management processor shows them on both roads: as the fan controller's
// registers (packets of service 0x10) and as records of the platform definition (command 0x200).
//
// Both show the same fans. Standard library only, and trivially copyable: its bytes can be kept as a value.
#pragma once

#include <algorithm>
#include <array>
#include <type_traits>

#include "simulator/management_processor/Packet.h"

namespace simulator {

class FanController {
public:
    typedef std::array<std::uint8_t, 128> Fan;

    // Bytes of a fan.
    enum Field {
        LOCK = 89,
        STATUS = 90,
        SPEED = 92,
        MIN = 96,
        MAX = 97,
        BLOWOUT_SPEED = 98,
        LOCK_SPEED = 99
    };
    enum Monitoring : std::uint8_t { RUNNING = 1, STOPPED = 2 };

    /// Four of the sixteen places have a fan.
    FanController() {
        for (std::size_t place = 0; place < fans.size(); ++place) {
            Fan& fan = fans[place];
            fan = {3, sizeof(Fan) / UNIT, static_cast<std::uint8_t>(0x10 + place), 1};
            if (place >= 4) continue;
            fan[STATUS] = 1;
            fan[SPEED] = fan[MIN] = 40;
            fan[MAX] = 200;
            fan[BLOWOUT_SPEED] = 255;
        }
    }

    /// The reply to a packet of either road. A wrong request changes nothing; the reply to it is an error
    /// code where there is one, else zeros.
    Packet answer(const Packet& request) {
        Packet reply = request.size() > 6 && request[6] == 0x10 ? passThrough(request) : answerAPML(request);
        put<std::uint16_t>(reply, 0, static_cast<std::uint16_t>(reply.size()));
        put(reply, 2, get<std::uint16_t>(request, 2));
        for (Fan& fan : fans)
            if (isPresent(fan)) fan[SPEED] = isLocked(fan) ? fan[LOCK_SPEED] : fan[MIN];
        return reply;
    }

    static bool isPresent(const Fan& fan) { return fan[STATUS] & 1; }
    static bool isLocked(const Fan& fan) { return fan[LOCK] & 1; }

    std::array<Fan, 16> fans = {};
    Monitoring monitoring = RUNNING;  // as last commanded
    std::uint8_t slowness = 0;        // so many reads of the status show the state before

private:
    static constexpr std::size_t UNIT = 16;  // in which records give their size
    static constexpr std::size_t FIRST_RECORD = 32;
    static constexpr std::uint32_t TABLE = 0x1D20;
    static constexpr std::size_t ENTRY = 32;

    /// Where an entry of the controller's table has the bytes of a fan.
    struct Place {
        std::size_t inEntry;
        std::size_t inFan;
    };
    static constexpr Place PLACES[] = {{16, SPEED},  {17, MIN},        {18, MAX}, {20, BLOWOUT_SPEED},
                                       {21, STATUS}, {23, LOCK_SPEED}, {24, 105}};

    Packet passThrough(const Packet& request) {
        constexpr std::size_t REQUEST_HEADER = 20;
        constexpr std::size_t REPLY_HEADER = 16;
        const auto command = get<std::uint16_t>(request, 4);
        const auto address = get<std::uint32_t>(request, 12);
        const auto count = std::min<std::uint32_t>(get<std::uint32_t>(request, 16), 4000);
        const bool isRead = command == 0x40;
        Packet reply(REPLY_HEADER + (isRead ? count : 0));
        reply[6] = 0x10;
        if (request.size() != REQUEST_HEADER + (isRead ? 0 : count) ||
            request.size() != get<std::uint16_t>(request, 0) || request[8] != command)
            return reply;

        put(reply, 12, isRead ? count : 0);
        const std::uint8_t* const sent = request.data() + REQUEST_HEADER;
        const bool isTable = address == TABLE && count == fans.size() * ENTRY;
        if (isRead && address == 2 && count == 1) {
            if (readsLeft == 0)
                shown = monitoring;
            else
                --readsLeft;
            reply[REPLY_HEADER] = shown;
        } else if (isRead && isTable) {
            for (std::size_t fan = 0; fan < fans.size(); ++fan)
                for (const Place& place : PLACES)
                    reply[REPLY_HEADER + fan * ENTRY + place.inEntry] = fans[fan][place.inFan];
        } else if (command == 0x42 && address == 1 && count == 1 && (*sent == RUNNING || *sent == STOPPED)) {
            monitoring = static_cast<Monitoring>(*sent);
            readsLeft = slowness;
        } else if (command == 0x42 && isTable && shown == STOPPED) {
            for (std::size_t fan = 0; fan < fans.size(); ++fan) {
                for (const Place& place : PLACES) fans[fan][place.inFan] = sent[fan * ENTRY + place.inEntry];
                fans[fan][LOCK] = (fans[fan][LOCK] & 0xFE) | (fans[fan][LOCK_SPEED] != 0);
            }
        }
        return reply;
    }

    Packet answerAPML(const Packet& request) {
        constexpr std::size_t HEADER = 32;
        const auto operation = get<std::uint16_t>(request, 12);
        const auto dataSize = get<std::uint32_t>(request, 16);
        const auto offset = get<std::uint32_t>(request, 20);
        const auto recordId = get<std::uint16_t>(request, 28);
        Packet data;
        bool isAccepted = get<std::uint16_t>(request, 4) == 0x200;
        if (operation == 5) {
            isAccepted = isAccepted && request.size() == HEADER + dataSize && dataSize % 6 == 0;
            for (std::size_t entry = HEADER; isAccepted && entry < request.size(); entry += 6)
                isAccepted = patch(request, entry);
        } else if (const Fan* const fan = find(recordId); fan && operation == 6) {
            data.assign(fan->begin(), fan->end());
        } else if (operation == 8 && dataSize <= 4090 && offset <= 0xFFFF) {
            data = getPlatformDefinition(offset, dataSize);
        } else {
            isAccepted = false;
        }
        Packet reply(HEADER);
        put<std::uint32_t>(reply, 8, isAccepted ? 0 : 1);
        put<std::uint32_t>(reply, 16, static_cast<std::uint32_t>(data.size()));
        put(reply, 28, recordId);
        reply.insert(reply.end(), data.begin(), data.end());
        return reply;
    }

    bool patch(const Packet& request, std::size_t entry) {
        Fan* const fan = find(get<std::uint16_t>(request, entry));
        const auto place = get<std::uint16_t>(request, entry + 2);
        const std::size_t offset = place & 0xFFF;
        if (!fan || offset >= fan->size() || place >> 12 > 1) return false;
        std::uint8_t& byte = (*fan)[offset];
        byte = place >> 12 ? request[entry + 4] : (byte & request[entry + 4]) | request[entry + 5];
        return true;
    }

    Fan* find(std::uint16_t recordId) {
        const auto found = std::find_if(fans.begin(), fans.end(),
                                        [&](const Fan& fan) { return (fan[2] | fan[3] << 8) == recordId; });
        return found == fans.end() ? nullptr : &*found;
    }

    /// A record of another type, the fans, and the record that ends the table. Nothing comes after it,
    /// however much is asked for.
    Packet getPlatformDefinition(std::size_t offset, std::size_t size) const {
        Packet all(FIRST_RECORD);
        all[0] = 1;
        all[1] = FIRST_RECORD / UNIT;
        for (const Fan& fan : fans) all.insert(all.end(), fan.begin(), fan.end());
        const std::size_t end = all.size();
        all.resize(end + UNIT);
        all[end] = 0xFF;
        all[end + 1] = 1;
        const std::size_t begin = std::min(offset, all.size());
        return Packet(all.begin() + begin, all.begin() + std::min(begin + size, all.size()));
    }

    std::uint8_t shown = RUNNING;
    std::uint8_t readsLeft = 0;
};
static_assert(std::is_trivially_copyable_v<FanController>);

}  // namespace simulator
