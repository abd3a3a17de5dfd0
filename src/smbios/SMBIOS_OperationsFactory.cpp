#include "smbios/SMBIOS_OperationsFactory.h"

#include <boost/make_shared.hpp>

#include "smbios/CommonSMBIOS_Operations.h"
#include "smbios/UnixLikeSMBIOS_OperationsHelper.h"

SMBIOS_OperationsFactory::SMBIOS_OperationsFactory()
    : fileSystemOperationsFactory(boost::make_shared<FileSystemOperationsFactory>()) {}

SMBIOS_OperationsPtr SMBIOS_OperationsFactory::create() const {
    return boost::make_shared<CommonSMBIOS_Operations>(
        boost::make_shared<UnixLikeSMBIOS_OperationsHelper>(fileSystemOperationsFactory->create()));
}
