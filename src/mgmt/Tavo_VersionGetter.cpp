#include "mgmt/Tavo_VersionGetter.h"

#include "events/OperationGuard.h"
#include "mgmt/PCI_Identifiers.h"
#include "os/pci/Filter.h"

namespace {

constexpr UINT16 TAVO5_DEVICE_ID = 0x3307;
constexpr UINT16 TAVO3_DEVICE_ID = 0x3306;
constexpr UINT16 TAVO_DEVICE_ID = 0xB203;

struct Generation {
    PCI::Filter::ByVendorDeviceSubvendorSubsystem filter;
    Tavo_Version version;
};

const Generation GENERATIONS[] = {
    {{ZORVIK_VENDOR_ID, TAVO5_DEVICE_ID, TAVO5_SUB_VENDOR_ID, 0x027F}, TAVO_5},
    {{ZORVIK_VENDOR_ID, TAVO5_DEVICE_ID, TAVO5_SUB_VENDOR_ID, 0x00E4}, TAVO_5},
    {{ZORVIK_VENDOR_ID, TAVO3_DEVICE_ID, ZORVIK_VENDOR_ID, 0x3381}, TAVO_4},
    {{ZORVIK_VENDOR_ID, TAVO3_DEVICE_ID, ZORVIK_VENDOR_ID, 0x330E}, TAVO_3},
    {{TAVO_VENDOR_ID, TAVO_DEVICE_ID, ZORVIK_VENDOR_ID, 0x3305}, TAVO_2},
    {{TAVO_VENDOR_ID, TAVO_DEVICE_ID, TAVO_VENDOR_ID, 0xB206}, TAVO_1},
    {{TAVO_VENDOR_ID, TAVO_DEVICE_ID, ZORVIK_VENDOR_ID, 0x3304}, TAVO_1},
};

}  // namespace

EventStatus Tavo_VersionGetter::getVersion(Tavo_Version& version, PCI::PCI_Header& header) {
    EventStatus status;
    for (const Generation& generation : GENERATIONS) {
        PCI::PCI_Headers found;
        guardOperation("EventStatus Tavo_VersionGetter::getVersion(Tavo_Version&, PCI::PCI_Header&)", status,
                       [&] { found = pciOperations->getPCI_Headers(generation.filter); });
        if (found.empty()) continue;
        version = generation.version;
        header = found.front();
        break;
    }
    return status;
}
