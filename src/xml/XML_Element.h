// An element of an XML tree: a tag name, attributes, one text, and child elements.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include <ostream>
#include <string>
#include <vector>

#include "xml/XML_Attributes.h"

class XML_Element;
typedef boost::shared_ptr<XML_Element> XML_ElementPtr;

/// The getters return copies: call them once for a loop.
class XML_Element : boost::noncopyable {
public:
    virtual ~XML_Element() {}

    virtual std::string getTagName() const = 0;
    virtual std::string getTextContent() const = 0;
    virtual XML_Attributes getAttributes() const = 0;
    virtual std::vector<XML_ElementPtr> getChildElements() const = 0;

    virtual void setAttribute(const std::string& name, const std::string& value) = 0;
    /// Returns the new, empty child.
    virtual XML_ElementPtr addChildElement(const std::string& tagName) = 0;
    /// Appends to the one text of the element.
    virtual void addTextContent(const std::string& text) = 0;

    /// The element with all below it, indented, one element a line.
    virtual std::ostream& writeToStream(std::ostream& out) const = 0;
};

inline std::ostream& operator<<(std::ostream& out, const XML_Element& element) {
    return element.writeToStream(out);
}
