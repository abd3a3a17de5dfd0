#include "xml/XML_TextNormalizer.h"

#include <gtest/gtest.h>
#include <boost/lexical_cast.hpp>

#include <stdexcept>

namespace {

constexpr auto ELEMENT_TEXT = XML_TextNormalizer::ELEMENT_TEXT;
constexpr auto ATTRIBUTE_VALUE = XML_TextNormalizer::ATTRIBUTE_VALUE;

TEST(XML_TextNormalizerTest, ReplacesReferencesOnInput) {
    const struct {
        const char* text;
        const char* expected;
    } cases[] = {
        {"a &lt; b &amp;&amp; c", "a < b && c"},
        {"&#65;&#x42;&#0067;", "ABC"},
        {"&#321;", "A"},  // the low 8 bits
        {"&#X42;&#;&nbsp;", "&#X42;&#;&nbsp;"},
        {"&amp", "&amp"},
        {"x & y; &gt;", "x & y; >"},
        {"&&lt;", "&<"},
        {"&amp;lt;", "&lt;"},
    };
    for (const auto& row : cases) EXPECT_EQ(XML_TextNormalizer::normalizeInputText(row.text), row.expected);
    EXPECT_THROW(XML_TextNormalizer::normalizeInputText("&#70000;"), boost::bad_lexical_cast);
    EXPECT_THROW(XML_TextNormalizer::normalizeInputText("&#x11170;"), std::invalid_argument);
}

TEST(XML_TextNormalizerTest, WritesWhatCantStandLiterallyAsReferences) {
    const struct {
        const char* text;
        XML_TextNormalizer::ContentType type;
        const char* expected;
    } cases[] = {
        {"a<b & c\n", ELEMENT_TEXT, "a&lt;b &amp; c&#10;"},
        {"'\"`", ELEMENT_TEXT, "'\"&#96;"},
        {"'\"`", ATTRIBUTE_VALUE, "&apos;&quot;&#96;"},
        {"\x1B\x7F", ATTRIBUTE_VALUE, "&#27;\x7F"},
        {"\xC3\xA9 \xE9", ELEMENT_TEXT, "\xC3\xA9 &#233;"},
        {"\xC3"
         "A",
         ELEMENT_TEXT, "&#195;A"},
        {"\xE2\x82", ELEMENT_TEXT, "&#226;&#130;"},
    };
    for (const auto& row : cases)
        EXPECT_EQ(XML_TextNormalizer::normalizeOutputText(row.text, row.type), row.expected);
}

TEST(XML_TextNormalizerTest, OthersGetNoCharacterThatTheirParsersRefuse) {
    const std::pair<std::string, const char*> texts[] = {
        {std::string("\0\x01\x08\x0B\x0E\x19\x1B\x1F", 8), "????????"},
        {"\t\n\r \x7F\x80\xFF`&#1;", "&#09;&#10;&#13; \x7F&#128;&#255;&#96;&amp;#1;"},
        {"\xC2\x80\xED\x9F\xBF\xEE\x80\x80\xEF\xBF\xBD\xF0\x90\x80\x80\xF4\x8F\xBF\xBF",
         "\xC2\x80\xED\x9F\xBF\xEE\x80\x80\xEF\xBF\xBD\xF0\x90\x80\x80\xF4\x8F\xBF\xBF"},
        {"\xC1\xBF|\xE0\x9F\xBF|\xED\xA0\x80|\xEF\xBF\xBE|\xF0\x8F\xBF\xBF|\xF4\x90\x80\x80|"
         "\xF8\x88\x80\x80\x80",
         "?|?|?|?|?|?|?"},
    };
    for (const auto& [text, expected] : texts)
        EXPECT_EQ(XML_TextNormalizer::replaceForeignCharacters(
                      XML_TextNormalizer::normalizeOutputText(text, ELEMENT_TEXT)),
                  expected);
}

}  // namespace
