// Makes the element by which a reply tells a failure of the command itself.
#pragma once

#include <boost/noncopyable.hpp>

#include <string>

#include "xml/XML_Element.h"

/// `functionName` caught the failure, `origin` raised it.
class CorvaneTC_ExceptionReportHelper : boost::noncopyable {
public:
    virtual ~CorvaneTC_ExceptionReportHelper() {}
    /// Adds an error to a reply under construction.
    virtual void appendException(const std::string& functionName, const std::string& origin,
                                 const std::string& message, XML_ElementPtr parent);
    /// An error that is the whole reply.
    virtual XML_ElementPtr generateExceptionReport(const std::string& functionName, const std::string& origin,
                                                   const std::string& message);
};
