#include "events/OperationGuard.h"
#include "mgmt/PCI_Identifiers.h"
#include "mgmt/Tavo_Operations.h"
#include "os/pci/Filter.h"

namespace Tavo {

namespace {

constexpr UINT16 MATROX_VENDOR_ID = 0x102B;
constexpr UINT16 MATROX_DEVICE_ID = 0x0522;

}  // namespace

EventStatus Tavo_Operations::isPexa100(bool& isPexa100) {
    isPexa100 = false;
    return guardOperation("virtual EventStatus Tavo::Tavo_Operations::isPexa100(bool&)", [&](EventStatus&) {
        const auto isPresent = [&](UINT16 subsystem) {
            const PCI::Filter::ByVendorDeviceSubvendorSubsystem board(MATROX_VENDOR_ID, MATROX_DEVICE_ID,
                                                                      ZORVIK_VENDOR_ID, subsystem);
            return !pciOperations->getPCI_Headers(board).empty();
        };
        isPexa100 = isPresent(Pexa100_SUBDEVICE_ID1) || isPresent(Pexa100_SUBDEVICE_ID2);
    });
}

}  // namespace Tavo
