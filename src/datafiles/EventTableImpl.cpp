#include "datafiles/EventTableImpl.h"

#include <stdexcept>

#include "datafiles/DecimalNumber.h"
#include "events/Msg.h"
#include "foundation/Utility.h"
#include "xml/XML_ParserStub.h"
#include "xml/XPath.h"

namespace {

[[noreturn]] void refuse(const std::string& function, const std::string& reason) {
    throw std::invalid_argument("EventTableImpl::" + function + ": " + reason);
}

EventCategory parseCategory(const std::string& text) {
    if (text == "failure") return FAILURE;
    if (text == "warning") return WARNING;
    if (text == "information") return INFORMATION;
    refuse("handleEventXML_Element", "Invalid 'category' attribute: '" + text + "'");
}

UINT64 parseKey(const XML_Attributes& attributes, const std::string& name) {
    const std::string text = attributes[name];
    if (!isDecimalNumber(text))
        refuse("handleEventXML_Element", "Invalid '" + name + "' attribute: '" + text + "'");
    return parseDecimalNumber<UINT64>(text);
}

/// The defect code and the message key of the repair, 0 when the text is empty. Information has neither.
std::pair<std::string, UINT64> parseChildren(const XML_Element& element, const EventKey& key) {
    static const char FUNCTION[] = "handleEventChildrenXML_Elements";
    const std::string withKey = " with key '" + std::to_string(key.getValue()) + "' ";
    const XML_ElementPtr errorCode = Utility::XML::findChild(element, "errorCode");
    const XML_ElementPtr repair = Utility::XML::findChild(element, "repair");

    if (key.getCategory() == INFORMATION) {
        const char* const surplus = errorCode ? "an 'errorCode'" : repair ? "a 'repair'" : nullptr;
        if (surplus)
            refuse(FUNCTION, "Non-failure / Non-warning Event" + withKey + "has " + surplus +
                                 " element, but should not");
        return {};
    }
    if (!errorCode) refuse(FUNCTION, "Failure Event" + withKey + "is missing the 'errorCode' element");
    if (!repair) refuse(FUNCTION, "Failure Event" + withKey + "is missing the 'repair' element");

    const std::string code = errorCode->getTextContent();
    if (!code.starts_with(key.getCategory() == WARNING ? 'W' : 'F') || !isDecimalNumber(code.substr(1)))
        refuse(FUNCTION, "Failure event" + withKey + "has invalid 'errorCode' element: '" + code + "'");
    const std::string repairKey = repair->getTextContent();
    if (repairKey.empty()) return {code, 0};
    if (!isDecimalNumber(repairKey))
        refuse(FUNCTION, "Failure event" + withKey + "has invalid 'repair' element: '" + repairKey + "'");
    return {code, parseDecimalNumber<UINT64>(repairKey)};
}

void requireFailureOrWarning(const Event& event, const char* function, const char* reason) {
    if (event.getCategory() != FAILURE && event.getCategory() != WARNING) refuse(function, reason);
}

}  // namespace

EventTableImpl::EventTableImpl(TextFileAccessor& file, UINT32 expectedChecksum) {
    const std::string text = file.readContents();
    const XML_ElementPtr root =
        XML_ParserStub().parseContents(text, file.getFilename(), XML_Parser::REJECT_EMPTY_FILE);
    const UINT32 checksum = Utility::checksum(text);
    if (checksum != expectedChecksum)
        refuse("initialize", "Incorrect checksum from " + file.getFilename() +
                                 ", actual: " + std::to_string(checksum) +
                                 ", expected: " + std::to_string(expectedChecksum));
    if (root->getTagName() != "events")
        refuse("initialize", "Incorrect tagname in " + file.getFilename() + ", actual: '" +
                                 root->getTagName() + "', expected: 'events'");

    for (const XML_ElementPtr& element : root->getChildElements()) {
        if (element->getTagName() != "evt") continue;
        const XML_Attributes attributes = element->getAttributes();
        const UINT64 id = parseKey(attributes, "id");
        const UINT64 titleKey = parseKey(attributes, "title");
        const EventKey key(id, parseCategory(attributes["category"]));
        const auto [errorCode, repairKey] = parseChildren(*element, key);
        events[key] = {titleKey, repairKey, errorCode};
    }
}

const EventTableImpl::EventInfo* EventTableImpl::find(const Event& event) const {
    const auto entry = events.find(event.getKey());
    return entry == events.end() ? nullptr : &entry->second;
}

UserMessage EventTableImpl::getTitle(const Event& event) const {
    const EventInfo* const info = find(event);
    if (!info || info->titleKey == 0) return Msg::missingEventDataMessage % event.getKey().getValue();
    return UserMessage(UserMessageKey(info->titleKey));
}

Optional<UserMessage> EventTableImpl::getRecommendedRepair(const Event& event) const {
    requireFailureOrWarning(event, "getRecommendedRepair", "Event category is not 'FAILURE' or 'WARNING'");
    const EventInfo* const info = find(event);
    Optional<UserMessage> repair;
    if (!info)
        repair = Msg::missingEventDataMessage % event.getKey().getValue();
    else if (info->repairKey != 0)
        repair = UserMessage(UserMessageKey(info->repairKey));
    return repair;
}

std::string EventTableImpl::getDefectCode(const Event& event) const {
    requireFailureOrWarning(event, "getDefectCode", "event category is not 'FAILURE' or 'WARNING'");
    const EventInfo* const info = find(event);
    if (!info || info->errorCode.empty()) return "MISSING_EVENT_" + std::to_string(event.getKey().getValue());
    return info->errorCode;
}
