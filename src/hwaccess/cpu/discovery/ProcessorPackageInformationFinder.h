// Tells in which socket a logical processor is, so that a test can name the faulty processor.
#pragma once

#include <string>

#include "events/UserMessage.h"
#include "hwaccess/cpu/discovery/ProcessorPackageHandles.h"
#include "smbios/SMBIOS_Operations.h"

namespace cpu {

class ProcessorPackageInformationFinder : boost::noncopyable {
public:
    virtual ~ProcessorPackageInformationFinder() {}
    /// The socket's designation; empty when the table doesn't tell. For any thread.
    virtual std::string getLogicalProcessorSlotDesignation(UINT64 logicalProcessor) = 0;
    /// A detail for events. Nameless when the table can't be read: a failure is one all the same.
    UserMessage describeSocketOf(UINT64 logicalProcessor);
};

class ProcessorPackageInformationFinderImpl : public ProcessorPackageInformationFinder {
public:
    ProcessorPackageInformationFinderImpl(const SMBIOS_OperationsPtr& smbiosOperations,
                                          const ProcessorPackageHandles& packages)
        : smbiosOperations(smbiosOperations), packages(packages) {}

    std::string getLogicalProcessorSlotDesignation(UINT64 logicalProcessor) override;
    virtual std::string getProcessorPackageSlotDesignation(const ProcessorPackageHandle& package);

private:
    SMBIOS_OperationsPtr smbiosOperations;
    ProcessorPackageHandles packages;
};

}  // namespace cpu
