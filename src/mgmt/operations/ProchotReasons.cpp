#include <boost/algorithm/string/join.hpp>

#include "datafiles/SysConfFileReader.h"
#include "events/Evt.h"
#include "events/Msg.h"
#include "foundation/Utility.h"
#include "mgmt/operations/CommandOperation.h"
#include "smbios/SMBIOS_TableOperations.h"

namespace Tavo {

namespace {

constexpr UINT32 REGISTERS = SMIF::IOBITSACCESS_READ_CPLD_COMMAND;

/// A bit of one of the management processor's inputs, and what it says.
struct Reason {
    UINT8 mask;
    const UserMessage& message;
    const char* text;
    const char* logText;
};

/// The alerts of the memory modules, by processor and memory channels.
const Reason DIMM_ALERTS[] = {
    {0x01, Msg::dimmAlert_CPU0_Chan012, "Prochot CPU0_CH012_DIMM_ALERT", "Prochot CPU0_CH012_DIMM_ALERT "},
    {0x02, Msg::dimmAlert_CPU0_Chan345, "Prochot CPU0_CH345_DIMM_ALERT", "Prochot CPU0_CH345_DIMM_ALERT "},
    {0x04, Msg::dimmAlert_CPU1_Chan012, "Prochot CPU1_CH012_DIMM_ALERT", "Prochot CPU1_CH012_DIMM_ALERT "},
    {0x08, Msg::dimmAlert_CPU1_Chan345, "Prochot CPU1_CH345_DIMM_ALERT", "Prochot CPU1_CH345_DIMM_ALERT "},
    {0x10, Msg::dimmAlert_CPU2_Chan012, "Prochot CPU2_CH012_DIMM_ALERT", "Prochot CPU2_CH012_DIMM_ALERT "},
    {0x20, Msg::dimmAlert_CPU2_Chan345, "Prochot CPU2_CH345_DIMM_ALERT", "Prochot CPU2_CH345_DIMM_ALERT "},
    {0x40, Msg::dimmAlert_CPU3_Chan012, "Prochot CPU3_CH012_DIMM_ALERT", "Prochot CPU3_CH012_DIMM_ALERT "},
    {0x80, Msg::dimmAlert_CPU3_Chan345, "Prochot CPU3_CH345_DIMM_ALERT", "Prochot CPU3_CH345_DIMM_ALERT "},
};

const Reason FIRMWARE_REQUEST = {
    0x04, Msg::cpuThrottleFW_Thermal,
    "Prochot ForcePr: CPU is being throttled by FW request for thermal or other reasons", "Prochot ForcePr "};
const Reason VRD_OVERTEMPERATURE = {
    0x02, Msg::throttleVRD_Overtemp,
    "Prochot vrdOvertemp: CPU is being throttled due to a VRD overtemp condition.  Need to check the PCA",
    "Prochot vrdOvertemp "};
const Reason EBRAKE = {
    0x01, Msg::throttleEbrake,
    "Prochot eBrakeStatus: CPU is being throttled due to an EBRAKE condition indicating an "
    "issue with PSUs or input power ",
    "Prochot eBrakeStatus "};
const Reason FPT = {
    0x02, Msg::throttleFPT,
    "Prochot FPT: CPU is being throttled due to FPT.  Indicates either insufficient PSU solution "
    "or PCA issue",
    "Prochot FPT "};

/// The throttled nodes in the chassis controller's block: from its second byte on, a number, a percentage and
/// a byte of no interest for each node.
void getHalvernThrottlingNodes(const ByteVector& block, std::vector<std::string>& nodes) {
    for (std::size_t entry = 1; entry < block.size(); entry += 3) {
        const UINT8 node = block.at(entry);
        if (node == 0) continue;
        dbg::info(0) << "Checking node number " << node << std::endl;
        const UINT8 percentage = block.at(entry + 1);
        if (percentage == 0) continue;
        dbg::info(0) << "Node number " << node << " throttling percentage" << percentage << std::endl;
        nodes.push_back(std::to_string(node));
    }
}

}  // namespace

EventStatus Tavo_Operations::findProchotReasons(const char* signature, bool& isAsserted,
                                                std::vector<std::string>& reasons) {
    return guardOperation(signature, [&](EventStatus& status) {
        const auto report = [&](const UserMessage& message, const char* text) {
            status.append(Evt::powerStateTransitionFailure + message);
            reasons.push_back(text);
        };
        const auto check = [&](UINT8 value, const Reason& reason) {
            if (!(value & reason.mask)) return false;
            dbg::info(0) << signature << reason.logText << std::endl;
            report(reason.message, reason.text);
            return true;
        };

        isAsserted = false;
        UINT8 processorHot = 0;
        status.append(readGPI_ByteAt(0, processorHot));
        if (!(processorHot & 0x20)) return;
        isAsserted = true;
        reasons.push_back("PROCHOT_ASSERTED");
        dbg::info(0) << signature << "Prochot is being asserted " << std::endl;

        UINT8 alerts = 0;
        status.append(readGPI_ByteAt(7, alerts));
        for (const Reason& alert : DIMM_ALERTS)
            if (check(alerts, alert)) return;

        UINT8 outputs = 0;
        status.append(readGPO_ByteAt(5, outputs));
        check(outputs, FIRMWARE_REQUEST);
        UINT8 power = 0;
        status.append(readRegisterByteAt(REGISTERS, 0x36, power));
        check(power, VRD_OVERTEMPERATURE);
        check(power, EBRAKE);
        UINT8 board = 0;
        status.append(readRegisterByteAt(REGISTERS, 0xB6, board));
        check(board, FPT);

        if (sysConfFileReader->isFanRotorHalvernEnabled(smbiosTableOperations->getServerSystemId())) {
            std::vector<std::string> nodes;
            const bool wasRead = !getThrottledNodes(nodes).hasFailureEvents();
            if (wasRead && !nodes.empty())
                report(Msg::throttleChassisPower % boost::algorithm::join(nodes, ","),
                       "Nodes are being throttled by the Chassis Power Management Controller");
        }
        if (!status.hasFailureEvents()) report(Msg::undeterminedThrottling, "Undetermined Throttling Reason");
    });
}

EventStatus Tavo_Operations::getProchotReasons() {
    bool isAsserted;
    std::vector<std::string> reasons;
    return findProchotReasons("virtual EventStatus Tavo::Tavo_Operations::getProchotReasons()", isAsserted,
                              reasons);
}

EventStatus Tavo_Operations::getProchotReasons(bool& isAsserted, std::vector<std::string>& reasons) {
    return findProchotReasons(
        "virtual EventStatus Tavo::Tavo_Operations::getProchotReasons(bool&, "
        "std::vector<std::__cxx11::basic_string<char> >&)",
        isAsserted, reasons);
}

EventStatus Tavo_Operations::getThrottledNodes(std::vector<std::string>& nodes) {
    constexpr char SIGNATURE[] =
        "virtual EventStatus Tavo::Tavo_Operations::getThrottledNodes("
        "std::vector<std::__cxx11::basic_string<char> >&)";
    constexpr UINT16 CHASSIS_THROTTLING = 0x38;
    return guardOperation(SIGNATURE, [&](EventStatus& status) {
        const ByteVector start = readHalvern(SIGNATURE, CHASSIS_THROTTLING, 1, status);
        if (status.hasFailureEvents()) return;
        UINT16 length = 0;
        if (!start.empty()) {
            length = static_cast<UINT16>(3 * start[0] + 1);
            dbg::info(0) << "Total length of initial blocks: " << start[0] << std::endl;
            dbg::info(0) << "Total number of bytes to read: " << length << std::endl;
        }
        const ByteVector block = readHalvern(SIGNATURE, CHASSIS_THROTTLING, length, status);
        if (block.empty()) return;
        const std::string dump = Utility::hexdump(block, true, 16);
        dbg::info(0) << "Total length of total blocks: " << block[0] << std::endl;
        dbg::info(0) << "Block dump " << dump << std::endl;
        getHalvernThrottlingNodes(block, nodes);
    });
}

}  // namespace Tavo
