#include "smbios/CommonSMBIOS_Operations.h"

#include <boost/make_shared.hpp>

#include "events/Errors.h"
#include "smbios/SMBIOS_Table.h"

CommonSMBIOS_Operations::CommonSMBIOS_Operations(const SMBIOS_OperationsHelperPtr& helper) : helper(helper) {
    if (!helper)
        throw err::SoftwareAssertionError(
            "CommonSMBIOS_Operations::CommonSMBIOS_Operations(SMBIOS_OperationsHelperPtr)",
            "Invalid CommonSMBIOS_Operations pointer in ctor.");
}

SMBIOS_TablePtr CommonSMBIOS_Operations::createSMBIOS_Table() {
    const boost::mutex::scoped_lock lock(mutex);
    if (!table) {
        UINT8 majorVersion = 0;
        UINT8 minorVersion = 0;
        const ByteVector rawTable = helper->getRawSMBIOS(majorVersion, minorVersion);
        table = boost::make_shared<SMBIOS_Table>(rawTable, majorVersion, minorVersion);
    }
    return table;
}
