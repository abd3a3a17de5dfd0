#include "datafiles/FileReaderFactory.h"

#include <boost/make_shared.hpp>

#include <filesystem>

#include "events/Errors.h"
#include "foundation/Lasting.h"

namespace {

const char DIAGCONFIG_FILENAME[] = "diagconfig.xml";
const char PCI_BOARDS_FILE[] = "allboards.xml";
const char PCIVENDOR_FILENAME[] = "pcivendors.txt";

// The plain form first.
const auto& SYSCONF_FILENAMES = *lasting(std::vector<std::string>{"sysconf.xml", "sysconf.dat"});
const auto& PROPERTIES_AND_TESTS_FILENAMES = *lasting(std::vector<std::string>{
    "test_components/DevicePropertiesAndTestsList.xml", "test_components/DevicePropertiesAndTestsList.dat"});

}  // namespace

FileReaderFactory::FileReaderFactory()
    : FileReaderFactory(boost::make_shared<FileSystemOperationsFactory>()) {}

FileReaderFactory::FileReaderFactory(FileSystemOperationsFactoryPtr fileSystemOperationsFactory)
    : fileSystemOperationsFactory(fileSystemOperationsFactory) {
    if (!fileSystemOperationsFactory)
        throw err::SoftwareAssertionError(
            "void FileReaderFactory::Init(FileSystemOperationsFactoryPtr)",
            "Invalid FileSystemOperationsFactoryPtr pointer in FileReaderFactory ctor.");
}

DevicePropertiesAndTestsFileReaderPtr FileReaderFactory::createDevicePropertiesAndTestsFileReader(
    const std::string& componentName) const {
    return boost::make_shared<DevicePropertiesAndTestsFileReader>(
        fileSystemOperationsFactory->create()->createTextFileAccessor(PROPERTIES_AND_TESTS_FILENAMES),
        createDiagConfigFileReader(), componentName);
}

DiagConfigFileReaderPtr FileReaderFactory::createDiagConfigFileReader() const {
    return boost::make_shared<DiagConfigFileReader>(
        fileSystemOperationsFactory->create()->createTextFileAccessor(DIAGCONFIG_FILENAME));
}

boost::shared_ptr<DiagInfoFileAccessor> FileReaderFactory::createDiagInfoFileAccessor(
    const std::string& directory) const {
    if (!std::filesystem::exists(directory)) std::filesystem::create_directories(directory);
    return boost::make_shared<DiagInfoFileAccessor>(
        fileSystemOperationsFactory->create()->createTextFileAccessor(directory + diagInfoFilename));
}

PCI_BoardsFileReaderPtr FileReaderFactory::createPCI_BoardsFileReader() const {
    return boost::make_shared<PCI_BoardsFileReader>(
        fileSystemOperationsFactory->create()->createTextFileAccessor(PCI_BOARDS_FILE));
}

PCI_VendorFileReaderPtr FileReaderFactory::createPCI_VendorFileReader() const {
    return boost::make_shared<PCI_VendorFileReader>(
        fileSystemOperationsFactory->create()->createTextFileAccessor(PCIVENDOR_FILENAME));
}

SysConfFileReaderPtr FileReaderFactory::createSysConfFileReader() const {
    return boost::make_shared<SysConfFileReader>(
        fileSystemOperationsFactory->create()->createTextFileAccessor(SYSCONF_FILENAMES));
}
