#include "xml/XML_ParserStub.h"

#include <gtest/gtest.h>

#include "events/Errors.h"
#include "foundation/Utility.h"
#include "support/TextFileInMemory.h"
#include "xml/XML_ElementStub.h"

namespace {

std::string reread(const std::string& text) {
    return Utility::stringify(*XML_ParserStub().parseString(text));
}

TEST(XML_ParserStubTest, MakesATreeOfAText) {
    const struct {
        const char* text;
        const char* tree;
    } cases[] = {
        {"<?xml version=\"1.0\"?><r a=\"x &amp; y\">t&#65;</r>", "<r a=\"x &amp; y\">tA</r>\n"},
        {"<a b='1' b='2'/>", "<a b=\"2\"/>\n"},
        {"<a>x<b/>y</a>", "<a>xy<b/>\n</a>\n"},
        {"<a><?pi x='1'?></a>", "<a x=\"1\"/>\n"},
        {"<?pi x='1'?><a/>", "<a/>\n"},
        {"<a><![CDATA[<b>]]></a>", "<a/>\n"},
        {"<a><b>t", "<a>\n  <b>t</b>\n</a>\n"},
        {" \n", "</>\n"},
    };
    for (const auto& row : cases) EXPECT_EQ(reread(row.text), row.tree) << row.text;
}

TEST(XML_ParserStubTest, EveryByteSurvivesWritingAndReading) {
    std::string bytes;
    for (int byte = 0; byte < 256; ++byte) bytes += static_cast<char>(byte);
    XML_ElementStub written("a");
    written.setAttribute("b", bytes);
    written.addTextContent(bytes);

    const XML_ElementPtr read = XML_ParserStub().parseString(Utility::stringify<XML_Element>(written));
    EXPECT_EQ(read->getAttributes()["b"], bytes);
    EXPECT_EQ(read->getTextContent(), bytes);
}

TEST(XML_ParserStubTest, AnErrorShowsItsPlace) {
    try {
        XML_ParserStub().parseFile(TextFileInMemory("<a>\n</b>", "some.xml"), XML_Parser::REJECT_EMPTY_FILE,
                                   false);
        FAIL();
    } catch (const err::XML_ParsingError& error) {
        EXPECT_EQ(error.getReason(), "Wrong element tagname in close tag");
        EXPECT_EQ(error.getFilename(), "some.xml");
        EXPECT_TRUE(std::string(error.what()).ends_with("\n</b>\n   ^\n")) << error.what();
    }
    EXPECT_THROW(XML_ParserStub().parseString("<a"), err::XML_ParsingError);
}

TEST(XML_ParserStubTest, ChecksFilesAsAsked) {
    const auto parse = [](const char* text, XML_Parser::FileCheckingMode mode) {
        return XML_ParserStub().parseFile(TextFileInMemory(text), mode, false)->getTagName();
    };
    EXPECT_THROW(parse("", XML_Parser::REJECT_EMPTY_FILE), err::XML_ParsingError);
    EXPECT_EQ(parse("", XML_Parser::ACCEPT_EMPTY_FILE), "");
    EXPECT_EQ(parse("<a><b>1", XML_Parser::REJECT_EMPTY_FILE), "a");
    EXPECT_THROW(parse("<a><b>1", XML_Parser::REJECT_CUT_FILE), err::XML_ParsingError);
    EXPECT_EQ(parse("<a/>", XML_Parser::REJECT_CUT_FILE), "a");
}

TEST(XML_ParserStubTest, DecodesFiles) {
    // Longer than the key, which decoding zeros shows negated.
    const std::string plain = "<a>" + std::string(100, 'x') + "</a>";
    std::string encoded(plain.length(), '\0');
    XML_ParserStub::decrypt(encoded);
    EXPECT_EQ(encoded[0], encoded[67]);
    for (std::size_t i = 0; i < plain.length(); ++i) encoded[i] = static_cast<char>(plain[i] - encoded[i]);

    const TextFileInMemory file(encoded);
    EXPECT_EQ(XML_ParserStub().parseFile(file, XML_Parser::REJECT_EMPTY_FILE, true)->getTextContent(),
              std::string(100, 'x'));
}

/// Deeper than any stack: reading and destroying it must not recurse.
TEST(XML_ParserStubTest, DepthIsNoDanger) {
    std::string text;
    for (int i = 0; i < 100000; ++i) text += "<a>";
    const XML_ElementPtr root = XML_ParserStub().parseString(text);
    XML_ElementPtr child = root->getChildElements().at(0);
    EXPECT_EQ(child->getTagName(), "a");
}

}  // namespace
