/*
 * Turns the entries of the event log into Event records, in the order of the reply. Texts are
 * taken over trimmed, while class and code are changed from hexadecimal to decimal on the way.
 * After execute(), getEvents() hands out a copy of the list.
 */
#include "mgmt/QAVEX/GetOMBERLogCommand.h"

#include <boost/numeric/conversion/cast.hpp>

#include "foundation/Debugger.h"
#include "foundation/Utility.h"
#include "mgmt/QAVEX/CommandUtility.h"
#include "xml/XPath.h"

namespace Tavo::QAVEX {
namespace {

/// "0xA1": "161".
std::string hexadecimalToDecimal(const std::string& text) {
    // The cast throws instead of cutting off: "0xFFFF" gives "65535", but "0x10000" is refused.
    return Utility::stringify(boost::numeric_cast<UINT16>(Utility::hexStringToInt(text)));
}

}  // namespace

EventStatus GetOMBERLogCommand::execute() {
    dbg::info(0) << "Getting OMBER Log Command" << std::endl;
    return ScriptCommand::execute();
}

void GetOMBERLogCommand::readReply(const XML_ElementPtr& reply, EventStatus&) {
    const auto entries = Utility::XML::findMatchingElements(reply, "EVENT_LOG/EVENT");
    if (!entries.empty()) dbg::info(0) << "Parsing Event XML in GetOMBERLogCommand" << std::endl;
    for (const XML_ElementPtr& entry : entries) {
        dbg::info(0) << "Reading Event XML in GetOMBERLogCommand" << std::endl;
        const auto read = [&](const char* path) { return CommandUtility::getNodeValue(entry, path); };
        events.emplace_back(read("@SEVERITY"), read("@CLASS"), read("@INITIAL_UPDATE"), read("@LAST_UPDATE"),
                            read("@DESCRIPTION"), hexadecimalToDecimal(read("@EVENT_CLASS")),
                            hexadecimalToDecimal(read("@EVENT_CODE")), read("@COUNT"));
    }
    // Reached for an empty log too, so that isEventElementDetected() can answer false. An entry
    // that throws keeps this line from running.
    valid = true;
}

bool GetOMBERLogCommand::isEventElementDetected() {
    checkAccess("virtual bool Tavo::QAVEX::GetOMBERLogCommand::isEventElementDetected()");
    return !events.empty();
}

}  // namespace Tavo::QAVEX
