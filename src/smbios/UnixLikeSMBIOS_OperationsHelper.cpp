#include "smbios/UnixLikeSMBIOS_OperationsHelper.h"

#include <boost/regex.hpp>

#include <cstdlib>
#include <stdexcept>
#include <string>

#include "foundation/Debugger.h"
#include "foundation/Utility.h"

namespace {

constexpr char SMBIOS_ANCHOR_STRING[] = "_SM_";
constexpr char SMBIOS3_ANCHOR_STRING[] = "_SM3_";
const char* const SMBIOS_ENTRY_POINT_FILENAME = "/sys/firmware/dmi/tables/smbios_entry_point";
const char* const SMBIOS_CONTENTS_FILENAME = "/sys/firmware/dmi/tables/DMI";
const char* const SYS_EFI = "/sys/firmware/efi/systab";
const char* const DUMMY_SMBIOS = "./DummySMBIOS.bin";
const char* const DUMMY_SMBIOS_GENERATOR_CALL = "mono ./SMBIOS_Generator.exe";

bool beginsWith(const ByteVector& bytes, const std::string& anchor) {
    return std::string(bytes.begin(), bytes.end()).starts_with(anchor);
}

}  // namespace

ByteVector UnixLikeSMBIOS_OperationsHelper::getRawSMBIOS(UINT8& majorVersion, UINT8& minorVersion) const {
    dbg::info(0) << "UnixLikeSMBIOS_OperationsHelper::getRawSMBIOS" << std::endl;
    readVersion(BinaryFileAccessor(SMBIOS_ENTRY_POINT_FILENAME).readContents(), majorVersion, minorVersion);
    return BinaryFileAccessor(SMBIOS_CONTENTS_FILENAME).readContents();
}

void UnixLikeSMBIOS_OperationsHelper::readVersion(const ByteVector& entryPoint, UINT8& majorVersion,
                                                  UINT8& minorVersion) {
    if (entryPoint.empty())
        throw std::domain_error(
            "UnixLikeSMBIOS_Operations::getRawSMBIOS(): Unable to locate SMBIOS entry point");
    std::size_t offset = 0;
    if (beginsWith(entryPoint, SMBIOS_ANCHOR_STRING))
        offset = 6;
    else if (beginsWith(entryPoint, SMBIOS3_ANCHOR_STRING))
        offset = 7;
    else
        throw std::domain_error("Unable to read SMBIOS entry point from sysfs");
    majorVersion = entryPoint.at(offset);
    minorVersion = entryPoint.at(offset + 1);
}

UINT64 UnixLikeSMBIOS_OperationsHelper::getROM_BIOS_Address() const {
    const UINT64 biosAddress = 0xF0000;
    const std::string pattern = "SMBIOS=0x([A-Fa-f0-9]{1,})";
    dbg::info(0) << "UnixLikeSMBIOS_OperationsHelper::getROM_BIOS_ADDRESS" << std::endl;
    dbg::info(0) << "regExString:" << pattern << std::endl;
    if (!fileSystemOperations) {
        dbg::err(0) << "virtual UINT8* UnixLikeSMBIOS_OperationsHelper::getROM_BIOS_Address() const"
                       " fileSystemOperationsPtr is Null"
                    << std::endl;
        return biosAddress;
    }
    const TextFileAccessorPtr file = fileSystemOperations->createTextFileAccessor(SYS_EFI);
    if (!file->fileExists()) {
        dbg::err(0) << "CommonFileSystemOperations::readContents() : " << SYS_EFI
                    << " file doesn't exist or could not be read" << std::endl;
        return biosAddress;
    }
    const std::string text = file->readContents();
    dbg::info(0) << "SYSTAB content: \n" << text << std::endl;
    boost::smatch match;
    if (!boost::regex_search(text, match, boost::regex(pattern))) return biosAddress;
    dbg::info(0) << "smBios_entry=" << match[1] << std::endl;
    return Utility::hexStringToInt(match[1]);
}

bool UnixLikeSMBIOS_OperationsHelper::useDummySMBIOS() const {
    if (!fileSystemOperations) return false;
    try {
        const TextFileAccessorPtr file = fileSystemOperations->createTextFileAccessor(DUMMY_SMBIOS);
        if (file->fileExists()) return true;
        // Whether it worked is told by the file.
        [[maybe_unused]] const int status = std::system(DUMMY_SMBIOS_GENERATOR_CALL);
        return file->fileExists();
    } catch (const std::exception&) {
        return false;
    }
}
