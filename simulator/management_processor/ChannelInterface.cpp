// The client library of the management processor's channel interface: the road on which packets reach it.
//
// Faults on request, by values of the state: the next "smifStale" replies come after a reply to something
// else; the next "smifSilent" requests get none.
#include <algorithm>
#include <deque>
#include <exception>

#include "simulator/management_processor/SMIF_Commands.h"

namespace {

using namespace simulator;

enum Status { SUCCESS = 0, FAILED = 1, NO_REPLY = 2 };

struct Channel {
    std::deque<Packet> replies;
};

bool isInitialized = false;

void exchange(Channel& channel, const Packet& request) {
    const State state;
    channel.replies.clear();
    if (state.takeOne(SMIF_SILENT)) return;
    const Packet reply = answer(state, request);
    if (state.takeOne(SMIF_STALE)) {
        Packet stale(reply.size() + 64, 0xEE);
        put<std::uint16_t>(stale, 2, static_cast<std::uint16_t>(get<std::uint16_t>(reply, 2) + 1));
        channel.replies.push_back(stale);
    }
    channel.replies.push_back(reply);
}

}  // namespace

#define EXPORTED extern "C" __attribute__((visibility("default")))

EXPORTED int TrxCiInitialize(void*) {
    isInitialized = true;
    return SUCCESS;
}

EXPORTED int TrxCiCreate(void*, void** channel, long, long, long, long, int, long*) {
    if (!isInitialized) return FAILED;
    *channel = new Channel;
    return SUCCESS;
}

EXPORTED int TrxCiSend(void* channel, unsigned char* packet, long length, int* status, long*) {
    try {
        exchange(*static_cast<Channel*>(channel), Packet(packet, packet + length));
        *status = SUCCESS;
    } catch (const std::exception&) {
        *status = FAILED;
    }
    return *status;
}

EXPORTED int TrxCiRecv(void* channel, unsigned char* packet, long capacity, int* status, long*) {
    std::deque<Packet>& replies = static_cast<Channel*>(channel)->replies;
    *status = replies.empty() ? NO_REPLY : SUCCESS;
    if (replies.empty()) return *status;
    std::copy_n(replies.front().begin(), std::min<std::size_t>(capacity, replies.front().size()), packet);
    replies.pop_front();
    return *status;
}

EXPORTED int TrxCiClose(void* channel) {
    delete static_cast<Channel*>(channel);
    return SUCCESS;
}
