// What server this is, and the library's resources for the server as a whole.
#include "events/Evt.h"
#include "mgmt/RIS/Diagnostics.h"
#include "mgmt/RIS/LedSystemManager.h"
#include "mgmt/RIS/RISManager.h"
#include "mgmt/RIS/System.h"
#include "mgmt/operations/CommandOperation.h"

namespace Tavo {

namespace {

void setBits(UINT8& byte, UINT8 mask, bool toOne) {
    byte = static_cast<UINT8>(toOne ? byte | mask : byte & ~mask);
}

}  // namespace

EventStatus Tavo_Operations::getTAVO_InnovationEngine(std::string& version) {
    constexpr char SIGNATURE[] =
        "virtual EventStatus Tavo::Tavo_Operations::getTAVO_InnovationEngine(std::__cxx11::string&)";
    return guardOperation(SIGNATURE, [&](EventStatus& status) {
        dbg::info(0) << SIGNATURE << std::endl;
        const boost::shared_ptr<System> system = findSystem();
        std::string text;
        if (system) status.append(system->getInnovationEngineVersion(text));
        if (!text.empty())
            version = text;
        else if (!status.hasFailureEvents())
            status.append(Evt::risInterfaceException);
    });
}

EventStatus Tavo_Operations::getServerModel(std::string& model) {
    constexpr char SIGNATURE[] =
        "virtual EventStatus Tavo::Tavo_Operations::getServerModel(std::__cxx11::string&)";
    return guardOperation(SIGNATURE, [&](EventStatus& status) {
        dbg::info(0) << SIGNATURE << std::endl;
        const boost::shared_ptr<System> system = findSystem();
        if (!system) {
            status.append(Evt::risInterfaceException);
            return;
        }
        model = system->getServerModel();
        dbg::info(0) << "Product Name: " << model << std::endl;
    });
}

EventStatus Tavo_Operations::getIntrusionSensorState(std::string& state) {
    constexpr char SIGNATURE[] =
        "virtual EventStatus Tavo::Tavo_Operations::getIntrusionSensorState(std::__cxx11::string&)";
    return guardOperation(SIGNATURE, [&](EventStatus& status) {
        dbg::info(0) << SIGNATURE << std::endl;
        const boost::shared_ptr<System> system = findSystem();
        status.append(system ? system->getIntrusionSensor(state) : EventStatus(Evt::risInterfaceException));
    });
}

bool Tavo_Operations::isPlatform(const char* const (&names)[2], const char* const (&logTexts)[4],
                                 Tavo_Version wanted) {
    std::string model;
    const EventStatus modelStatus = getServerModel(model);
    const bool first = model.find(names[0]) != std::string::npos;
    const bool second = model.find(names[1]) != std::string::npos;
    dbg::info(0) << logTexts[0] << first << std::endl;
    dbg::info(0) << logTexts[1] << second << std::endl;
    dbg::info(0) << logTexts[2] << (first || second) << std::endl;
    if (!modelStatus.hasFailureEvents() && (first || second)) return true;

    Tavo_Version version = TAVO_UNKNOWN;
    const EventStatus versionStatus = getTavo_Type_SMIF(version);
    dbg::info(0) << "tavoVersion: " << int(version) << std::endl;
    dbg::info(0) << logTexts[3] << (version == wanted) << std::endl;
    return !versionStatus.hasFailureEvents() && version == wanted;
}

bool Tavo_Operations::isVelk10Platform() {
    return isPlatform({"Velk10", "Velk10 Plus"},
                      {"isVelk10: ", "isVelk10Plus: ", "isVelk10OrVelk10Plus: ", "isTavo5: "}, TAVO_5);
}

bool Tavo_Operations::isVelk11Platform() {
    return isPlatform({"Velk11", "Oskana"}, {"isVelk11: ", "isOskana: ", "isVelk11OrOskana: ", "isTavo6: "},
                      TAVO_6);
}

EventStatus Tavo_Operations::commitAllRISData(bool& wasCommitted) {
    return guardOperation("virtual EventStatus Tavo::Tavo_Operations::commitAllRISData(bool&)",
                          [&](EventStatus&) { wasCommitted = risManager && risManager->commitAllData(); });
}

boost::shared_ptr<LedSystemManager> Tavo_Operations::getTavoLedManagerRISResource() {
    const boost::shared_ptr<System> system = findSystem();
    return system ? system->getLedSystemManager() : nullptr;
}

EventStatus Tavo_Operations::getUuid(std::string& uuid) {
    constexpr char SIGNATURE[] = "virtual EventStatus Tavo::Tavo_Operations::getUuid(std::__cxx11::string&)";
    return guardOperation(SIGNATURE, [&](EventStatus& status) {
        const boost::shared_ptr<System> system = findSystem();
        if (!system) {
            status.append(Evt::risInterfaceException);
            return;
        }
        uuid = system->getUuid();
        dbg::info(0) << SIGNATURE << " uuid = " << uuid << std::endl;
    });
}

EventStatus Tavo_Operations::setHealthLedState(UINT8 state,
                                               powercooling::InternalHealthLED_DeviceRecord led) {
    constexpr char SIGNATURE[] =
        "virtual EventStatus Tavo::Tavo_Operations::setHealthLedState(UINT8, "
        "powercooling::InternalHealthLED_DeviceRecord)";
    enum { CRITICAL, CAUTION, NORMAL };
    constexpr const char* STATES[] = {"Critical", "Caution", "Normal"};
    return guardOperation(SIGNATURE, [&](EventStatus& status) {
        dbg::info(0) << SIGNATURE << std::endl;
        const boost::shared_ptr<System> system = findSystem();
        const boost::shared_ptr<Diagnostics> diagnostics = system ? system->getDiagnostics() : nullptr;
        if (diagnostics && diagnostics->setHealthLedState(state <= NORMAL ? STATES[state] : "Unknown")) {
            dbg::info(0) << SIGNATURE << " RIS setHealthLedState successful.  " << std::endl;
            return;
        }
        dbg::info(0) << SIGNATURE << " Falling back to SMIF  " << std::endl;

        UINT8 outputs = 0;
        bool wasRead = false;
        status.append(readOutputs(led.gpoIndex, outputs, wasRead));
        // Bits that nobody has read would be written to live outputs.
        if (!wasRead) {
            if (!status.hasFailureEvents()) status.append(Evt::smifErrorWithRequestedOperation);
            return;
        }
        // The critical indication comes first when it is shown, and last when it is cleared.
        if (state == CRITICAL) setBits(outputs, led.criticalMask, led.criticalActiveHigh);
        if (state <= NORMAL) setBits(outputs, led.cautionMask, led.cautionActiveHigh == (state == CAUTION));
        if (state == CAUTION || state == NORMAL) setBits(outputs, led.criticalMask, !led.criticalActiveHigh);
        status.append(writeGPO_ByteAt(led.gpoIndex, outputs));
    });
}

}  // namespace Tavo
