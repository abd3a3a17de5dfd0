// The sockets that the firmware's table lists with a processor, and which of them each package is in.
#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "hwaccess/cpu/discovery/ProcessorPackageHandles.h"
#include "smbios/SMBIOS_Table.h"

namespace cpu {

struct ProcessorSocket {
    SMBIOS_StructureHandle handle = {};
    std::string designation = {};
    bool isSwitchedOff = false;  // by the BIOS: somebody wants it so, or a self-test has failed
    // Of one of the processor's threads; 0 where the table doesn't tell.
    UINT32 apicID = 0;  // 8 bits
    UINT32 x2apicID = 0;
};

typedef std::vector<ProcessorSocket> ProcessorSockets;

/// In the table's order.
ProcessorSockets findPopulatedSockets(const SMBIOS_Table& table);

struct SocketAssignment {
    std::map<PackageID, SMBIOS_StructureHandle> handles;  // none for a package without a socket
    ProcessorSockets missing;  // whose processor wasn't found; empty where nothing tells which they are
};

/// An APIC ID without its lowest `bitsBelowPackage` bits is the ID of the package in which it runs.
SocketAssignment assignSockets(ProcessorSockets sockets, const std::set<PackageID>& packages,
                               unsigned int bitsBelowPackage);

}  // namespace cpu
