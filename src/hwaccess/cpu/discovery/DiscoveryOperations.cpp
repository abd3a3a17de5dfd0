#include "hwaccess/cpu/discovery/DiscoveryOperations.h"

#include <boost/algorithm/string/join.hpp>
#include <boost/make_shared.hpp>

#include <algorithm>
#include <bit>
#include <map>
#include <optional>
#include <ranges>
#include <stdexcept>
#include <vector>

#include "events/Errors.h"
#include "events/Evt.h"
#include "events/Msg.h"
#include "foundation/Debugger.h"
#include "foundation/Utility.h"
#include "hwaccess/cpu/Command/CPUID/AMD_Commands.h"
#include "hwaccess/cpu/Command/CPUID/CommonCommands.h"
#include "hwaccess/cpu/Command/CPUID/IntelCommands.h"
#include "hwaccess/cpu/VendorID.h"
#include "hwaccess/cpu/discovery/ExecutedCommand.h"
#include "hwaccess/cpu/discovery/ProcessorSockets.h"
#include "hwaccess/cpu/discovery/UnusedProcessors.h"

namespace cpu {

namespace {

constexpr UINT32 TOPOLOGY_LEAF = 0x0B;

/// Where a logical processor is: the highest bits of its APIC ID.
struct PackageAddress {
    PackageID packageID;
    unsigned int bitsBelowPackage;
};

std::optional<PackageAddress> findIntelPackage(CPUID::CommandFactory& commands, UINT32 highestFunction,
                                               EventStatus& status) {
    const auto leaf1 = executed(commands.createStandardFunction0001_Command(), status);
    dbg::info(0) << "highestStandardFunction supported: " << highestFunction << std::endl;
    if (highestFunction < 4) return std::nullopt;
    if (highestFunction >= TOPOLOGY_LEAF) {
        const auto topology = executed(commands.createIntelStandardFunction000B_Command(), status);
        if (!topology->getIsInitialApic())
            return PackageAddress{topology->getPackageID(), topology->getCoreID_Size()};
    }
    return PackageAddress{leaf1->getPackageID(),
                          CPUID::getQuantityBitfieldWidth(leaf1->getLogicalProcessorCount())};
}

/// Opterons and the first EPYCs have no topology leaf.
PackageAddress findOldAMD_Package(CPUID::CommandFactory& commands, EventStatus& status) {
    const auto leaf1 = executed(commands.createStandardFunction0001_Command(), status);
    const auto cores = executed(commands.createAMD_ExtendedFunction0008_Command(), status);
    unsigned int coreID_Size = cores->getCoreID_Size();
    if (coreID_Size == 0) coreID_Size = std::bit_width(cores->getPhysicalCoreCount() - 1u);
    // Virtual machines without that leaf show IDs of any size: all 8 bits are of one package.
    if (leaf1->isVirtualMachine()) coreID_Size = 8;
    return {PackageID(leaf1->getInitialAPIC_ID()) >> coreID_Size, coreID_Size};
}

std::optional<PackageAddress> findAMD_Package(CPUID::CommandFactory& commands, UINT32 highestFunction,
                                              EventStatus& status) {
    if (highestFunction < TOPOLOGY_LEAF) return findOldAMD_Package(commands, status);
    const auto topology = executed(commands.createIntelStandardFunction000B_Command(), status);
    if (status.hasFailureEvents()) return std::nullopt;
    if (topology->getIsInitialApic()) return findOldAMD_Package(commands, status);
    const UINT32 apicID = topology->getX2_APIC_ID();
    const unsigned int coreID_Size = topology->getCoreID_Size();
    dbg::info(0) << "AMD APIC ID value obtained by cpuid_0B_CommandPtr->getX2_APIC_ID(): " << apicID
                 << std::endl;
    dbg::info(0) << "AMD Core ID Size value obtained by cpuid_0B_CommandPtr->getCoreID_Size(): "
                 << coreID_Size << std::endl;
    return PackageAddress{apicID >> coreID_Size, coreID_Size};
}

std::optional<PackageAddress> findPackage(CPUID::CommandFactory& commands, EventStatus& status) {
    const auto leaf0 = executed(commands.createStandardFunction0000_Command(), status);
    if (status.hasFailureEvents()) return std::nullopt;
    const std::string vendor = leaf0->getVendorID_String();
    const UINT32 highestFunction = leaf0->getHighestStandardFunction();
    if (vendor == INTEL_VENDOR_ID) return findIntelPackage(commands, highestFunction, status);
    if (vendor == AMD_VENDOR_ID) return findAMD_Package(commands, highestFunction, status);
    return std::nullopt;
}

std::string listDesignations(const ProcessorSockets& sockets) {
    std::vector<std::string> designations;
    for (const ProcessorSocket& socket : sockets)
        if (!socket.designation.empty()) designations.push_back(socket.designation);
    return boost::algorithm::join(designations, ", ");
}

}  // namespace

EventStatus DiscoveryOperationsX86::findProcessorPackages(ProcessorPackageHandles& packages) {
    EventStatus status;
    std::map<PackageID, LogicalProcessorSet> found;
    unsigned int bitsBelowPackage = 0;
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
        EventStatus events;
        const std::optional<PackageAddress> address = findPackage(cpuidCommands, events);
        status.append(events);
        if (!address) throw std::runtime_error("Processor Detection failed invalid APIC detection");
        found[address->packageID].insert(index);
        bitsBelowPackage = address->bitsBelowPackage;
        --remaining;
    }
    const UINT32 unused = countUnusedProcessors(fileSystemOperations);
    if (remaining + unused > 0) {
        dbg::info(0) << "This process may not use " << remaining << " of " << online
                     << " logical processors, and Linux doesn't use " << unused
                     << " more: no test will reach them" << std::endl;
        status.append(Evt::valueNotAvailable +
                      Msg::actualExpected % (online - remaining) % (online + unused));
    }

    const SMBIOS_TablePtr table = smbiosOperations.createSMBIOS_Table();
    status.append(table->getEventStatus());
    const ProcessorSockets sockets = findPopulatedSockets(*table);
    const auto packageIDs = std::views::keys(found);
    SocketAssignment assigned =
        assignSockets(sockets, {packageIDs.begin(), packageIDs.end()}, bitsBelowPackage);
    if (sockets.size() != found.size()) {
        Event mismatch = Evt::smbiosProcessorPackageCountMismatch + Msg::cpuSMBIOS_CPUID %
                                                                        static_cast<UINT32>(sockets.size()) %
                                                                        static_cast<UINT32>(found.size());
        // A processor that is just out of reach must not be taken for a missing one, and replaced.
        if (remaining + unused == 0 && !assigned.missing.empty())
            mismatch = mismatch + Msg::socketsWithoutProcessor % listDesignations(assigned.missing);
        status.append(mismatch);
    }

    for (const auto& [packageID, logicalProcessors] : found) {
        const SMBIOS_StructureHandle socket = assigned.handles[packageID];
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
