#include "tc/EventXMLifier.h"

#include <stdexcept>

#include "datafiles/EventTable.h"
#include "events/UserMessageStringifier.h"

namespace {

std::string getTagName(const Event& event) {
    switch (event.getCategory()) {
        case FAILURE:
            return "error";
        case WARNING:
            return "warning";
        case INFORMATION:
            return "info";
    }
    throw std::range_error("CorvaneTC_TestResultHelper::addEventToTestResult: Unknown EventCategory of " +
                           std::to_string(event.getCategory()) + " for event with key of " +
                           std::to_string(event.getKey().getValue()));
}

}  // namespace

void CorvaneTC_EventXMLifier::appendEvent(const Event& event, XML_ElementPtr parent) const {
    const XML_ElementPtr element = parent->addChildElement(getTagName(event));
    element->setAttribute("caption", stringifier.getString(eventTable.getTitle(event)));
    for (const UserMessage& detail : event.getDetails())
        element->addTextContent(stringifier.getString(detail) + "\n");
    if (event.getCategory() == INFORMATION) return;

    element->setAttribute("errorCode", eventTable.getDefectCode(event));
    const Optional<UserMessage> repair = eventTable.getRecommendedRepair(event);
    if (repair.valid())
        element->addChildElement("repairAction")->addTextContent(stringifier.getString(repair.get()));
}
