// The kernel's IPMI device in memory, and the management controllers that it reaches.
#pragma once

#include <deque>
#include <map>
#include <tuple>

#include "support/FakeIO_Connection.h"

class FakeIPMI_Device : public FakeIO_Connection {
public:
    static constexpr UINT8 OWN_CONTROLLER = 0x20;

    /// Gives the response to a request's data. Its first byte is the completion code.
    typedef boost::function<ByteVector(const ByteVector& request)> Handler;

    struct Request {
        UINT8 controller;
        UINT8 netFn;
        UINT8 command;
        ByteVector data;
        bool operator==(const Request& other) const = default;
    };
    struct Answer {
        long messageID;
        UINT8 netFn;
        UINT8 command;
        ByteVector data;
    };
    /// When the answer to a request comes: now, with the next one and before its answer, or never.
    enum Delivery { IN_TIME, LATE, LOST };

    using FakeIO_Connection::FakeIO_Connection;

    /// Other commands, and requests with more or less data, are refused.
    void answer(UINT8 netFn, UINT8 command, std::size_t requestLength, const Handler& handler,
                UINT8 controller = OWN_CONTROLLER) {
        handlers[{controller, netFn, command}] = {requestLength, handler};
    }
    void answer(UINT8 netFn, UINT8 command, std::size_t requestLength, const ByteVector& response,
                UINT8 controller = OWN_CONTROLLER) {
        answer(
            netFn, command, requestLength, [response](const ByteVector&) { return response; }, controller);
    }

    using FakeIO_Connection::ioctl;
    /// Fails with "no answer" where the real device lets its user wait in vain.
    void ioctl(UINT32 request, const ByteBuffer& in, ByteBuffer& out) override;
    void poll(int) override {}

    std::vector<Request> requests;
    Delivery delivery = IN_TIME;
    /// Damages what is sent back.
    boost::function<void(Answer&)> damage;

private:
    void send(const ByteBuffer& block);
    void receive(const ByteBuffer& block);
    ByteVector handle(const Request& request) const;

    std::map<std::tuple<UINT8, UINT8, UINT8>, std::pair<std::size_t, Handler>> handlers;
    std::deque<Answer> late;
    std::deque<Answer> queue;
};
