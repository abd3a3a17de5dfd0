#include "simulator/management_processor/SMIF_Commands.h"

#include <cstdio>

#include "simulator/management_processor/Commands.h"
#include "simulator/management_processor/FanController.h"

namespace simulator {

namespace {

const Command* findCommand(std::uint16_t code) {
    for (const Commands* commands :
         {&STATUS_COMMANDS, &MAINTENANCE_COMMANDS, &DEVICE_COMMANDS, &MEMORY_COMMANDS})
        for (const Command& command : *commands)
            if (command.code == code) return &command;
    return nullptr;
}

void refuseOnRequest(const State& state, std::uint16_t command) {
    char number[20];
    std::snprintf(number, sizeof number, "0x%02X", command);
    if (state.takeOne(REFUSED + std::string(number)))
        throw Refusal{static_cast<std::uint32_t>(state.getNumber(REFUSAL_CODE, USUAL_REFUSAL_CODE))};
}

/// The fans' controller keeps its memory as one value.
Packet askFanController(const State& state, const Packet& request) {
    constexpr const char* MEMORY = "fanController";
    FanController controller;
    const std::string memory = state.get(MEMORY);
    if (memory.size() == sizeof controller) std::memcpy(&controller, memory.data(), sizeof controller);
    const Packet reply = controller.answer(request);
    state.set(MEMORY, std::string(reinterpret_cast<const char*>(&controller), sizeof controller));
    return reply;
}

}  // namespace

Packet answer(const State& state, const Packet& request) {
    const auto code = get<std::uint16_t>(request, 4);
    const auto service = get<std::uint8_t>(request, 6);
    if (service == 0x10 || code == 0x200) return askFanController(state, request);

    const Command* const command = service == 0 ? findCommand(code) : nullptr;
    Packet reply(command ? command->replySize : HEADER + sizeof(std::uint32_t));
    try {
        require(command && (command->requestSize == 0 || request.size() == command->requestSize) &&
                get<std::uint16_t>(request, 0) == request.size());
        refuseOnRequest(state, code);
        command->run(state, request, reply);
    } catch (const Refusal& refusal) {
        put(reply, command ? command->errorOffset : HEADER, refusal.code);
    }
    put(reply, 0, static_cast<std::uint16_t>(reply.size()));
    put(reply, 2, get<std::uint16_t>(request, 2));
    put(reply, 4, code);
    put(reply, 6, service);
    return reply;
}

}  // namespace simulator
