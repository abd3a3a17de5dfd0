#include "xml/XPath.h"

#include <gtest/gtest.h>

#include "events/Errors.h"
#include "xml/XML_ParserStub.h"

namespace {

XML_ElementPtr makeTree() {
    return XML_ParserStub().parseString(
        "<r>rt"
        "<a id='1' k='x'>a1<b c='10'>b1</b><b c='11'>b2</b></a>"
        "<a id='2'>a2<b c='20'>b3</b></a>"
        "<c>c1</c>"
        "</r>");
}

std::string textsOf(const std::string& expression) {
    std::string texts;
    for (const XML_ElementPtr& element : Utility::XML::findMatchingElements(makeTree(), expression))
        texts += element->getTextContent() + " ";
    return texts;
}

std::string valueOf(const std::string& expression) {
    const Optional<std::string> value = Utility::XML::findMatchingNodeValue(makeTree(), expression);
    return value.valid() ? value.get() : "nothing";
}

TEST(XPathTest, FindsElements) {
    const struct {
        const char* expression;
        const char* texts;
    } cases[] = {
        {"a", "a1 a2 "},
        {"a/b", "b1 b2 b3 "},
        {"b", ""},
        {"", ""},
        {"a/b/", "b1 b2 b3 "},
        {"a[@id='2']/b", "b3 "},
        {"a[@id!='2']", "a1 "},
        {"a[@k!='y']", "a1 "},  // the attribute must exist
        {"a[contains(@k,\"x\")]", "a1 "},
        {"a[contains(@id, '')]", "a1 a2 "},
        {"a[b='b3']", "a2 "},
        {"a[ @id = \"1\" ][@k=\"x\"]", "a1 "},
        {"a[@id=\"1\"]x", "a1 "},
        {"a/..", "rt "},
        {"a/../c", "c1 c1 "},
        // What is malformed matches nothing.
        {"a[@id=1]", ""},
        {"a[@id='1\"]", ""},
        {"a[@id='1'", ""},
        {"a[@id!x]", ""},
        {"a[]", ""},
        {"a /b", ""},
        {"a/@id", ""},
    };
    for (const auto& row : cases) EXPECT_EQ(textsOf(row.expression), row.texts) << row.expression;
}

TEST(XPathTest, FindsValues) {
    const struct {
        const char* expression;
        const char* value;
    } cases[] = {
        {"a/@id", "1"},      {"a/b", "b1"},   {"a[@id=\"2\"]/b/@c", "20"},
        {"a/b/..", "a2"},    {"c", "c1"},     {"..", "nothing"},
        {"x/@y", "nothing"}, {"", "nothing"}, {"a/@id[@k='x']", "nothing"},
        {"/a", "a1"},        {"a//b", "b1"},
    };
    for (const auto& row : cases) EXPECT_EQ(valueOf(row.expression), row.value) << row.expression;
}

TEST(XPathTest, RefusesEmptySteps) {
    const auto refused = [](auto find, const char* expression) -> std::string {
        try {
            find(makeTree(), expression);
        } catch (const err::SoftwareInvalidArgument& error) {
            return error.getArgumentValue();
        }
        return "nothing";
    };
    EXPECT_EQ(refused(Utility::XML::findMatchingElements, "/a"), "/a");
    EXPECT_EQ(refused(Utility::XML::findMatchingElements, "a//b"), "/b");
    EXPECT_EQ(refused(Utility::XML::findMatchingNodeValue, "a/b/"), "a/b/");
}

}  // namespace
