#include "tc/CorvaneTC_ExceptionReportHelper.h"

#include <boost/make_shared.hpp>

#include "foundation/Debugger.h"
#include "xml/XML_ElementStub.h"

namespace {

constexpr char FAILURE_EVENT_TAG[] = "error";
constexpr char EVENT_TITLE_ATTR[] = "caption";
constexpr char DEFECT_CODE_ATTR[] = "errorCode";

void describe(XML_Element& error, const std::string& functionName, const std::string& origin,
              const std::string& message, const std::string& errorCode) {
    const std::string caption = functionName + ": caught exception from " + origin;
    dbg::info(0) << caption << ": " << message << std::endl;
    error.setAttribute(EVENT_TITLE_ATTR, caption);
    error.addTextContent(message);
    error.setAttribute(DEFECT_CODE_ATTR, errorCode);
}

}  // namespace

void CorvaneTC_ExceptionReportHelper::appendException(const std::string& functionName,
                                                      const std::string& origin, const std::string& message,
                                                      XML_ElementPtr parent) {
    describe(*parent->addChildElement(FAILURE_EVENT_TAG), functionName, origin, message, "FAIL002");
}

XML_ElementPtr CorvaneTC_ExceptionReportHelper::generateExceptionReport(const std::string& functionName,
                                                                        const std::string& origin,
                                                                        const std::string& message) {
    const XML_ElementPtr error = boost::make_shared<XML_ElementStub>(FAILURE_EVENT_TAG);
    describe(*error, functionName, origin, message, "FAIL001");
    return error;
}
