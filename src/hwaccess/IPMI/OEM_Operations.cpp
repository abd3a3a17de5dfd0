// What only controllers of this maker do.
#include <optional>

#include "events/Evt.h"
#include "events/Msg.h"
#include "hwaccess/IPMI/CallConventions.h"
#include "hwaccess/IPMI/IPMI_Operations.h"

namespace IPMI {

namespace {

constexpr UINT8 INVALID_COMMAND = 0xC1;
constexpr UINT8 UNSPECIFIED_ERROR = 0xFF;

/// Nothing from a controller that doesn't keep such variables.
std::optional<ByteVector> readVariable(GetEV_Command& command, EventStatus& status) {
    status.append(command.execute());
    const UINT8 completionCode = command.getCompletionCode();
    if (completionCode == INVALID_COMMAND || completionCode == UNSPECIFIED_ERROR) {
        status.append(Evt::ipmiCommandNotSupported);
        return std::nullopt;
    }
    ByteVector data;
    command.getEV_DataBuffer(data);
    return data;
}

}  // namespace

EventStatus IPMI_Operations::clearOMBER() {
    return runOperation("clearOMBER", "", [&](EventStatus& status) {
        status.append(commandFactory->createClearOMBER_Command(transport)->execute());
    });
}

EventStatus IPMI_Operations::setUID_DeviceState(UINT8 ledType, UINT8 setting) {
    return runOperation("setUID_DeviceState", "UINT8, UINT8", [&](EventStatus& status) {
        status.append(commandFactory->createLED_ControlCommand(transport, ledType, setting)->execute());
    });
}

EventStatus IPMI_Operations::getBootOrder(UINT8 bus, UINT8 device, UINT8 function, Optional<UINT8>& order) {
    return runOperation(
        "getBootOrder", "UINT8, UINT8, UINT8, Optional<unsigned char>&",
        [&](EventStatus& status) {
            const GetEV_CommandPtr command = commandFactory->createGetEV_Command(transport, TXHORD_EV);
            if (const auto data = readVariable(*command, status)) {
                order = interpreterFactory->createTXHORD_EV_DataInterpreter()->getControllerBootOrder(
                    *data, bus, device, function);
                if (!order.assigned())
                    status.append(Evt::unableToGetBootOrder +
                                  Msg::pciBusDeviceFunction % bus % device % function);
            }
            dbg::info(0) << "virtual EventStatus IPMI::IPMI_Operations::getBootOrder(UINT8, UINT8, UINT8, "
                            "Optional<unsigned char>&)Result: "
                         << order << std::endl;
        },
        describeController(bus, device, function));
}

EventStatus IPMI_Operations::getPowerSupplyRedundancyMode(std::string& mode) {
    return runOperation("getPowerSupplyRedundancyMode", "std::__cxx11::string&", [&](EventStatus& status) {
        const GetEV_CommandPtr command = commandFactory->createGetEV_Command(transport, TXHHEM_EV);
        if (const auto data = readVariable(*command, status)) {
            const Optional<std::string> decoded =
                interpreterFactory->createTXHHEM_EV_DataInterpreter()->getRedundantPowerSupplyMode(*data);
            if (decoded.valid())
                mode = decoded.get();
            else
                status.append(Evt::unableToGetRedundantSupplyMode);
        }
        dbg::info(0) << "virtual EventStatus IPMI::IPMI_Operations::getPowerSupplyRedundancyMode("
                        "std::__cxx11::string&)Result: "
                     << mode << std::endl;
    });
}

}  // namespace IPMI
