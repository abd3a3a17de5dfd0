#include "xml/XML_ElementStub.h"

#include <boost/make_shared.hpp>

#include <utility>

#include "xml/XML_TextNormalizer.h"

namespace {

constexpr UINT64 INDENTATION_SPACES_PER_LEVEL = 2;

std::string indentation(UINT64 level) {
    return std::string(INDENTATION_SPACES_PER_LEVEL * level, ' ');
}

}  // namespace

XML_ElementStub::~XML_ElementStub() {
    // Takes the tree apart without recursion and without memory. What somebody else still holds stays whole.
    boost::shared_ptr<XML_ElementStub> doomed;
    const auto doom = [&doomed](Children& children) {
        for (boost::shared_ptr<XML_ElementStub>& child : children) {
            if (child.use_count() != 1) continue;
            child->nextDoomed = std::move(doomed);
            doomed = std::move(child);
        }
        children.clear();
    };
    doom(childElements);
    while (doomed) {
        const boost::shared_ptr<XML_ElementStub> element = std::move(doomed);
        doomed = std::move(element->nextDoomed);
        doom(element->childElements);
    }
}

std::vector<XML_ElementPtr> XML_ElementStub::getChildElements() const {
    return {childElements.begin(), childElements.end()};
}

void XML_ElementStub::setAttribute(const std::string& name, const std::string& value) {
    attributes.insert(XML_Attribute(name, value));
}

XML_ElementPtr XML_ElementStub::addChildElement(const std::string& tagName) {
    childElements.push_back(boost::make_shared<XML_ElementStub>(tagName));
    return childElements.back();
}

bool XML_ElementStub::writeHead(std::ostream& out) const {
    out << '<' << tagName;
    for (const XML_Attribute& attribute : attributes) out << ' ' << attribute;
    if (textContent.empty() && childElements.empty()) {
        out << "/>" << std::endl;
        return false;
    }
    out << '>' << XML_TextNormalizer::normalizeOutputText(textContent, XML_TextNormalizer::ELEMENT_TEXT);
    if (childElements.empty()) out << "</" << tagName << '>' << std::endl;
    return !childElements.empty();
}

std::ostream& XML_ElementStub::writeToStreamWithIndentation(std::ostream& out, UINT64 level) const {
    struct OpenElement {
        const XML_ElementStub* element;
        Children::const_iterator nextChild;
    };
    std::vector<OpenElement> open;

    const auto write = [&](const XML_ElementStub& element) {
        if (element.writeHead(out)) open.push_back({&element, element.childElements.begin()});
    };
    out << indentation(level);
    write(*this);
    while (!open.empty()) {
        auto& [element, nextChild] = open.back();
        if (nextChild == element->childElements.end()) {
            out << indentation(level + open.size() - 1) << "</" << element->tagName << '>' << std::endl;
            open.pop_back();
            continue;
        }
        // After a text the first child stands on the same line.
        if (nextChild == element->childElements.begin() && element->textContent.empty()) out << std::endl;
        if (nextChild != element->childElements.begin() || element->textContent.empty())
            out << indentation(level + open.size());
        write(**nextChild++);
    }
    return out;
}
