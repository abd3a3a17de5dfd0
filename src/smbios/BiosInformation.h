// The system firmware (type 0).
#pragma once

#include "smbios/DecodedStructure.h"

class BiosInformation : public DecodedStructure<0> {
public:
    BiosInformation() = default;
    BiosInformation(const ByteVector& formattedArea, const std::vector<std::string>& strings,
                    const DecimalString& version);

    Optional<std::string> getVendor() const { return get("vendor"); }
    Optional<std::string> getBiosVersion() const { return get("biosVersion"); }
    Optional<UINT16> getBiosStartingAddress() const { return get("biosStartingAddress"); }
    Optional<std::string> getBiosFWDate() const { return get("biosFWDate"); }
    Optional<UINT8> getBiosROMSize() const { return get("biosROMSize"); }
    /// The bit as stored: true when the characteristics are not supported.
    Optional<bool> supportsBiosCharacteristics() const { return get("supportsBiosCharacteristics"); }
    Optional<bool> supportsISA() const { return get("supportsISA"); }
    Optional<bool> supportsMCA() const { return get("supportsMCA"); }
    Optional<bool> supportsEISA() const { return get("supportsEISA"); }
    Optional<bool> supportsPCI() const { return get("supportsPCI"); }
    Optional<bool> supportsPCMCIA() const { return get("supportsPCMCIA"); }
    Optional<bool> supportsPlugPlay() const { return get("supportsPlugPlay"); }
    Optional<bool> supportsAPM() const { return get("supportsAPM"); }
    Optional<bool> supportsBIOSFlash() const { return get("supportsBIOSFlash"); }
    Optional<bool> supportsBIOSShadowing() const { return get("supportsBIOSShadowing"); }
    Optional<bool> supportsVLVESA() const { return get("supportsVLVESA"); }
    Optional<bool> supportsESCD() const { return get("supportsESCD"); }
    Optional<bool> supportsBootFromCD() const { return get("supportsBootFromCD"); }
    Optional<bool> supportsSelectableBoot() const { return get("supportsSelectableBoot"); }
    Optional<bool> isBiosROMSocketed() const { return get("biosROMSocketed"); }
    Optional<bool> supportsBootFromPCMCIA() const { return get("supportsBootFromPCMCIA"); }
    Optional<bool> supportsEDD() const { return get("supportsEDD"); }
    Optional<bool> supportsNECFloppy() const { return get("supportsNECFloppy"); }
    Optional<bool> supportsToshibaFloppy() const { return get("supportsToshibaFloppy"); }
    Optional<bool> supports360KBFloppy() const { return get("supports360KBFloppy"); }
    Optional<bool> supports12MBFloppy() const { return get("supports12MBFloppy"); }
    Optional<bool> supports720KBFloppy() const { return get("supports720KBFloppy"); }
    Optional<bool> supports228MBFloppy() const { return get("supports228MBFloppy"); }
    Optional<bool> supportsPrintScreen() const { return get("supportsPrintScreen"); }
    Optional<bool> supports80242Keyboard() const { return get("supports80242Keyboard"); }
    Optional<bool> supportsSerialSerices() const { return get("supportsSerialSerices"); }
    Optional<bool> supportsPrinterServices() const { return get("supportsPrinterServices"); }
    Optional<bool> supportsCGAMonoVideoServices() const { return get("supportsCGAMonoVideoServices"); }
    Optional<bool> supportsNEC98() const { return get("supportsNEC98"); }
    Optional<bool> supportsACPI() const { return get("supportsACPI"); }
    Optional<bool> supportsUSBLegacy() const { return get("supportsUSBLegacy"); }
    Optional<bool> supportsAGP() const { return get("supportsAGP"); }
    Optional<bool> supportsI2OBoot() const { return get("supportsI2OBoot"); }
    Optional<bool> supportsLS120Boot() const { return get("supportsLS120Boot"); }
    Optional<bool> supportsATAPIZIPBoot() const { return get("supportsATAPIZIPBoot"); }
    Optional<bool> supports1394Boot() const { return get("supports1394Boot"); }
    Optional<bool> supportsSmartBattery() const { return get("supportsSmartBattery"); }
    Optional<bool> supportsBiosBootSpecification() const { return get("supportsBiosBootSpecification"); }
    Optional<bool> supportsNetworkServiceBoot() const { return get("supportsNetworkServiceBoot"); }
    Optional<bool> supportsTargetedContentDistribution() const {
        return get("supportsTargetedContentDistribution");
    }
    Optional<bool> supportsUEFI() const { return get("supportsUEFI"); }
    Optional<bool> smbiosIsVirtualMachine() const { return get("smbiosIsVirtualMachine"); }
    Optional<UINT8> getSystemBiosMajorRelease() const { return get("systemBiosMajorRelease"); }
    Optional<UINT8> getSystemBiosMinorRelease() const { return get("systemBiosMinorRelease"); }
    Optional<UINT8> getEmbeddedControllerFWMajorRelease() const {
        return get("embeddedControllerFWMajorRelease");
    }
    Optional<UINT8> getEmbeddedControllerFWMinorRelease() const {
        return get("embeddedControllerFWMinorRelease");
    }
};
