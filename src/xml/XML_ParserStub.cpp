#include "xml/XML_ParserStub.h"

#include <boost/make_shared.hpp>

#include "events/Errors.h"
#include "xml/CorvaneXML_Parser.h"
#include "xml/DataFileKey.h"
#include "xml/XML_ElementStub.h"
#include "xml/XML_TextNormalizer.h"

/// Builds the tree. An attribute of a processing instruction goes to the element around it.
class XML_ParserStub::ParsingEventHandler : public CorvaneXML::XML_EventHandler {
public:
    explicit ParsingEventHandler(const std::string& filename) : filename(filename) {}

    virtual XML_ElementPtr getRootElement() const {
        return rootElement ? rootElement : boost::make_shared<XML_ElementStub>("");
    }
    bool hasWholeRoot() const { return rootElement && openElements.empty(); }

    void OnXML_Declaration(CorvaneXML::XML_Parser&) override {}
    void OnBeginDocument(CorvaneXML::XML_Parser&) override {}
    void OnProcessingInstruction(CorvaneXML::XML_Parser&, const char*) override {}
    void OnComment(CorvaneXML::XML_Parser&, const char*) override {}
    void OnCDATA(CorvaneXML::XML_Parser&, const char*) override {}
    void OnEndDocument(CorvaneXML::XML_Parser&) override {}

    void OnBeginElement(CorvaneXML::XML_Parser&, const char* name) override {
        if (openElements.empty()) rootElement = boost::make_shared<XML_ElementStub>(name);
        openElements.push_back(openElements.empty() ? rootElement.get()
                                                    : openElements.back()->addChildElement(name).get());
    }
    void OnAttribute(CorvaneXML::XML_Parser&, const char* name, const char* value) override {
        if (!openElements.empty()) openElements.back()->setAttribute(name, resolveReferences(value));
    }
    void OnTextContent(CorvaneXML::XML_Parser&, const char* text) override {
        if (!openElements.empty()) openElements.back()->addTextContent(resolveReferences(text));
    }
    void OnEndElement(CorvaneXML::XML_Parser&, const char*) override { openElements.pop_back(); }

    void OnParseError(CorvaneXML::XML_Parser& parser, const char* message) override {
        throw err::XML_ParsingError(
            "virtual void XML_ParserStub::ParsingEventHandler::OnParseError(CorvaneXML::XML_Parser&, const "
            "char*)",
            message, parser.GetLineStr(), parser.GetCurrentLine(), parser.GetCurrentColumn(), filename);
    }

private:
    const std::string& resolveReferences(const char* text) {
        buffer = text;
        return buffer = XML_TextNormalizer::normalizeInputText(std::move(buffer));
    }

    const std::string& filename;
    XML_ElementPtr rootElement;
    std::vector<XML_Element*> openElements;  // the innermost last; their parents hold them
    std::string buffer;                      // used again and again: start-up parses thousands of texts
};

XML_ElementPtr XML_ParserStub::parseString(const std::string& text) {
    return parseContents(text, "", ACCEPT_EMPTY_FILE);
}

XML_ElementPtr XML_ParserStub::parseFile(const TextFileAccessor& file, FileCheckingMode mode, bool encoded) {
    std::string text = file.readContents();
    if (encoded) decrypt(text);
    return parseContents(text, file.getFilename(), mode);
}

XML_ElementPtr XML_ParserStub::parseContents(const std::string& text, const std::string& filename,
                                             FileCheckingMode mode) {
    static const char CALLER[] =
        "virtual XML_ElementPtr XML_ParserStub::parseFile(const TextFileAccessor&, "
        "XML_Parser::FileCheckingMode, "
        "bool)";
    if (mode != ACCEPT_EMPTY_FILE && text.empty())
        throw err::XML_ParsingError(CALLER, "XML file is empty.", "", 0, 0, filename);

    ParsingEventHandler handler(filename);
    CorvaneXML::XML_Parser parser;
    parser.SetEventHandler(&handler);
    parser.Parse(text.c_str(), true);
    if (mode == REJECT_CUT_FILE && !handler.hasWholeRoot())
        throw err::XML_ParsingError(CALLER, "XML file ends before its root element does.",
                                    parser.GetLineStr(), parser.GetCurrentLine(), parser.GetCurrentColumn(),
                                    filename);
    return handler.getRootElement();
}

void XML_ParserStub::decrypt(std::string& text) {
    std::size_t index = 0;
    for (char& byte : text) {
        byte = static_cast<char>(byte - DATA_FILE_KEY[index]);
        if (!DATA_FILE_KEY[++index]) index = 0;
    }
}
