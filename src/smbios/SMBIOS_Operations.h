// Access to the SMBIOS table of the machine.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

class SMBIOS_Table;

class SMBIOS_Operations : boost::noncopyable {
public:
    virtual ~SMBIOS_Operations() {}
    /// Reads the table on the first call and keeps it. Throws when there is none.
    virtual boost::shared_ptr<SMBIOS_Table> createSMBIOS_Table() = 0;
};

typedef boost::shared_ptr<SMBIOS_Operations> SMBIOS_OperationsPtr;
