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
        bool found = false;
        for (const UINT16 subsystem : {Pexa100_SUBDEVICE_ID1, Pexa100_SUBDEVICE_ID2}) {
            const PCI::Filter::ByVendorDeviceSubvendorSubsystem board(MATROX_VENDOR_ID, MATROX_DEVICE_ID,
                                                                      ZORVIK_VENDOR_ID, subsystem);
            if (!pciOperations->getPCI_Headers(board).empty()) found = true;
        }
        isPexa100 = found;
    });
}

}  // namespace Tavo
