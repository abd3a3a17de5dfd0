// Reads the bytes of the machine's SMBIOS table.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include "foundation/Types.h"

class SMBIOS_OperationsHelper : boost::noncopyable {
public:
    virtual ~SMBIOS_OperationsHelper() {}
    virtual ByteVector getRawSMBIOS(UINT8& majorVersion, UINT8& minorVersion) const = 0;
};

typedef boost::shared_ptr<SMBIOS_OperationsHelper> SMBIOS_OperationsHelperPtr;
