#include "tc/TestResultXMLifier.h"

#include <boost/make_shared.hpp>

#include "xml/XML_ElementStub.h"

XML_ElementPtr CorvaneTC_TestResultXMLifier::createTestResultXML(const std::string& currentState,
                                                                 const std::string& testTime,
                                                                 const int& delayTime,
                                                                 const EventStatus& events,
                                                                 const std::string& deviceLocation) const {
    const XML_ElementPtr result = boost::make_shared<XML_ElementStub>("testResult");
    result->setAttribute("currentState", currentState);
    result->setAttribute("testTime", testTime);
    result->setAttribute("testDelayTime", std::to_string(delayTime));
    if (!deviceLocation.empty()) result->setAttribute("deviceLocation", deviceLocation);
    for (const Event& event : events) eventXMLifier.appendEvent(event, result);
    return result;
}
