#include "hwaccess/cpu/discovery/DiscoveryOperations.h"

#include <boost/algorithm/string/join.hpp>
#include <boost/make_shared.hpp>

#include <algorithm>
#include <cstdlib>
#include <functional>
#include <map>
#include <optional>
#include <stdexcept>
#include <vector>

#include "events/Errors.h"
#include "events/Evt.h"
#include "events/Msg.h"
#include "events/OperationGuard.h"
#include "foundation/Debugger.h"
#include "foundation/Utility.h"
#include "hwaccess/cpu/Command/CPUID/CommonCommands.h"
#include "hwaccess/cpu/Command/CPUID/IntelCommands.h"
#include "hwaccess/cpu/VendorID.h"
#include "hwaccess/cpu/discovery/ExecutedCommand.h"
#include "smbios/ProcessorInformation.h"
#include "smbios/SMBIOS_Table.h"

namespace cpu {

namespace {

constexpr UINT32 TOPOLOGY_LEAF = 0x0B;

typedef std::map<PackageID, LogicalProcessorSet> PackageMap;

const char* const GET_PACKAGE_ID =
    "virtual cpu::PackageID cpu::DiscoveryOperationsX86::getPackageID(EventStatus&)";

std::optional<PackageID> findIntelPackageID(CPUID::CommandFactory& commands, UINT32 highestFunction,
                                            EventStatus& status) {
    const auto leaf1 = executed(commands.createStandardFunction0001_Command(), status);
    dbg::info(0) << "highestStandardFunction supported: " << highestFunction << std::endl;
    if (highestFunction < 4) return std::nullopt;
    if (highestFunction >= TOPOLOGY_LEAF) {
        const auto topology = executed(commands.createIntelStandardFunction000B_Command(), status);
        if (!topology->getIsInitialApic()) return topology->getPackageID();
    }
    return leaf1->getPackageID();
}

std::optional<PackageID> findAMD_PackageID(CPUID::CommandFactory& commands, EventStatus& status) {
    const auto topology = commands.createIntelStandardFunction000B_Command();
    guardOperation(GET_PACKAGE_ID, status, [&] { status.append(topology->execute()); });
    if (status.hasFailureEvents()) return std::nullopt;
    const UINT32 apicID = topology->getX2_APIC_ID();
    const unsigned int coreID_Size = topology->getCoreID_Size();
    dbg::info(0) << "AMD APIC ID value obtained by cpuid_0B_CommandPtr->getX2_APIC_ID(): " << apicID
                 << std::endl;
    dbg::info(0) << "AMD Core ID Size value obtained by cpuid_0B_CommandPtr->getCoreID_Size(): "
                 << coreID_Size << std::endl;
    return apicID >> (coreID_Size % 32);
}

std::optional<PackageID> findPackageID(CPUID::CommandFactory& commands, EventStatus& status) {
    const auto leaf0 = commands.createStandardFunction0000_Command();
    guardOperation(GET_PACKAGE_ID, status, [&] { status.append(leaf0->execute()); });
    if (status.hasFailureEvents()) return std::nullopt;
    const std::string vendor = leaf0->getVendorID_String();
    if (vendor == INTEL_VENDOR_ID)
        return findIntelPackageID(commands, leaf0->getHighestStandardFunction(), status);
    if (vendor == AMD_VENDOR_ID) return findAMD_PackageID(commands, status);
    return std::nullopt;
}

/// Of a list such as "0-3,8".
UINT32 countProcessors(const std::string& list) {
    UINT32 count = 0;
    for (const std::string& range : Utility::tokenize(list, ",")) {
        char* end = nullptr;
        const unsigned long first = std::strtoul(range.c_str(), &end, 10);
        count += *end == '-' ? std::strtoul(end + 1, nullptr, 10) - first + 1 : 1;
    }
    return count;
}

/// Linux switches processors off by itself, after too many errors. Where the second threads of all cores are
/// off, nothing is missing: the cores are tested all the same.
UINT32 countSwitchedOffProcessors(const FileSystemOperations& files) {
    const auto read = [&](const char* name) {
        return files.readTextFileContents(std::string("/sys/devices/system/cpu/") + name);
    };
    const std::string secondThreads = read("smt/control");
    if (secondThreads == "off" || secondThreads == "forceoff") return 0;
    const UINT32 present = countProcessors(read("present"));
    return present - std::min(present, countProcessors(read("online")));
}

typedef std::vector<ProcessorInformation> Sockets;

Sockets findPopulatedSockets(const SMBIOS_Table& table) {
    Sockets sockets;
    for (const ProcessorInformation& processor : table.findStructuresOfType<ProcessorInformation>()) {
        const Optional<bool> populated = processor.isSocketPopulated();
        if (!populated.valid()) continue;
        dbg::info(0) << "Found " << (populated ? "populated" : "unpopulated")
                     << " processor socket in SMBIOS, handle: " << processor.getHandle() << std::endl;
        if (populated) sockets.push_back(processor);
    }
    return sockets;
}

/// By the user, or after a failed self-test.
bool isSwitchedOffByBIOS(const ProcessorInformation& processor) {
    const Optional<UINT8> status = processor.getCPU_Status();
    return status.valid() && (status.get() == 2 || status.get() == 3);
}

std::string listDesignations(Sockets::const_iterator first, Sockets::const_iterator last) {
    std::vector<std::string> designations;
    for (; first != last; ++first) {
        const Optional<std::string> designation = first->getSocketDesignation();
        if (designation.valid()) designations.push_back(designation.get());
    }
    return boost::algorithm::join(designations, ", ");
}

}  // namespace

PackageID DiscoveryOperationsX86::getPackageID(EventStatus& status) {
    EventStatus events;
    const std::optional<PackageID> packageID = findPackageID(cpuidCommands, events);
    status.append(events);
    if (!packageID) throw std::runtime_error("Processor Detection failed invalid APIC detection");
    return *packageID;
}

EventStatus DiscoveryOperationsX86::findProcessorPackages(ProcessorPackageHandles& packages) {
    EventStatus status;
    PackageMap found;
    // Processors that are offline leave gaps in the numbers of those that are online.
    const UINT32 online = threadOperations.getSystemLogicalProcessorCount();
    UINT32 remaining = online;
    for (LogicalProcessorIndex index = 0; remaining > 0 && index < LOGICAL_PROCESSOR_LIMIT; ++index) {
        boost::shared_ptr<ThreadAffinityContext> context;
        try {
            context = threadOperations.createThreadAffinityContext(index);
        } catch (const err::SoftwareInvalidArgument&) {
            continue;
        }
        found[getPackageID(status)].insert(index);
        --remaining;
    }
    const UINT32 switchedOff = countSwitchedOffProcessors(fileSystemOperations);
    if (remaining + switchedOff > 0) {
        dbg::info(0) << "This process may not use " << remaining << " of " << online
                     << " logical processors, and " << switchedOff
                     << " more are switched off: no test will reach them" << std::endl;
        status.append(Evt::valueNotAvailable +
                      Msg::actualExpected % (online - remaining) % (online + switchedOff));
    }

    const SMBIOS_TablePtr table = smbiosOperations.createSMBIOS_Table();
    status.append(table->getEventStatus());
    Sockets sockets = findPopulatedSockets(*table);
    if (sockets.size() != found.size()) {
        Event mismatch = Evt::smbiosProcessorPackageCountMismatch + Msg::cpuSMBIOS_CPUID %
                                                                        static_cast<UINT32>(sockets.size()) %
                                                                        static_cast<UINT32>(found.size());
        if (sockets.size() > found.size()) {
            std::stable_partition(sockets.begin(), sockets.end(), std::not_fn(isSwitchedOffByBIOS));
            mismatch = mismatch + Msg::socketsWithoutProcessor %
                                      listDesignations(sockets.begin() + found.size(), sockets.end());
        }
        status.append(mismatch);
    }

    auto nextSocket = sockets.begin();
    for (const auto& [packageID, logicalProcessors] : found) {
        SMBIOS_StructureHandle socket;
        if (nextSocket != sockets.end()) socket = (nextSocket++)->getHandle();
        dbg::info(0) << Utility::formatText(
                            "Processor package ID %1$02Xh, logical processors<%2%>, SMBIOS handle<%3$04Xh>",
                            packageID, logicalProcessors, socket.getValue())
                     << std::endl;
        packages.push_back(ProcessorPackageHandle(packageID, socket, logicalProcessors));
    }
    return status;
}

boost::shared_ptr<DiscoveryOperations> DiscoveryOperationsFactory::create() {
    return boost::make_shared<DiscoveryOperationsX86>(boost::ref(threadOperations), boost::ref(cpuidCommands),
                                                      boost::ref(smbiosOperations),
                                                      boost::cref(fileSystemOperations));
}

}  // namespace cpu
