// A messenger without a channel: it records the requests and answers with replies made beforehand.
#pragma once

#include <cstring>
#include <deque>

#include "mgmt/SMIF/ChannelInterfaceMessenger.h"

class ScriptedMessenger : public Tavo::ChannelInterfaceMessenger {
public:
    /// Replies are given in the order in which they were added; the last one is given from then on. Their
    /// headers tell how long they are.
    template <typename Reply>
    void addReply(Reply reply) {
        const UINT8* const bytes = reinterpret_cast<const UINT8*>(&reply);
        replies.emplace_back(bytes, bytes + sizeof reply);
    }
    void addReply(const ByteVector& reply) { replies.push_back(reply); }
    /// Instead of all others.
    void setReply(const ByteVector& reply) { replies = {reply}; }

    void sendReceive(ByteBuffer& request, ByteBuffer& response, bool) override {
        requests.emplace_back(request.begin(), request.end());
        if (replies.empty()) throw std::runtime_error("ScriptedMessenger: no reply");
        const ByteVector& reply = replies.front();
        std::copy_n(reply.begin(), std::min(reply.size(), response.size()), response.begin());
        const UINT16 length = static_cast<UINT16>(reply.size());
        std::memcpy(response.getArray(), &length, std::min(sizeof length, reply.size()));
        if (replies.size() > 1) replies.pop_front();
    }

    std::vector<ByteVector> requests;

private:
    std::deque<ByteVector> replies;
};
