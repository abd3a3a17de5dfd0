// Makes the reply of `runTest`.
#pragma once

#include <boost/noncopyable.hpp>

#include <string>

#include "events/EventStatus.h"
#include "tc/EventXMLifier.h"
#include "xml/XML_Element.h"

class TestResultXMLifier : boost::noncopyable {
public:
    virtual ~TestResultXMLifier() {}
    /// The delay is in milliseconds; an empty location is left out.
    virtual XML_ElementPtr createTestResultXML(const std::string& currentState, const std::string& testTime,
                                               const int& delayTime, const EventStatus& events,
                                               const std::string& deviceLocation) const = 0;
};

class CorvaneTC_TestResultXMLifier : public TestResultXMLifier {
public:
    explicit CorvaneTC_TestResultXMLifier(const EventXMLifier& eventXMLifier)
        : eventXMLifier(eventXMLifier) {}
    XML_ElementPtr createTestResultXML(const std::string& currentState, const std::string& testTime,
                                       const int& delayTime, const EventStatus& events,
                                       const std::string& deviceLocation) const override;

private:
    const EventXMLifier& eventXMLifier;
};
