// What identifies a processor package: its ID, its SMBIOS record and the logical processors that belong to
// it.
//
// Files and test parameters hold the text forms: what one run of the component writes, a later one reads.
#pragma once

#include <istream>
#include <ostream>
#include <set>
#include <vector>

#include "smbios/SMBIOS_StructureHandle.h"

namespace cpu {

/// As the processor itself reports it through CPUID.
typedef UINT32 PackageID;

/// The numbers by which the system knows the processors. Text form: "0 2 4 6".
class LogicalProcessorSet : public std::set<UINT64> {
public:
    using std::set<UINT64>::set;
};

/// Text form: package ID, decimal SMBIOS handle and logical processors, as in "1 197 1 3 5 7".
class ProcessorPackageHandle {
public:
    ProcessorPackageHandle() = default;
    ProcessorPackageHandle(PackageID packageID, const SMBIOS_StructureHandle& smbiosStructureHandle,
                           const LogicalProcessorSet& logicalProcessors)
        : packageID(packageID),
          smbiosStructureHandle(smbiosStructureHandle),
          logicalProcessors(logicalProcessors) {}

    PackageID getPackageID() const { return packageID; }
    /// 0xFFFF for a package without a record.
    SMBIOS_StructureHandle getSMBIOS_StructureHandle() const { return smbiosStructureHandle; }
    LogicalProcessorSet getLogicalProcessors() const { return logicalProcessors; }

private:
    PackageID packageID = 0;
    SMBIOS_StructureHandle smbiosStructureHandle = 0;
    LogicalProcessorSet logicalProcessors;
};

/// Text form: "{0 196 0 2 4 6}{1 197 1 3 5 7}".
class ProcessorPackageHandles : public std::vector<ProcessorPackageHandle> {
public:
    using std::vector<ProcessorPackageHandle>::vector;

    /// Whether there is one; `result` is otherwise the default handle.
    bool findProcessorPackageContainingLogicalProcessor(UINT64 logicalProcessor,
                                                        ProcessorPackageHandle& result) const;
    std::size_t findProcessorPackagesCount() const { return size(); }
};

std::ostream& operator<<(std::ostream& out, const LogicalProcessorSet& processors);
std::ostream& operator<<(std::ostream& out, const ProcessorPackageHandle& package);
std::ostream& operator<<(std::ostream& out, const ProcessorPackageHandles& packages);

/// Adds to the set, up to the first thing that isn't a number.
std::istream& operator>>(std::istream& in, LogicalProcessorSet& processors);
/// Leaves the handle as it was when the text has fewer than three numbers.
std::istream& operator>>(std::istream& in, ProcessorPackageHandle& package);
/// Throws std::invalid_argument for text that isn't a list of handles; those before it have been read.
std::istream& operator>>(std::istream& in, ProcessorPackageHandles& packages);

}  // namespace cpu
