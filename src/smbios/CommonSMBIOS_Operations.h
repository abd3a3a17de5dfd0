// Keeps the table that it decoded at the first request. May be shared between threads.
#pragma once

#include <boost/thread/mutex.hpp>

#include "smbios/SMBIOS_Operations.h"
#include "smbios/SMBIOS_OperationsHelper.h"

class CommonSMBIOS_Operations : public SMBIOS_Operations {
public:
    explicit CommonSMBIOS_Operations(const SMBIOS_OperationsHelperPtr& helper);
    /// Reads again after a request that failed.
    boost::shared_ptr<SMBIOS_Table> createSMBIOS_Table() override;

private:
    SMBIOS_OperationsHelperPtr helper;
    boost::shared_ptr<SMBIOS_Table> table;
    boost::mutex mutex;
};
