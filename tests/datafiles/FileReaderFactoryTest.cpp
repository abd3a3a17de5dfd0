/*
 * Checks that the factory's readers and accessors go to the right files. The fixture makes a
 * temporary directory the working directory, so the relative names that the factory uses are
 * looked up there. A test writes its files first and then asks the factory for a reader; the two
 * PCI readers also need parseFile() before they answer.
 */
#include "datafiles/FileReaderFactory.h"

#include <gtest/gtest.h>

#include "support/TemporaryDirectory.h"

namespace {

/// Works in a directory of its own: the names are relative.
class FileReaderFactoryTest : public testing::Test {
protected:
    FileReaderFactoryTest() { std::filesystem::current_path(directory.getPath()); }
    ~FileReaderFactoryTest() override { std::filesystem::current_path(former); }

    // Set before the constructor's body changes the working directory, so it holds the old one.
    // The destructor's body goes back there before the members, and so the temporary directory,
    // are destroyed.
    const std::filesystem::path former = std::filesystem::current_path();
    TemporaryDirectory directory;
    const FileReaderFactory factory;
};

TEST_F(FileReaderFactoryTest, EachReaderFindsItsFile) {
    directory.write("diagconfig.xml", "<c><factory/></c>");
    directory.write("test_components/DevicePropertiesAndTestsList.xml",
                    "<DevicePropertiesAndTestsList><TestComponent name='cpu'><Device type='processorPackage'>"
                    "<Test name='t'/></Device></TestComponent></DevicePropertiesAndTestsList>");
    directory.write("allboards.xml", "<SSBoardList><PCI><dev id='00000000'/></PCI></SSBoardList>");
    directory.write("pcivendors.txt", "1000 Name");

    EXPECT_TRUE(factory.createDiagConfigFileReader()->isFactoryMode());
    EXPECT_EQ(factory.createDevicePropertiesAndTestsFileReader("cpu")
                  ->getDevicePropertiesAndTests(DeviceType::PROCESSOR_PACKAGE, "")
                  .tests.size(),
              1u);
    const auto boards = factory.createPCI_BoardsFileReader();
    boards->parseFile();
    PCI_BoardsFileReader::Board board;
    // A default header is expected to match the entry 00000000.
    EXPECT_TRUE(boards->getPCI_Board(PCI::PCI_Header(), board));
    const auto vendors = factory.createPCI_VendorFileReader();
    vendors->parseFile();
    EXPECT_EQ(vendors->getListSize(), 1u);
}

TEST_F(FileReaderFactoryTest, ThePlainFormGoesBeforeTheEncodedOne) {
    std::string text = "<c><SYSTEM key='1'/></c>";
    EXPECT_THROW(factory.createSysConfFileReader()->isSystemElementsDetected("1"), std::invalid_argument);
    // Encodes the string in place, so it must come before the write.
    SysConfFileReader::encrypt(text);
    directory.write("sysconf.dat", text);
    EXPECT_TRUE(factory.createSysConfFileReader()->isSystemElementsDetected("1"));
    // This file has no SYSTEM element while sysconf.dat still has one. The answer therefore turns
    // to false just when the XML form is the one read.
    directory.write("sysconf.xml", "<c/>");
    EXPECT_FALSE(factory.createSysConfFileReader()->isSystemElementsDetected("1"));
}

TEST_F(FileReaderFactoryTest, MakesTheDirectoryOfTheDiagnosticsInfo) {
    DiagInfo info;
    info.add("General", "Name", "Box 7");
    factory.createDiagInfoFileAccessor(directory / "new/below/")->write(info);
    EXPECT_TRUE(TextFileAccessor(directory / "new/below/diaginfo.ini").fileExists());
}

}  // namespace
