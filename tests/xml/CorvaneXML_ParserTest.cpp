#include "xml/CorvaneXML_Parser.h"

#include <gtest/gtest.h>

#include <string>

namespace {

using namespace CorvaneXML;

/// Writes down the events: "<a" begins an element, "a>" ends it.
class Recorder : public XML_EventHandler {
public:
    void OnXML_Declaration(XML_Parser&) override { events += "declaration "; }
    void OnBeginDocument(XML_Parser&) override { events += "{ "; }
    void OnProcessingInstruction(XML_Parser&, const char* target) override { add("?", target, ""); }
    void OnComment(XML_Parser&, const char* text) override { add("comment(", text, ")"); }
    void OnCDATA(XML_Parser&, const char* text) override { add("cdata(", text, ")"); }
    void OnBeginElement(XML_Parser&, const char* name) override { add("<", name, ""); }
    void OnAttribute(XML_Parser&, const char* name, const char* value) override { add(name, "=", value); }
    void OnTextContent(XML_Parser&, const char* text) override { add("text(", text, ")"); }
    void OnEndElement(XML_Parser&, const char* name) override { add("", name, ">"); }
    void OnEndDocument(XML_Parser&) override { events += "} "; }
    void OnParseError(XML_Parser& parser, const char* message) override {
        events += "error ";
        error = message;
        place = std::to_string(parser.GetCurrentLine()) + ":" + std::to_string(parser.GetCurrentColumn());
        line = parser.GetLineStr();
    }

    std::string events;
    std::string error;
    std::string place;
    std::string line;

private:
    void add(const std::string& before, const std::string& text, const std::string& behind) {
        events += before + text + behind + " ";
    }
};

Recorder parse(const char* text) {
    Recorder recorder;
    XML_Parser parser;
    parser.SetEventHandler(&recorder);
    parser.Parse(text, true);
    return recorder;
}

TEST(CorvaneXML_ParserTest, ReportsWhatItFindsInOrder) {
    const struct {
        const char* text;
        const char* events;
    } cases[] = {
        {"<a/>", "{ <a a> } "},
        {"<!-- c --><?xml version=\"1.0\"?><a/>", "comment( c ) declaration version=1.0 { <a a> } "},
        {"<a><?pi x=\"1\"?></a>", "{ <a ?pi x=1 a> } "},
        {"<a b = '&amp;&#9;' c='>\"\n'/>", "{ <a b=&amp;&#9; c=>\"\n a> } "},
        {"<a b='1' b='2'></a>", "{ <a b=1 b=2 a> } "},
        {"<a> x <b/>y</a>", "{ <a text( x ) <b b> text(y) a> } "},
        {"<a>\n  <b/>\n</a>", "{ <a <b b> a> } "},
        {"<a>-->&lt;&#x41;</a>", "{ <a text(-->&lt;&#x41;) a> } "},
        {"<a>x<!--c-->y</a>", "{ <a comment(c) text(x<!--c-->y) a> } "},
        {"<a><!--a<!--b-->c--> x</a>", "{ <a comment(a<!--b-->c) text( x) a> } "},
        {"<a><![CDATA[<b>]]></a>", "{ <a cdata(<b>) a> } "},
        {"<a>x<![CDATA[y]]>z</a>", "{ <a cdata(y) text(x<![CDATA[y]]>z) a> } "},
        // Nothing behind the root element is read, and nobody misses the end of an open one.
        {"<a/>junk<<", "{ <a a> } "},
        {"<a><b>t", "{ <a <b text(t) "},
        {"<a><!--", "{ <a "},
        {"<a><![CDATA[", "{ <a "},
        {" \n", ""},
    };
    for (const auto& row : cases) EXPECT_EQ(parse(row.text).events, row.events) << row.text;
}

TEST(CorvaneXML_ParserTest, StopsAtTheOffendingByte) {
    const struct {
        const char* text;
        const char* message;
        const char* place;
        const char* line;
    } cases[] = {
        {"<a></b>", MSG_XML_WRONG_ELEMENT_NAME_IN_CLOSE_TAG, "1:7", "<a></b>"},
        {"<a>\n</b>", MSG_XML_WRONG_ELEMENT_NAME_IN_CLOSE_TAG, "2:4", "</b>"},
        {"</a>", MSG_XML_WRONG_ELEMENT_NAME_IN_CLOSE_TAG, "1:4", "</a>"},
        {"<a b='&#x41;'/>", MSG_XML_ILLEGAL_CHARACTER, "1:7", "<a b='&"},
        {"<a b='<'/>", MSG_XML_ILLEGAL_CHARACTER, "1:7", "<a b='<"},
        {"<a>\x1B</a>", MSG_XML_ILLEGAL_CHARACTER, "1:4", "<a>\x1B"},
        {"<a></a >", MSG_XML_MISSING_RIGHT_BRACKET, "1:7", "<a></a "},
        {"<a b='1'", MSG_XML_MISSING_RIGHT_BRACKET, "1:9", "<a b='1'"},
        {"<a b='1", MSG_XML_MISSING_RIGHT_BRACKET, "1:8", "<a b='1"},
        {"< a/>", MSG_XML_MISSING_ELEMENT_TAGNAME, "1:2", "< "},
        {"<", MSG_XML_ILLEGAL_NAME_FIRST_CHAR, "1:2", "<"},
        {"x<a/>", MSG_XML_MISSING_LEFT_BRACKET, "1:1", "x"},
        {"<a 1='2'/>", MSG_XML_ILLEGAL_NAME_FIRST_CHAR, "1:8", "<a 1='2'"},
        {"<a b c='2'/>", MSG_XML_MISSING_EQUAL, "1:6", "<a b c"},
        {"<a b=2/>", MSG_XML_MISSING_OPEN_QUOTE, "1:6", "<a b=2"},
        {"<a\xC3\xA9/>", MSG_XML_ILLEGAL_NAME_CHAR, "1:4", "<a\xC3\xA9"},
        {"<?xml?>", MSG_XML_ILLEGAL_NAME_CHAR, "1:6", "<?xml?"},
        {"<?xml v='1'>", MSG_XML_INCORRECT_PROCESSING_INSTRUCTION_CLOSE, "1:12", "<?xml v='1'>"},
        {"<?xml ?><?xml ?><a/>", MSG_XML_MULTIPLE_XML_DECLARATIONS, "1:14", "<?xml ?><?xml "},
        {"<a><?xml ?></a>", MSG_XML_DECLARATION_NOT_AT_BEGINNING, "1:9", "<a><?xml "},
    };
    for (const auto& row : cases) {
        const Recorder result = parse(row.text);
        EXPECT_EQ(result.error, row.message) << row.text;
        EXPECT_EQ(result.place, row.place) << row.text;
        EXPECT_EQ(result.line, row.line) << row.text;
        EXPECT_TRUE(result.events.ends_with("error ")) << row.text;
    }
}

}  // namespace
