// Reads an XML text once, from left to right, and reports what it finds. It builds nothing.
//
// No document types, namespaces or encodings. Nothing behind the root element is read, and a text that ends
// inside open elements is no error.
#pragma once

#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace CorvaneXML {

class XML_Parser;

/// The texts live only for the call. References in them stand as written.
class XML_EventHandler {
public:
    virtual ~XML_EventHandler() {}
    virtual void OnXML_Declaration(XML_Parser& parser) = 0;
    virtual void OnBeginDocument(XML_Parser& parser) = 0;
    virtual void OnProcessingInstruction(XML_Parser& parser, const char* target) = 0;
    virtual void OnComment(XML_Parser& parser, const char* text) = 0;
    virtual void OnCDATA(XML_Parser& parser, const char* text) = 0;
    virtual void OnBeginElement(XML_Parser& parser, const char* name) = 0;
    /// Follows the element, the declaration or the processing instruction that holds it.
    virtual void OnAttribute(XML_Parser& parser, const char* name, const char* value) = 0;
    virtual void OnTextContent(XML_Parser& parser, const char* text) = 0;
    virtual void OnEndElement(XML_Parser& parser, const char* name) = 0;
    virtual void OnEndDocument(XML_Parser& parser) = 0;
    /// The last event of a malformed text. The parser stands at the place of the error.
    virtual void OnParseError(XML_Parser& parser, const char* message) = 0;
};

class XML_Parser {
public:
    void SetEventHandler(XML_EventHandler* newHandler) { handler = newHandler; }
    /// Exceptions of the handler pass. Names and values of attributes are checked only when validating.
    void Parse(const char* text, bool validating);
    /// Back to the constructed state, without a handler.
    void Clear() { *this = XML_Parser(); }

    // The place in the text, counted from 1 and in bytes. Found by a search: ask in an event, not in every
    // one.
    unsigned int GetCurrentLine() const;
    unsigned int GetCurrentColumn() const;
    /// The line up to and including the current byte.
    std::string GetLineStr() const;

private:
    void ParseNextEntity();
    void ParseCharacterData();
    void ParseComment();
    void ParseCDATA();
    void ParseTag();
    std::string_view ParseTagName();
    void ParseAttributes();
    void ParseAttribute();
    void EndElement();

    bool StartsWith(std::string_view markup) const;
    void SkipSpace();
    const char* LineStart() const;

    template <typename... Texts>
    void Notify(void (XML_EventHandler::*event)(XML_Parser&, Texts...),
                std::type_identity_t<Texts>... texts) {
        if (handler) (handler->*event)(*this, texts...);
    }

    XML_EventHandler* handler = nullptr;
    bool validating = true;
    const char* documentText = nullptr;
    const char* position = nullptr;
    const char* textStart = nullptr;  // of the pending character data
    bool declarationSeen = false;
    bool documentBegun = false;
    bool documentEnded = false;
    std::vector<std::string_view> openNames;  // the innermost last
    std::string nameBuffer;
    std::string textBuffer;
};

// The reasons of OnParseError.
inline constexpr char MSG_XML_ILLEGAL_NAME_FIRST_CHAR[] =
    "Illegal first character in element tagname or attribute name";
inline constexpr char MSG_XML_ILLEGAL_NAME_CHAR[] = "Illegal character in element name or attribute name";
inline constexpr char MSG_XML_MISSING_ELEMENT_TAGNAME[] = "Missing element tagname";
inline constexpr char MSG_XML_ILLEGAL_CHARACTER[] = "Illegal XML character";
inline constexpr char MSG_XML_MISSING_RIGHT_BRACKET[] = "Missing right bracket character ('>')";
inline constexpr char MSG_XML_INCORRECT_PROCESSING_INSTRUCTION_CLOSE[] =
    "Incorrect closing to processing instruction";
inline constexpr char MSG_XML_WRONG_ELEMENT_NAME_IN_CLOSE_TAG[] = "Wrong element tagname in close tag";
inline constexpr char MSG_XML_MULTIPLE_XML_DECLARATIONS[] = "Multiple XML declarations";
inline constexpr char MSG_XML_DECLARATION_NOT_AT_BEGINNING[] =
    "XML declaration not at the beginning of document";
inline constexpr char MSG_XML_MISSING_LEFT_BRACKET[] = "Missing left bracket character ('<')";
inline constexpr char MSG_XML_MISSING_EQUAL[] = "Missing equal character ('=')";
inline constexpr char MSG_XML_MISSING_OPEN_QUOTE[] = "Missing open quote (' or \")";

}  // namespace CorvaneXML
