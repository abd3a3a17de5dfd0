#include "events/Evt.h"
#include "mgmt/PCI_Identifiers.h"
#include "mgmt/operations/CommandOperation.h"
#include "os/pci/Filter.h"

namespace Tavo {

namespace {

constexpr UINT16 MATROX_VENDOR_ID = 0x102B;
constexpr UINT16 MATROX_DEVICE_ID = 0x0522;

/// The newer generations tell their number in the status reply; the older ones share boards.
Tavo_Version findVersion(UINT8 boardClass, UINT8 application) {
    if (application >= 3) return application <= 6 ? static_cast<Tavo_Version>(application) : TAVO_UNKNOWN;
    switch (boardClass) {
        case 3:
            return TAVO_1;
        case 4:
            return TAVO_2;
        case 5:
        case 6:
            return TAVO_3;
        default:
            return TAVO_UNKNOWN;
    }
}

}  // namespace

EventStatus Tavo_Operations::isRemoteConsoleInUse(bool& isInUse) {
    constexpr char SIGNATURE[] = "virtual EventStatus Tavo::Tavo_Operations::isRemoteConsoleInUse(bool&)";
    const EventStatus status = readValue(
        SIGNATURE, [this] { return commandFactory->createGetStatusCommand(); },
        &SMIF::GetStatusCommand::isRemoteConsoleInUse, isInUse);
    if (!status.hasFailureEvents()) dbg::info(0) << SIGNATURE << "Result: " << isInUse << std::endl;
    return status;
}

EventStatus Tavo_Operations::isRemoteConnectionEstablished(bool& isEstablished) {
    return readValue(
        "virtual EventStatus Tavo::Tavo_Operations::isRemoteConnectionEstablished(bool&)",
        [this] { return commandFactory->createGetStatusCommand(); },
        &SMIF::GetStatusCommand::isRemoteConnectionEstablished, isEstablished, LOGS_NOTHING);
}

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

EventStatus Tavo_Operations::getTavo_Type(Tavo_Version& version, UINT16& vendorID, UINT16& deviceID,
                                          UINT16& subVendorID, UINT16& subSystemID) {
    constexpr char SIGNATURE[] =
        "virtual EventStatus Tavo::Tavo_Operations::getTavo_Type(Tavo_Version&, UINT16&, UINT16&, UINT16&, "
        "UINT16&)";
    dbg::info(0) << SIGNATURE << std::endl;
    return guardOperation(SIGNATURE, [&](EventStatus& status) {
        PCI::PCI_Header header;
        Tavo_VersionGetter(pciOperations).getVersion(version, header);
        dbg::info(0) << "PCI Header Tavo Type: " << int(version) << std::endl;
        if (version == TAVO_UNKNOWN || version == TAVO_5) {
            dbg::info(0) << "Trying SMIF Tavo Type" << std::endl;
            status = getTavo_Type_SMIF(version);
            return;
        }
        vendorID = header.getVendorID();
        deviceID = header.getDeviceID();
        subVendorID = header.getSubVendorID();
        subSystemID = header.getSubSystemID();
        dbg::info(0) << "Tavo_VendorId: " << vendorID << std::endl;
        dbg::info(0) << "Tavo_DeviceId: " << deviceID << std::endl;
        dbg::info(0) << "Tavo_SubVendorId: " << subVendorID << std::endl;
        dbg::info(0) << "Tavo_SubSystemId: " << subSystemID << std::endl;
    });
}

EventStatus Tavo_Operations::getTavo_Type_SMIF(Tavo_Version& version) {
    constexpr char SIGNATURE[] =
        "virtual EventStatus Tavo::Tavo_Operations::getTavo_Type_SMIF(Tavo_Version&)";
    dbg::info(0) << SIGNATURE << std::endl;
    return guardOperation(SIGNATURE, [&](EventStatus& status) {
        const auto command = commandFactory->createGetStatusCommand();
        if (!executeCommand(*command, status)) return;
        version = findVersion(command->getQAV_Class(), command->getApplication());
        dbg::info(0) << "SMIF Tavo Type: " << int(version) << std::endl;
    });
}

EventStatus Tavo_Operations::isAPML_Supported(bool& isSupported) {
    constexpr char SIGNATURE[] = "virtual EventStatus Tavo::Tavo_Operations::isAPML_Supported(bool&)";
    isSupported = false;
    return guardOperation(SIGNATURE, [&](EventStatus& status) {
        const auto command = commandFactory->createGetStatusCommand();
        logRunning(SIGNATURE);
        if (!executeCommand(*command, status)) return;
        const UINT8 application = command->getApplication();
        isSupported = command->getHardwareVersion() >= 4 &&
                      (application >= 5 || (application == 4 && command->getMajorVersion() >= 2));
        dbg::info(0) << SIGNATURE << "Result: " << std::endl;
    });
}

EventStatus Tavo_Operations::setBaudRate(const SMIF::SerialSpeed& speed) {
    return guardOperation(
        "virtual EventStatus Tavo::Tavo_Operations::setBaudRate(const Tavo::SMIF::SerialSpeed&)",
        [&](EventStatus& status) {
            const auto command =
                commandFactory->createSetCLI_ConfigurationCommand(false, false, speed, false);
            if (executeCommand(*command, status) && command->getErrorCode() != 0)
                status.append(Evt::unableToSetBaudRate);
        });
}

}  // namespace Tavo
