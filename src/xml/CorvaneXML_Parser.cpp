#include "xml/CorvaneXML_Parser.h"

#include <algorithm>
#include <cstring>

#include "xml/CorvaneXML_Characters.h"

namespace CorvaneXML {
namespace {

constexpr std::string_view openComment = "<!--";
constexpr std::string_view closeComment = "-->";
constexpr std::string_view openCDATA = "<![CDATA[";
constexpr std::string_view closeCDATA = "]]>";
constexpr std::string_view xmlDecTag = "xml";

/// The handler gets texts that end in NUL: copies, into a buffer that is used again.
const char* copyTo(std::string& buffer, std::string_view text) {
    return buffer.assign(text).c_str();
}

}  // namespace

// --- Errors are thrown as their message and caught in Parse only; `position` is then the offending byte.

void XML_Parser::Parse(const char* text, bool validate) {
    XML_EventHandler* const attachedHandler = handler;
    Clear();
    handler = attachedHandler;
    validating = validate;
    documentText = position = text;
    try {
        while (position && *position && !documentEnded) ParseNextEntity();
    } catch (const char* message) {
        Notify(&XML_EventHandler::OnParseError, message);
    }
}

void XML_Parser::ParseNextEntity() {
    ParseCharacterData();
    // Neither comments nor CDATA sections end the character data: once begun, it takes them in.
    if (StartsWith(openComment)) return ParseComment();
    if (StartsWith(openCDATA)) return ParseCDATA();
    if (textStart) {
        Notify(&XML_EventHandler::OnTextContent, copyTo(textBuffer, {textStart, position}));
        textStart = nullptr;
    }
    if (*position) ParseTag();
}

void XML_Parser::ParseCharacterData() {
    const char* const start = position;
    SkipSpace();
    if (!*position || *position == '<') return;
    if (!IsLegalXML_Character(*position)) throw MSG_XML_ILLEGAL_CHARACTER;
    if (openNames.empty()) throw MSG_XML_MISSING_LEFT_BRACKET;
    if (!textStart) textStart = start;
    while (IsLegalXML_Character(*position) && *position != '<') ++position;
    if (*position && *position != '<') throw MSG_XML_ILLEGAL_CHARACTER;
}

void XML_Parser::ParseComment() {
    position += openComment.length();
    const char* const start = position;
    for (unsigned int depth = 1; depth > 0;) {
        if (!*position) return;
        if (StartsWith(openComment)) {
            ++depth;
            position += openComment.length();
        } else if (StartsWith(closeComment)) {
            if (--depth == 0) Notify(&XML_EventHandler::OnComment, copyTo(textBuffer, {start, position}));
            position += closeComment.length();
        } else {
            ++position;
        }
    }
}

void XML_Parser::ParseCDATA() {
    position += openCDATA.length();
    const char* const end = std::strstr(position, closeCDATA.data());
    if (!end) {
        position += std::strlen(position);
        return;
    }
    const char* const start = position;
    position = end;
    Notify(&XML_EventHandler::OnCDATA, copyTo(textBuffer, {start, end}));
    position += closeCDATA.length();
}

void XML_Parser::ParseTag() {
    ++position;
    if (IsSpaceCharacter(*position)) throw MSG_XML_MISSING_ELEMENT_TAGNAME;
    const bool isEndTag = *position == '/';
    const bool isInstruction = *position == '?';
    if (isEndTag || isInstruction) ++position;
    const std::string_view name = ParseTagName();
    const bool isDeclaration = isInstruction && name == xmlDecTag;

    if (!isDeclaration && !documentBegun) {
        documentBegun = true;
        Notify(&XML_EventHandler::OnBeginDocument);
    }
    if (isEndTag) {
        if (*position != '>') throw MSG_XML_MISSING_RIGHT_BRACKET;
        if (openNames.empty() || openNames.back() != name) throw MSG_XML_WRONG_ELEMENT_NAME_IN_CLOSE_TAG;
        EndElement();
    } else if (isDeclaration) {
        if (declarationSeen) throw MSG_XML_MULTIPLE_XML_DECLARATIONS;
        if (documentBegun) throw MSG_XML_DECLARATION_NOT_AT_BEGINNING;
        declarationSeen = true;
        Notify(&XML_EventHandler::OnXML_Declaration);
    } else if (isInstruction) {
        Notify(&XML_EventHandler::OnProcessingInstruction, copyTo(nameBuffer, name));
    } else {
        openNames.push_back(name);
        Notify(&XML_EventHandler::OnBeginElement, copyTo(nameBuffer, name));
    }

    ParseAttributes();
    if (isInstruction) {
        if (*position != '?') throw MSG_XML_INCORRECT_PROCESSING_INSTRUCTION_CLOSE;
        ++position;
    } else if (*position == '/') {
        ++position;
        EndElement();
    }
    if (*position != '>') throw MSG_XML_MISSING_RIGHT_BRACKET;
    ++position;
}

std::string_view XML_Parser::ParseTagName() {
    const char* const start = position;
    if (!IsLegalNameFirstCharacter(*position)) throw MSG_XML_ILLEGAL_NAME_FIRST_CHAR;
    while (IsLegalNameCharacter(*position)) ++position;
    const bool ended = !*position || IsSpaceCharacter(*position) || *position == '>' || StartsWith("/>");
    if (!ended) throw MSG_XML_ILLEGAL_NAME_CHAR;
    return {start, position};
}

void XML_Parser::EndElement() {
    Notify(&XML_EventHandler::OnEndElement, copyTo(nameBuffer, openNames.back()));
    openNames.pop_back();
    if (!openNames.empty()) return;
    documentEnded = true;
    Notify(&XML_EventHandler::OnEndDocument);
}

void XML_Parser::ParseAttributes() {
    for (SkipSpace(); *position; SkipSpace()) {
        if (*position == '>' || StartsWith("/>") || StartsWith("?>")) return;
        ParseAttribute();
    }
}

void XML_Parser::ParseAttribute() {
    // The name ends at white space or '=' only. Whether it is a name is checked when the value is complete.
    const char* const name = position;
    if (!IsLegalXML_Character(*position)) throw MSG_XML_ILLEGAL_CHARACTER;
    for (++position; *position && *position != '=' && !IsSpaceCharacter(*position); ++position)
        if (validating && !IsLegalXML_Character(*position)) throw MSG_XML_ILLEGAL_CHARACTER;
    const char* const nameEnd = position;

    SkipSpace();
    if (!*position) return;
    if (*position != '=') throw MSG_XML_MISSING_EQUAL;
    ++position;
    SkipSpace();
    if (!*position) return;
    const char quote = *position;
    if (quote != '\'' && quote != '"') throw MSG_XML_MISSING_OPEN_QUOTE;

    const char* const value = ++position;
    for (; *position != quote; ++position) {
        if (!*position) return;
        if (validating && !IsLegalXML_ValueCharacter(*position) && !IsEntityReference(position))
            throw MSG_XML_ILLEGAL_CHARACTER;
    }
    if (validating) {
        if (!IsLegalNameFirstCharacter(*name)) throw MSG_XML_ILLEGAL_NAME_FIRST_CHAR;
        if (!std::all_of(name, nameEnd, IsLegalNameCharacter)) throw MSG_XML_ILLEGAL_NAME_CHAR;
    }
    Notify(&XML_EventHandler::OnAttribute, copyTo(nameBuffer, {name, nameEnd}),
           copyTo(textBuffer, {value, position}));
    ++position;
}

bool XML_Parser::StartsWith(std::string_view markup) const {
    // Nearly always the first byte decides, and nothing behind the end of the text may be read.
    for (std::size_t i = 0; i < markup.length(); ++i)
        if (position[i] != markup[i]) return false;
    return true;
}

void XML_Parser::SkipSpace() {
    while (IsSpaceCharacter(*position)) ++position;
}

// --- The place in the text.

const char* XML_Parser::LineStart() const {
    const char* start = position;
    while (start != documentText && start[-1] != '\n') --start;
    return start;
}

unsigned int XML_Parser::GetCurrentLine() const {
    return position ? static_cast<unsigned int>(std::count(documentText, position, '\n') + 1) : 0;
}

unsigned int XML_Parser::GetCurrentColumn() const {
    return position ? static_cast<unsigned int>(position - LineStart() + 1) : 0;
}

std::string XML_Parser::GetLineStr() const {
    if (!position) return std::string();
    return {LineStart(), *position ? position + 1 : position};
}

}  // namespace CorvaneXML
