// Finds elements and values below an element by a path such as "SYSTEM[@key='E4']/APPARATUS/@name".
//
// A step is a tag name, an attribute ("@name", last step only) or "..". Predicates: [operand = 'literal'],
// [operand != 'literal'] and [contains(operand, 'literal')], where the operand is an attribute or a child and
// must exist. A malformed step matches nothing. Literals can't hold "/" or "]".
#pragma once

#include <string>
#include <vector>

#include "foundation/Optional.h"
#include "xml/XML_Element.h"

namespace Utility::XML {

// Both throw err::SoftwareInvalidArgument for an empty step at the end where they begin: the first step of
// findMatchingElements, the last of findMatchingNodeValue.

std::vector<XML_ElementPtr> findMatchingElements(const XML_ElementPtr& element,
                                                 const std::string& expression);
/// The value of the first attribute or the text of the first element that matches.
Optional<std::string> findMatchingNodeValue(const XML_ElementPtr& element, const std::string& expression);

/// The first child of that tag name, null without one.
XML_ElementPtr findChild(const XML_Element& element, const std::string& tagName);

/// For Utility::filterContainer.
class MatchesTagName {
public:
    explicit MatchesTagName(const std::string& name) : name(name) {}
    bool operator()(const XML_ElementPtr& element) const { return element->getTagName() == name; }

private:
    std::string name;
};

}  // namespace Utility::XML
