// The SMBIOS table of a server that a test makes up.
#pragma once

#include <boost/make_shared.hpp>

#include "simulator/server/SMBIOS_MakersRecords.h"
#include "smbios/SMBIOS_Operations.h"
#include "smbios/SMBIOS_OperationsFactory.h"
#include "smbios/SMBIOS_Table.h"

class FakeSMBIOS_Operations : public SMBIOS_Operations {
public:
    /// A table of version 2.x.
    explicit FakeSMBIOS_Operations(const ByteVector& bytes, UINT8 minorVersion = 8)
        : table(boost::make_shared<SMBIOS_Table>(bytes, UINT8(2), minorVersion)) {}
    explicit FakeSMBIOS_Operations(const SMBIOS_TableBuilder& builder, UINT8 minorVersion = 8)
        : FakeSMBIOS_Operations(builder.getTable(), minorVersion) {}
    SMBIOS_TablePtr createSMBIOS_Table() override { return table; }

private:
    SMBIOS_TablePtr table;
};

/// Gives out the operations of the test.
class FakeSMBIOS_OperationsFactory : public SMBIOS_OperationsFactory {
public:
    explicit FakeSMBIOS_OperationsFactory(const SMBIOS_OperationsPtr& operations) : operations(operations) {}
    SMBIOS_OperationsPtr create() const override { return operations; }

private:
    SMBIOS_OperationsPtr operations;
};
