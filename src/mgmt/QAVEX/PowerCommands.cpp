/*
 * Extracts watts, the power saver setting and a firmware version from the replies to power
 * scripts. What readReply() stores, the getters hand out later; those that call checkAccess() rely
 * on valid, which is set once the reply has been understood. Problems go into the status as
 * events, and a failure ends the reading. The three commands for a single number share
 * ReadWattsCommand and differ in their path and in the form they accept.
 */
#include "mgmt/QAVEX/PowerCommands.h"

#include "events/Evt.h"
#include "foundation/Debugger.h"
#include "mgmt/QAVEX/CommandUtility.h"
#include "xml/XPath.h"

namespace Tavo::QAVEX {

using namespace CommandUtility;

// Doesn't set valid, and the getters of the readings don't ask for it: they give 0 until a number
// has been read.
void GetPowerReadingsCommand::readReply(const XML_ElementPtr& reply, EventStatus& status) {
    const struct {
        const char* path;
        UINT32& reading;
    } readings[] = {
        {"GET_POWER_READINGS/PRESENT_POWER_READING/@VALUE", presentPowerReading},
        {"GET_POWER_READINGS/MAXIMUM_POWER_READING/@VALUE", maxPowerReading},
        {"GET_POWER_READINGS/MINIMUM_POWER_READING/@VALUE", minPowerReading},
    };
    for (const auto& [path, reading] : readings) {
        status.append(safelyExtractValue(reply, path, reading));
        // Readings before the failure keep their new numbers, those after it their old ones. If
        // the maximum is malformed, the present reading is new, but the minimum isn't touched.
        if (status.hasFailureEvents()) return;
    }
}

void ReadWattsCommand::readReply(const XML_ElementPtr& reply, EventStatus& status) {
    std::string text;
    status.append(safelyExtractString(reply, path, text));
    if (status.hasFailureEvents()) return;
    // In the BARE form blanks and quotes stay, so the cast below reports them as a problem.
    if (form != BARE) trim(text);
    // In the other forms "OFF" goes to the cast and fails there as no number.
    if (form == PADDED_OR_OFF && text == "OFF") {
        watts = 0;
        status.append(Evt::powerCapDisabled);
    } else {
        status.append(safelyCastStringToValue(text, watts));
    }
    // powerCapDisabled is information and no failure, so a cap that is off ends here as a valid 0.
    if (!status.hasFailureEvents()) valid = true;
}

UINT32 ReadWattsCommand::getWatts(const char* getter) const {
    checkAccess(getter);
    return watts;
}

UINT32 GetPowerRegulatorCapabilitiesCommand::getIdleMaxPowerValue() {
    return getWatts(
        "virtual UINT32 Tavo::QAVEX::GetPowerRegulatorCapabilitiesCommand::getIdleMaxPowerValue()");
}

UINT32 GetMinPowerCapCommand::getMinPowerCapValue() {
    return getWatts("virtual UINT32 Tavo::QAVEX::GetMinPowerCapCommand::getMinPowerCapValue()");
}

UINT32 GetPowerCapCommand::getPowerCapValue() {
    return getWatts("virtual UINT32 Tavo::QAVEX::GetPowerCapCommand::getPowerCapValue()");
}

void GetHostPowerSaverCommand::readReply(const XML_ElementPtr& reply, EventStatus& status) {
    static const struct {
        const char* word;
        ProcessorPowerRegulatorSetting setting;
    } SETTINGS[] = {{"OFF", OSControl}, {"MIN", Min}, {"AUTO", Dynamic}, {"MAX", Max}};

    std::string text;
    status.append(safelyExtractString(reply, "GET_HOST_POWER_SAVER/@HOST_POWER_SAVER", text));
    if (status.hasFailureEvents()) return;
    trim(text);
    dbg::info(0) << "virtual EventStatus Tavo::QAVEX::GetHostPowerSaverCommand::execute()"
                 << ", hostPowerSaverString=\"" << text << "\"" << std::endl;
    // An unknown word is no failure: the command succeeds with NoSetting.
    // ProcessorPowerRegulatorSettingSetAndRestore takes that for an unknown original and writes
    // nothing.
    setting = NoSetting;
    for (const auto& known : SETTINGS)
        if (text == known.word) setting = known.setting;
    valid = true;
}

ProcessorPowerRegulatorSetting GetHostPowerSaverCommand::getProcessorPowerRegulatorSetting() {
    checkAccess(
        "virtual Tavo::ProcessorPowerRegulatorSetting "
        "Tavo::QAVEX::GetHostPowerSaverCommand::getProcessorPowerRegulatorSetting()");
    return setting;
}

void GetHostPWRMicroVerCommand::readReply(const XML_ElementPtr& reply, EventStatus&) {
    const XML_ElementPtr answer = Utility::XML::findChild(*reply, "GET_HOST_PWR_MICRO_VER");
    // The element may be absent, so it is checked before the lookup; a missing version is no
    // failure either.
    const std::string found = answer ? getNodeValue(answer, "PWR_MICRO/@VERSION") : "";
    if (!found.empty()) version = found;
    valid = true;
}

bool GetHostPWRMicroVerCommand::getVersion(std::string& version) {
    checkAccess("virtual bool Tavo::QAVEX::GetHostPWRMicroVerCommand::getVersion(string&)");
    // Assigned in either case, so a false result leaves the caller with an empty text.
    version = this->version;
    return !version.empty();
}

}  // namespace Tavo::QAVEX
