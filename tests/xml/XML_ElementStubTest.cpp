#include "xml/XML_ElementStub.h"

#include <gtest/gtest.h>
#include <boost/make_shared.hpp>
#include <boost/weak_ptr.hpp>

#include <sstream>

#include "foundation/Utility.h"
#include "support/FailingAllocations.h"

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

TEST(XML_AttributesTest, ManyAreFoundLikeAFew) {
    XML_Attributes attributes;
    const auto insert = [&](int name, const std::string& value) {
        return attributes.insert(XML_Attribute("a" + std::to_string(name), value)).second;
    };
    const int COUNT = 100000;  // for ever, if each were compared with all before it
    for (int i = 0; i < COUNT; ++i) EXPECT_TRUE(insert(i, "1"));
    EXPECT_FALSE(insert(500, "2"));
    EXPECT_EQ(attributes["a500"], "2");

    attributes.erase(attributes.find("a3"));
    EXPECT_EQ(attributes["a3"], "");
    EXPECT_EQ(attributes["a500"], "2");
    EXPECT_TRUE(insert(3, "3"));
    EXPECT_FALSE(insert(500, "4"));
    EXPECT_EQ(attributes["a500"], "4");
    EXPECT_EQ((attributes.end() - 1)->getName(), "a3");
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

/// A failure there would end the process.
TEST(XML_ElementStubTest, DestroyingATreeTakesNoMemory) {
    auto root = boost::make_shared<XML_ElementStub>("r");
    const boost::weak_ptr<XML_Element> child = root->addChildElement("a");
    for (int i = 0; i < 5; ++i) child.lock()->addChildElement("b")->addChildElement("c");
    {
        const FailingAllocations failing;
        root.reset();
    }
    EXPECT_TRUE(child.expired());
}

}  // namespace
