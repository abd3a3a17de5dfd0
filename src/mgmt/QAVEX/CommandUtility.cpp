/*
 * Looks up values in a reply by their path and hands them out as text or numbers, with an event
 * where something is missing or malformed. For a number, safelyExtractValue chains
 * safelyExtractString and safelyCastStringToValue and stops at the first failure. The lenient way
 * is getNodeValue, which reports nothing and can't tell a missing node from an empty one. The
 * status codes of a reply are judged separately, by handleResponseErrors.
 */
#include "mgmt/QAVEX/CommandUtility.h"

#include <boost/algorithm/string/classification.hpp>
#include <boost/algorithm/string/trim.hpp>

#include "datafiles/DecimalNumber.h"
#include "events/Evt.h"
#include "events/Msg.h"
#include "foundation/Debugger.h"
#include "xml/XPath.h"

namespace Tavo::QAVEX::CommandUtility {
namespace {

// Compared as text, so another spelling of zero, such as "0x0", counts as a problem.
const char SUCCESS[] = "0x0000";

/// The subject is a command or the path of an element.
::Event makeProblem(const XML_ElementPtr& reply, const std::string& subject) {
    dbg::err(0) << subject << " encountered a problem: \n" << reply.get() << std::endl;
    return Evt::generalQAVEX_ScriptError + (Msg::Tavo_QAVEX_Expression % subject);
}

std::string getAttribute(const XML_ElementPtr& element, const std::string& name,
                         const std::string& otherwise) {
    const XML_Attributes attributes = element->getAttributes();
    const auto found = attributes.find(name);
    return found == attributes.end() ? otherwise : found->getValue();
}

}  // namespace

EventStatus handleResponseErrors(const XML_ElementPtr& reply, const std::string& commandName) {
    EventStatus status;
    for (const char* const kind : {"RESPONSE", "COMMENT"}) {
        for (const XML_ElementPtr& answer : Utility::XML::findMatchingElements(reply, kind)) {
            // An element without a STATUS counts as a success.
            const std::string code = getAttribute(answer, "STATUS", SUCCESS);
            if (code == SUCCESS) continue;
            const std::string message = getAttribute(answer, "MESSAGE", "No error message");
            status.append(makeProblem(reply, commandName) + (Msg::Tavo_QAVEX_ErrorDetails % message % code));
            // Leaves the inner loop alone. If the RESPONSE elements have the codes 0x0000, 0x0003
            // and 0x0005, the second gives the event, the third is passed over, and the COMMENT
            // elements still get their turn.
            break;
        }
    }
    return status;
}

EventStatus safelyExtractString(const XML_ElementPtr& reply, const std::string& path, std::string& value) {
    const Optional<std::string> found = Utility::XML::findMatchingNodeValue(reply, path);
    if (!found.valid()) return makeProblem(reply, path);
    value = found.get();
    return EventStatus();
}

EventStatus safelyCastStringToValue(const std::string& text, UINT32& value) {
    try {
        // The parser throws before the assignment, so a malformed text leaves the old value in
        // place.
        value = parseDecimalNumber<UINT32>(text);
        return EventStatus();
    } catch (const boost::bad_lexical_cast&) {
        return Evt::generalQAVEX_ScriptError + (Msg::numericValueExpected % text);
    }
}

EventStatus safelyExtractValue(const XML_ElementPtr& reply, const std::string& path, UINT32& value) {
    std::string text;
    const EventStatus status = safelyExtractString(reply, path, text);
    return status.hasFailureEvents() ? status : safelyCastStringToValue(text, value);
}

void trim(std::string& text) {
    boost::trim_if(text, boost::is_any_of(" \""));
}

std::string getNodeValue(const XML_ElementPtr& element, const std::string& path) {
    // A missing node is no problem here, so callers that need the value must check for an empty
    // result themselves.
    const Optional<std::string> found = Utility::XML::findMatchingNodeValue(element, path);
    std::string value = found.valid() ? found.get() : "";
    trim(value);
    return value;
}

}  // namespace Tavo::QAVEX::CommandUtility
