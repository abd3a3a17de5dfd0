#include <algorithm>

#include "events/Evt.h"
#include "foundation/Utility.h"
#include "mgmt/RIS/System.h"
#include "mgmt/SensorDeviceRecord.h"
#include "mgmt/operations/CommandOperation.h"

namespace Tavo {

namespace {

void log(const char* text, int value) {
    dbg::info(0) << text << value << std::endl;
}

}  // namespace

EventStatus Tavo_Operations::setFanBlowout(const char* signature, bool isOn) {
    return guardOperation(signature, [&](EventStatus& status) {
        bool isAPML = false;
        isAPML_Supported(isAPML);
        if (isAPML)
            status = commandFactory->createSetAPML_RegistersCommand(isOn)->execute();
        else
            status = commandFactory->createSetPWM_RegistersCommand(isOn)->execute();
    });
}

EventStatus Tavo_Operations::enableFanBlowout() {
    return setFanBlowout("virtual EventStatus Tavo::Tavo_Operations::enableFanBlowout()", true);
}

EventStatus Tavo_Operations::disableFanBlowout() {
    return setFanBlowout("virtual EventStatus Tavo::Tavo_Operations::disableFanBlowout()", false);
}

/// Boards differ in which bit belongs to which fan. Exceptions pass.
EventStatus Tavo_Operations::readFanPerformanceMode(UINT8 bit, bool hasUpperByte, bool& performanceMode) {
    const FanPerformanceModeSettings& settings = *fanPerformanceModeSettings;
    log("Fan Performance Mode index=", bit);
    log("Fan Performance Mode offset=", settings.offset);
    log("Fan Performance Mode lowSpeedState=", settings.lowSpeedState);
    if (!settings.enabled) {
        dbg::info(0) << "Fan Performance Mode is disabled" << std::endl;
        return Evt::fanPerformanceModeIsDisabled;
    }
    UINT16 offset = settings.offset;
    if (hasUpperByte && bit > 7) {
        offset = settings.upperOffset;
        bit = static_cast<UINT8>(bit - 8);
    }
    const auto command =
        commandFactory->createIOBitsAccessCommand(SMIF::IOBITSACCESS_READ_CPLD_COMMAND, offset, 0);
    EventStatus status;
    if (!executeCommand(*command, status) || command->getStatus() != 0) return status;
    const UINT8 fans = command->getIOBitsValue();
    log("Fan ID value: ", fans);
    const bool isSet = bit < 8 && (fans >> bit & 1);
    performanceMode = isSet != settings.lowSpeedState;
    return status;
}

EventStatus Tavo_Operations::getFanPerformanceMode(UINT8 fanNumber, bool& performanceMode) {
    return readFanPerformanceMode(static_cast<UINT8>(fanNumber - 1), true, performanceMode);
}

EventStatus Tavo_Operations::getQuennetGenPlusFanPerformanceMode(UINT8 fanNumber, bool& performanceMode) {
    constexpr UINT8 BITS[] = {0, 0, 2, 3, 4, 6, 7};
    return readFanPerformanceMode(fanNumber < std::size(BITS) ? BITS[fanNumber] : fanNumber, false,
                                  performanceMode);
}

EventStatus Tavo_Operations::getDovraVelk11FanPerformanceMode(UINT8 fanNumber, bool& performanceMode) {
    const UINT8 bit = fanNumber == 6 ? 6 : static_cast<UINT8>(fanNumber - 1);
    return readFanPerformanceMode(bit, false, performanceMode);
}

EventStatus Tavo_Operations::isOptionalManagementCardInstalled(std::string& installed) {
    installed = "No";
    return guardOperation(
        "virtual EventStatus Tavo::Tavo_Operations::isOptionalManagementCardInstalled(std::__cxx11::string&)",
        [&](EventStatus& status) {
            UINT8 identification = 0;
            status = readMEMID_ByteAt(6, identification);
            if (!status.hasFailureEvents() && (identification & 0x10)) installed = "Yes";
        });
}

EventStatus Tavo_Operations::getFanStatusBits(UINT16& statusBits) {
    constexpr char SIGNATURE[] = "virtual EventStatus Tavo::Tavo_Operations::getFanStatusBits(UINT16&)";
    return guardOperation(SIGNATURE, [&](EventStatus& status) {
        const auto readHalf = [&](UINT32 index, unsigned int shift) {
            const auto command =
                commandFactory->createIOBitsAccessCommand(SMIF::IOBITSACCESS_READ_GPI_COMMAND, index, 0);
            logRunning(SIGNATURE);
            if (!executeCommand(*command, status)) return false;
            if (command->getStatus() != 0) return true;
            const UINT8 half = command->getIOBitsValue();
            dbg::info(0) << SIGNATURE << "Result: " << half << std::endl;
            statusBits = static_cast<UINT16>((statusBits & ~(0xFF << shift)) | half << shift);
            return true;
        };
        if (readHalf(SMIF::IOBITSACCESS_GPI_FAN_HIGH_OFFSET, 8))
            readHalf(SMIF::IOBITSACCESS_GPI_FAN_LOW_OFFSET, 0);
    });
}

EventStatus Tavo_Operations::getFanStatus(const std::string& fanName, bool& isGood) {
    constexpr char SIGNATURE[] =
        "virtual EventStatus Tavo::Tavo_Operations::getFanStatus(const string&, bool&)";
    return guardOperation(SIGNATURE, [&](EventStatus& status) {
        IPMI::SensorDeviceRecords fans;
        const boost::shared_ptr<System> system = findSystem();
        status = system ? system->getFanSensorDeviceRecords(fans) : EventStatus(Evt::risInterfaceException);
        if (!status.hasFailureEvents()) {
            dbg::info(0) << SIGNATURE << " Using RIS getFanSensorDeviceRecords." << std::endl;
            for (const IPMI::SensorDeviceRecord& fan : fans) {
                dbg::info(0) << "sensorID_String = " << fan.sensorID_String << std::endl;
                if (fan.sensorID_String != fanName) continue;
                log("sensorState0(present) = ", fan.atOrBelowLowerNonCritical);
                if (!fan.atOrBelowLowerNonCritical) return;
                log("sensorState1(health) = ", fan.atOrBelowLowerCritical);
                isGood = fan.atOrBelowLowerCritical;
                return;
            }
            return;
        }
        dbg::info(0) << SIGNATURE << " Fallback to QAVEX." << std::endl;
        const auto command = commandFactory->createGetEmbeddedHealthCommand();
        if (!executeCommand(*command, status)) return;
        Fan fan;
        if (command->getFan(fanName, fan))
            isGood = Utility::findStringCaseInsensitive(fan.status, "Ok") != std::string::npos;
    });
}

}  // namespace Tavo
