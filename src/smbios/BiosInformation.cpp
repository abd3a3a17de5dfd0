#include "smbios/BiosInformation.h"

#include "smbios/RecordLayout.h"

namespace {

// clang-format off
constexpr Field FIELDS[] = {
    // name                                 kind  offset width mask
    {"vendor",                              TEXT, 4},
    {"biosVersion",                         TEXT, 5},
    {"biosStartingAddress",                 WORD, 6},
    {"biosFWDate",                          TEXT, 8},
    {"biosROMSize",                         BYTE, 9},
    {"supportsBiosCharacteristics",         FLAG, 10,    8,    0x00000008},
    {"supportsISA",                         FLAG, 10,    8,    0x00000010},
    {"supportsMCA",                         FLAG, 10,    8,    0x00000020},
    {"supportsEISA",                        FLAG, 10,    8,    0x00000040},
    {"supportsPCI",                         FLAG, 10,    8,    0x00000080},
    {"supportsPCMCIA",                      FLAG, 10,    8,    0x00000100},
    {"supportsPlugPlay",                    FLAG, 10,    8,    0x00000200},
    {"supportsAPM",                         FLAG, 10,    8,    0x00000400},
    {"supportsBIOSFlash",                   FLAG, 10,    8,    0x00000800},
    {"supportsBIOSShadowing",               FLAG, 10,    8,    0x00001000},
    {"supportsVLVESA",                      FLAG, 10,    8,    0x00002000},
    {"supportsESCD",                        FLAG, 10,    8,    0x00004000},
    {"supportsBootFromCD",                  FLAG, 10,    8,    0x00008000},
    {"supportsSelectableBoot",              FLAG, 10,    8,    0x00010000},
    {"biosROMSocketed",                     FLAG, 10,    8,    0x00020000},
    {"supportsBootFromPCMCIA",              FLAG, 10,    8,    0x00040000},
    {"supportsEDD",                         FLAG, 10,    8,    0x00080000},
    {"supportsNECFloppy",                   FLAG, 10,    8,    0x00100000},
    {"supportsToshibaFloppy",               FLAG, 10,    8,    0x00200000},
    {"supports360KBFloppy",                 FLAG, 10,    8,    0x00400000},
    {"supports12MBFloppy",                  FLAG, 10,    8,    0x00800000},
    {"supports720KBFloppy",                 FLAG, 10,    8,    0x01000000},
    {"supports228MBFloppy",                 FLAG, 10,    8,    0x02000000},
    {"supportsPrintScreen",                 FLAG, 10,    8,    0x04000000},
    {"supports80242Keyboard",               FLAG, 10,    8,    0x08000000},
    {"supportsSerialSerices",               FLAG, 10,    8,    0x10000000},
    {"supportsPrinterServices",             FLAG, 10,    8,    0x20000000},
    {"supportsCGAMonoVideoServices",        FLAG, 10,    8,    0x40000000},
    {"supportsNEC98",                       FLAG, 10,    8,    0x80000000},
    {"supportsACPI",                        FLAG, 18,    1,    0x01},
    {"supportsUSBLegacy",                   FLAG, 18,    1,    0x02},
    {"supportsAGP",                         FLAG, 18,    1,    0x04},
    {"supportsI2OBoot",                     FLAG, 18,    1,    0x08},
    {"supportsLS120Boot",                   FLAG, 18,    1,    0x10},
    {"supportsATAPIZIPBoot",                FLAG, 18,    1,    0x20},
    {"supports1394Boot",                    FLAG, 18,    1,    0x40},
    {"supportsSmartBattery",                FLAG, 18,    1,    0x80},
    {"supportsBiosBootSpecification",       FLAG, 19,    1,    0x01},
    {"supportsNetworkServiceBoot",          FLAG, 19,    1,    0x02},
    {"supportsTargetedContentDistribution", FLAG, 19,    1,    0x04},
    {"supportsUEFI",                        FLAG, 19,    1,    0x08},
    {"smbiosIsVirtualMachine",              FLAG, 19,    1,    0x10},
    {"systemBiosMajorRelease",              BYTE, 20},
    {"systemBiosMinorRelease",              BYTE, 21},
    {"embeddedControllerFWMajorRelease",    BYTE, 22},
    {"embeddedControllerFWMinorRelease",    BYTE, 23},
};
// clang-format on
constexpr ExpectedLength LENGTHS[] = {{"2.4", 24}, {"2.1", 19}, {"", 18}};

}  // namespace

BiosInformation::BiosInformation(const ByteVector& formattedArea, const std::vector<std::string>& strings,
                                 const DecimalString& version) {
    decode({"BiosInformation", FIELDS, LENGTHS}, formattedArea, strings, version);
}
