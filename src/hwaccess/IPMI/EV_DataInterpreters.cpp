#include "hwaccess/IPMI/EV_DataInterpreters.h"

#include <boost/make_shared.hpp>

#include "hwaccess/IPMI/CallConventions.h"

namespace IPMI {

namespace {

struct BootOrderRecord {
    UINT8 unused[5];
    UINT8 bus;
    UINT8 deviceAndFunction;  // bits 7-3, 2-0
    UINT8 reserved;
};
constexpr std::size_t BOOT_ORDER_RECORD_BUFFER_SIZE = sizeof(BootOrderRecord);
static_assert(BOOT_ORDER_RECORD_BUFFER_SIZE == 8);

constexpr std::size_t REDUNDANT_SUPPLY_MODE_RECORD_BUFFER_SIZE = 1;

}  // namespace

std::string describeController(UINT8 bus, UINT8 device, UINT8 function) {
    return " : bus=" + std::to_string(bus) + " , device=" + std::to_string(device) +
           " , function=" + std::to_string(function);
}

Optional<UINT8> TXHORD_EV_DataInterpreter::getControllerBootOrder(const ByteVector& buffer, UINT8 bus,
                                                                  UINT8 device, UINT8 function) const {
    const std::string call = "IPMI::TXHORD_EV_DataInterpreter::getControllerBootOrder";
    return logCall(call + describeController(bus, device, function), [&] {
        if (buffer.size() % BOOT_ORDER_RECORD_BUFFER_SIZE != 0)
            throw err::FirmwareError(
                "virtual Optional<unsigned char> IPMI::TXHORD_EV_DataInterpreter::getControllerBootOrder("
                "const ByteVector&, UINT8, UINT8, UINT8)",
                "Buffer size is not perfectly divisible by BootOrderRecord size of " +
                    std::to_string(buffer.size()));
        Optional<UINT8> order;
        const std::size_t count = buffer.size() / BOOT_ORDER_RECORD_BUFFER_SIZE;
        for (std::size_t i = 0; i < count && !order.assigned(); ++i) {
            BootOrderRecord record;
            std::copy_n(&buffer[i * sizeof record], sizeof record, reinterpret_cast<UINT8*>(&record));
            const UINT8 recordDevice = record.deviceAndFunction >> 3;
            const UINT8 recordFunction = record.deviceAndFunction & 7;
            dbg::info(0) << "record(" << i << ") bus:" << record.bus << " device:" << recordDevice
                         << " function:" << recordFunction << std::endl;
            if (record.bus == bus && recordDevice == device && recordFunction == function)
                order = static_cast<UINT8>(i + 1);
        }
        return order;
    });
}

Optional<std::string> TXHHEM_EV_DataInterpreter::getRedundantPowerSupplyMode(const ByteVector& buffer) const {
    return logCall("IPMI::TXHHEM_EV_DataInterpreter::getRedundantPowerSupplyMode", [&] {
        if (buffer.size() != REDUNDANT_SUPPLY_MODE_RECORD_BUFFER_SIZE)
            throw err::FirmwareError(
                "virtual Optional<std::__cxx11::basic_string<char> > "
                "IPMI::TXHHEM_EV_DataInterpreter::getRedundantPowerSupplyMode(const ByteVector&)",
                "Buffer size is not equal to one" + std::to_string(buffer.size()));
        Optional<std::string> mode;
        mode = std::string(buffer.front() & 1 ? "High Efficiency Mode" : "Balanced");
        return mode;
    });
}

boost::shared_ptr<TXHORD_EV_DataInterpreter> EV_DataInterpreterFactory::createTXHORD_EV_DataInterpreter()
    const {
    return logCall("IPMI::EV_DataInterpreterFactory::createTXHORD_EV_DataInterpreter",
                   [] { return boost::make_shared<TXHORD_EV_DataInterpreter>(); });
}

boost::shared_ptr<TXHHEM_EV_DataInterpreter> EV_DataInterpreterFactory::createTXHHEM_EV_DataInterpreter()
    const {
    return logCall("IPMI::EV_DataInterpreterFactory::createTXHHEM_EV_DataInterpreter",
                   [] { return boost::make_shared<TXHHEM_EV_DataInterpreter>(); });
}

}  // namespace IPMI
