#include "xml/XML_ElementStub.h"

#include <gtest/gtest.h>
#include <boost/make_shared.hpp>

#include <sstream>

#include "foundation/Utility.h"

namespace {

TEST(XML_AttributesTest, AnExistingNameKeepsItsPlace) {
    XML_Attributes attributes;
    attributes.insert(XML_Attribute("a", "1"));
    attributes.insert(XML_Attribute("b", "2"));
    const auto [position, isNew] = attributes.insert(XML_Attribute("a", "3"));
    EXPECT_FALSE(isNew);
    EXPECT_EQ(position, attributes.begin());
    EXPECT_EQ(attributes["a"], "3");
    EXPECT_EQ(attributes["c"], "");
    EXPECT_EQ(attributes.find("c"), attributes.end());
}

TEST(XML_ElementStubTest, WritesAnIndentedTree) {
    XML_ElementStub root("r");
    root.setAttribute("a", "1");
    const XML_ElementPtr x = root.addChildElement("x");
    x->setAttribute("b", "\"2\"");
    x->addTextContent("t\n");
    root.addChildElement("y");
    const XML_ElementPtr z = root.addChildElement("z");
    z->addTextContent("u");
    z->addChildElement("w")->addChildElement("v");
    z->addChildElement("w");
    EXPECT_EQ(Utility::stringify<XML_Element>(root),
              "<r a=\"1\">\n"
              "  <x b=\"&quot;2&quot;\">t&#10;</x>\n"
              "  <y/>\n"
              "  <z>u<w>\n"
              "      <v/>\n"
              "    </w>\n"
              "    <w/>\n"
              "  </z>\n"
              "</r>\n");

    std::ostringstream indented;
    XML_ElementStub("").writeToStreamWithIndentation(indented, 3);
    EXPECT_EQ(indented.str(), "      </>\n");
}

TEST(XML_ElementStubTest, AKeptChildSurvivesItsParentWhole) {
    auto root = boost::make_shared<XML_ElementStub>("r");
    const XML_ElementPtr kept = root->addChildElement("a")->addChildElement("b");
    kept->addChildElement("c");
    root.reset();
    ASSERT_EQ(kept->getChildElements().size(), 1u);
    EXPECT_EQ(kept->getChildElements()[0]->getTagName(), "c");
}

}  // namespace
