/*
 * Turns the health reply into lists of fans and power supplies and answers questions from these
 * lists. The work is split in time: readReply() fills the lists and sets valid, and the getters
 * call checkAccess() before they look at them, so a command must have been executed first. Lookups
 * by label share findByLabel(), which hands out a copy. A question about something that isn't in
 * the lists is answered with false, not with an event.
 */
#include "mgmt/QAVEX/GetEmbeddedHealthCommand.h"

#include <boost/algorithm/string/predicate.hpp>

#include <algorithm>

#include "foundation/Debugger.h"
#include "foundation/Utility.h"
#include "mgmt/QAVEX/CommandUtility.h"
#include "xml/XPath.h"

namespace Tavo::QAVEX {
namespace {

using CommandUtility::getNodeValue;
using Utility::XML::findMatchingElements;

/// Copies the first record of that label.
template <typename Record>
bool findByLabel(const std::vector<Record>& records, const std::string& label, Record& result) {
    // Labels must match exactly, case included: "fan 1" doesn't find "Fan 1".
    const auto found = std::find_if(records.begin(), records.end(),
                                    [&](const Record& record) { return record.label == label; });
    if (found == records.end()) return false;
    result = *found;
    return true;
}

}  // namespace

void GetEmbeddedHealthCommand::readReply(const XML_ElementPtr& reply, EventStatus&) {
    // A value that the reply lacks becomes an empty text in the record, since getNodeValue reports
    // nothing.
    for (const XML_ElementPtr& fan : findMatchingElements(reply, "GET_EMBEDDED_HEALTH_DATA/FANS/FAN"))
        fans.emplace_back(getNodeValue(fan, "LABEL/@VALUE"), getNodeValue(fan, "ZONE/@VALUE"),
                          getNodeValue(fan, "STATUS/@VALUE"), getNodeValue(fan, "SPEED/@VALUE"));

    const auto supplies = findMatchingElements(reply, "GET_EMBEDDED_HEALTH_DATA/POWER_SUPPLIES/SUPPLY");
    dbg::info(0) << "# of PS: " << supplies.size() << std::endl;
    // The mode stands in the summary, not with the single supply, so it is read first and then
    // given to each supply. It stays empty without a summary; of several summaries the last one
    // counts.
    std::string highEfficiencyMode;
    for (const XML_ElementPtr& summary :
         findMatchingElements(reply, "GET_EMBEDDED_HEALTH_DATA/POWER_SUPPLIES/POWER_SUPPLY_SUMMARY"))
        highEfficiencyMode = getNodeValue(summary, "HIGH_EFFICIENCY_MODE/@VALUE");
    // "YES" is recognized in any case, such as "Yes". A supply whose PRESENT is missing is still
    // listed, but as not present.
    for (const XML_ElementPtr& supply : supplies)
        powerSupplies.emplace_back(getNodeValue(supply, "LABEL/@VALUE"),
                                   boost::iequals(getNodeValue(supply, "PRESENT/@VALUE"), "YES"),
                                   getNodeValue(supply, "STATUS/@VALUE"),
                                   getNodeValue(supply, "CAPACITY/@VALUE"), highEfficiencyMode);
    // Set even when the reply lists no fan and no supply: the getters then answer false instead of
    // throwing.
    valid = true;
}

bool GetEmbeddedHealthCommand::isFanElementsDetected() {
    checkAccess("virtual bool Tavo::QAVEX::GetEmbeddedHealthCommand::isFanElementsDetected()");
    return !fans.empty();
}

bool GetEmbeddedHealthCommand::isSupplyElementsDetected() {
    checkAccess("virtual bool Tavo::QAVEX::GetEmbeddedHealthCommand::isSupplyElementsDetected()");
    return !powerSupplies.empty();
}

bool GetEmbeddedHealthCommand::getFan(const std::string& label, Fan& fan) {
    checkAccess("virtual bool Tavo::QAVEX::GetEmbeddedHealthCommand::getFan(const string&, Tavo::Fan&)");
    return findByLabel(fans, label, fan);
}

bool GetEmbeddedHealthCommand::getPowerSupply(const std::string& label,
                                              powercooling::PowerSupply& powerSupply) {
    checkAccess(
        "virtual bool Tavo::QAVEX::GetEmbeddedHealthCommand::getPowerSupply(const string&, "
        "powercooling::PowerSupply&)");
    return findByLabel(powerSupplies, label, powerSupply);
}

bool GetEmbeddedHealthCommand::getPowerSupplies(powercooling::PowerSupplies& powerSupplies) {
    checkAccess(
        "virtual bool Tavo::QAVEX::GetEmbeddedHealthCommand::getPowerSupplies(powercooling::PowerSupplies&)");
    // The parameter hides the member of the same name, so this-> is needed to reach the list.
    // Returning early keeps the caller's list as it was.
    if (this->powerSupplies.empty()) return false;
    powerSupplies = this->powerSupplies;
    return true;
}

bool GetEmbeddedHealthCommand::isFanStatusOK(UINT8 fanNumber) {
    checkAccess("virtual bool Tavo::QAVEX::GetEmbeddedHealthCommand::isFanStatusOK(UINT8)");
    const std::string single = Utility::formatText("Fan %1%", fanNumber);
    const std::string block = Utility::formatText("Fan Block %1%", fanNumber);
    // The first fan in the order of the reply that has either label decides; a later one isn't
    // looked at.
    const auto fan = std::find_if(fans.begin(), fans.end(), [&](const Fan& candidate) {
        return candidate.label == single || candidate.label == block;
    });
    // The end must be ruled out before the status is read. Case doesn't matter, so "OK" passes
    // like "Ok".
    return fan != fans.end() && Utility::findStringCaseInsensitive(fan->status, "Ok") != std::string::npos;
}

}  // namespace Tavo::QAVEX
