#include "hwaccess/cpu/discovery/ProcessorSockets.h"

#include <algorithm>
#include <functional>
#include <optional>

#include "foundation/Debugger.h"
#include "smbios/ProcessorInformation.h"
#include "smbios/TarnexProcessorInformation.h"

namespace cpu {

namespace {

template <typename T>
T valueOrZero(const Optional<T>& value) {
    return value.valid() ? value.get() : T();
}

typedef UINT32 ProcessorSocket::*ID_Field;

/// Nothing when the IDs leave open where a package or a socket belongs.
std::optional<SocketAssignment> assignByID(const ProcessorSockets& sockets, ID_Field id,
                                           const std::set<PackageID>& packages,
                                           unsigned int bitsBelowPackage) {
    SocketAssignment result;
    bool runsSwitchedOff = false;
    for (const ProcessorSocket& socket : sockets) {
        const PackageID package = socket.*id >> bitsBelowPackage;
        if (!packages.contains(package))
            result.missing.push_back(socket);
        else if (!result.handles.emplace(package, socket.handle).second)
            return std::nullopt;
        else
            runsSwitchedOff |= socket.isSwitchedOff;
    }
    if (result.handles.size() < packages.size() && !result.missing.empty()) return std::nullopt;
    // A processor that was never started can have no ID, or one that another got in its place.
    if (runsSwitchedOff && !std::ranges::all_of(result.missing, &ProcessorSocket::isSwitchedOff))
        return std::nullopt;
    return result;
}

}  // namespace

ProcessorSockets findPopulatedSockets(const SMBIOS_Table& table) {
    ProcessorSockets sockets;
    for (const ProcessorInformation& processor : table.findStructuresOfType<ProcessorInformation>()) {
        const Optional<bool> populated = processor.isSocketPopulated();
        if (!populated.valid()) continue;
        dbg::info(0) << "Found " << (populated ? "populated" : "unpopulated")
                     << " processor socket in SMBIOS, handle: " << processor.getHandle() << std::endl;
        if (!populated) continue;
        const UINT8 status = valueOrZero(processor.getCPU_Status());
        sockets.push_back({.handle = processor.getHandle(),
                           .designation = valueOrZero(processor.getSocketDesignation()),
                           .isSwitchedOff = status == 2 || status == 3});
    }
    for (const auto& record : table.findStructuresOfType<TarnexProcessorInformation>())
        for (ProcessorSocket& socket : sockets) {
            if (socket.handle.getValue() != valueOrZero(record.getType4Handle())) continue;
            socket.apicID = valueOrZero(record.getApicID());
            socket.x2apicID = valueOrZero(record.getX2apicID());
        }
    return sockets;
}

SocketAssignment assignSockets(ProcessorSockets sockets, const std::set<PackageID>& packages,
                               unsigned int bitsBelowPackage) {
    // Older firmware leaves all x2APIC IDs empty; large IDs don't fit into the other field.
    const auto hasX2APIC_ID = [](const ProcessorSocket& socket) { return socket.x2apicID != 0; };
    const ID_Field id =
        std::ranges::any_of(sockets, hasX2APIC_ID) ? &ProcessorSocket::x2apicID : &ProcessorSocket::apicID;
    if (const auto assigned = assignByID(sockets, id, packages, bitsBelowPackage)) return *assigned;

    // Some firmware counts from another number than the processors do: the order is still the same.
    std::set<UINT32> different;
    for (const ProcessorSocket& socket : sockets) different.insert(socket.*id);
    if (different.size() == sockets.size()) std::ranges::sort(sockets, {}, id);
    auto firstMissing = sockets.end();
    if (sockets.size() > packages.size())
        firstMissing = std::stable_partition(sockets.begin(), sockets.end(),
                                             std::not_fn(&ProcessorSocket::isSwitchedOff));
    SocketAssignment result;
    auto next = sockets.begin();
    for (const PackageID package : packages)
        if (next != sockets.end()) result.handles[package] = (next++)->handle;
    // Otherwise any of them may be missing: sound processors might be replaced if one was named.
    if (next == firstMissing) result.missing.assign(next, sockets.end());
    return result;
}

}  // namespace cpu
