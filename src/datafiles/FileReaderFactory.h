// Knows the names of the suite's data files, and which reader reads each. Readers open their file when first
// asked.
#pragma once

#include <string>

#include "datafiles/DevicePropertiesAndTestsFileReader.h"
#include "datafiles/DiagInfoFileAccessor.h"
#include "datafiles/PCI_BoardsFileReader.h"
#include "datafiles/PCI_VendorFileReader.h"
#include "datafiles/SysConfFileReader.h"
#include "files/FileSystemOperations.h"

typedef boost::shared_ptr<FileSystemOperationsFactory> FileSystemOperationsFactoryPtr;

class FileReaderFactory {
public:
    FileReaderFactory();
    explicit FileReaderFactory(FileSystemOperationsFactoryPtr fileSystemOperationsFactory);
    virtual ~FileReaderFactory() {}
    virtual DevicePropertiesAndTestsFileReaderPtr createDevicePropertiesAndTestsFileReader(
        const std::string& componentName) const;
    virtual DiagConfigFileReaderPtr createDiagConfigFileReader() const;
    /// Makes the directory when it is missing. Its name ends in "/".
    virtual boost::shared_ptr<DiagInfoFileAccessor> createDiagInfoFileAccessor(
        const std::string& directory) const;
    virtual PCI_BoardsFileReaderPtr createPCI_BoardsFileReader() const;
    virtual PCI_VendorFileReaderPtr createPCI_VendorFileReader() const;
    virtual SysConfFileReaderPtr createSysConfFileReader() const;

private:
    FileSystemOperationsFactoryPtr fileSystemOperationsFactory;
};
