// The element tree in memory.
#pragma once

#include "foundation/Types.h"
#include "xml/XML_Element.h"

/// Neither writing nor destroying a tree recurses: hostile texts nest as deep as they like.
class XML_ElementStub : public XML_Element {
public:
    explicit XML_ElementStub(const std::string& tagName) : tagName(tagName) {}
    ~XML_ElementStub() override;

    std::string getTagName() const override { return tagName; }
    std::string getTextContent() const override { return textContent; }
    XML_Attributes getAttributes() const override { return attributes; }
    std::vector<XML_ElementPtr> getChildElements() const override;

    void setAttribute(const std::string& name, const std::string& value) override;
    XML_ElementPtr addChildElement(const std::string& tagName) override;
    void addTextContent(const std::string& text) override { textContent += text; }

    std::ostream& writeToStream(std::ostream& out) const override {
        return writeToStreamWithIndentation(out, 0);
    }
    /// The first line begins with two spaces for each level.
    std::ostream& writeToStreamWithIndentation(std::ostream& out, UINT64 level) const;

private:
    typedef std::vector<boost::shared_ptr<XML_ElementStub>> Children;

    /// All up to the children; whether there are any, so that the end tag is still to come.
    bool writeHead(std::ostream& out) const;

    std::string tagName;
    std::string textContent;
    XML_Attributes attributes;
    Children childElements;
    boost::shared_ptr<XML_ElementStub> nextDoomed;  // chains elements that are being destroyed
};
