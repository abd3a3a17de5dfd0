#include <gtest/gtest.h>

#include <boost/make_shared.hpp>

#include "descriptors/DeviceDescriptorManager.h"
#include "descriptors/PropertyDescriptorManager.h"
#include "descriptors/TestDescriptorManager.h"
#include "events/Evt.h"
#include "events/Msg.h"
#include "foundation/Utility.h"
#include "model/DiscoveryRepositoryImpl.h"
#include "support/FakeEventTable.h"
#include "support/KeyStringifier.h"
#include "support/MessageOf.h"
#include "tc/AssociationXMLifier.h"
#include "tc/CPU_TestCatalog.h"
#include "tc/CorvaneTC_CatalogModule.h"
#include "tc/DeviceDiagnosabilityEvaluator.h"
#include "tc/DeviceXMLifier.h"
#include "tc/EventXMLifier.h"
#include "tc/ID_ResultXMLifier.h"
#include "tc/TestResultXMLifier.h"
#include "tc/TestXMLifier.h"
#include "xml/XML_ElementStub.h"
#include "xml/XML_ParserStub.h"

namespace {

class IdentifierAsName : public DeviceDescriptorManager {
public:
    std::string getFriendlyName(const DiscoveredDevice& device) const override {
        return "the " + device.getDeviceIdentifier();
    }
    std::string getDescription(const DiscoveredDevice&) const override { return ""; }
    std::string getLocation(const DiscoveredDevice&) const override { return ""; }
};

/// Tests on mice, unless another type of device is given.
class MouseTests : public TestCatalog {
public:
    std::vector<TestTemplate> getAllTemplates() const override { return templates; }
    std::vector<TestTemplate> getMatchingTemplates(const DiscoveredDevice& device) const override {
        return Utility::filterContainer(templates,
                                        [&](const TestTemplate& test) { return test.matchesDevice(device); });
    }
    TestTemplate getTemplate(const DiscoveredDevice&, const std::string&) const override {
        return templates.front();
    }
    TestParameters getDeviceParameters(const DiscoveredDevice&) const override { return TestParameters(); }

    void add(const std::string& name, const TestParameters& parameters,
             DeviceType::DeviceTypeID type = DeviceType::MOUSE) {
        templates.push_back(TestTemplate(name, DeviceAssociator(type), TestProperties(), parameters));
    }

    std::vector<TestTemplate> templates;
};

class ReplyWritersTest : public testing::Test {
protected:
    std::string written() const { return Utility::stringify(*root); }

    const XML_ElementPtr root = boost::make_shared<XML_ElementStub>("root");
    KeyStringifier stringifier;
    FakeEventTable eventTable;
    DiscoveryRepositoryImpl repository;
    MouseTests catalog;
    IdentifierAsName devices;
    PropertyDescriptorManagerImpl properties{stringifier};
    DescriptorManagerHelper helper{stringifier};
    TestDescriptorManagerImpl tests{helper};
    TestParameterDescriptorManagerImpl parameters{helper};
    DefaultDeviceDiagnosabilityEvaluator evaluator;
    CorvaneTC_EventXMLifier eventXMLifier{stringifier, eventTable};
    CorvaneTC_DeviceXMLifier deviceXMLifier{devices, properties, eventXMLifier, evaluator};
    CorvaneTC_TestXMLifier testXMLifier{tests, parameters};
    CorvaneTC_AssociationXMLifier associationXMLifier{devices, properties};
    CorvaneTC_ID_ResultXMLifier idResultXMLifier{repository, catalog, deviceXMLifier, testXMLifier,
                                                 associationXMLifier};
};

TEST_F(ReplyWritersTest, EventsCarryWhatTheirCategoryNeeds) {
    eventXMLifier.appendEvent(Evt::badIndex + Msg::ok, root);
    eventTable.hasRepair = true;
    eventXMLifier.appendEvent(Evt::operationException + Msg::ok + Msg::no, root);
    EXPECT_EQ(written(),
              "<root>\n"
              "  <info caption=\"msg480\">msg120&#10;</info>\n"
              "  <error caption=\"msg62\" "
              "errorCode=\"F62\">msg120&#10;msg11&#10;<repairAction>msg62</repairAction>\n"
              "  </error>\n"
              "</root>\n");
    EXPECT_THROW(eventXMLifier.appendEvent(Event(EventKey(5, static_cast<EventCategory>(3))), root),
                 std::range_error);
}

TEST_F(ReplyWritersTest, PropertiesFormATreeWithTheirEvents) {
    const DiscoveredDevice device(
        "mouse1", DeviceType::MOUSE,
        {{"a/x", "1"},
         {FullPropertyName(PropertyName("b//y")), "2", EventStatus(Evt::badIndex), "why", "long"},
         {"a/z", "<3>"},
         {FullPropertyName(PropertyName("c/scanChainByteValue1")), "4", EventStatus(), "Byte 1"}});
    deviceXMLifier.addDeviceToID_Result(device, root);
    EXPECT_EQ(written(),
              "<root>\n"
              "  <device class=\"mouse\" name=\"mouse1\" caption=\"the mouse1\" description=\"\" "
              "diagnosable=\"0\">\n"
              "    <structure name=\"a\" caption=\"a\">\n"
              "      <property name=\"x\" caption=\"x\" value=\"1\"/>\n"
              "      <property name=\"z\" caption=\"z\" value=\"&lt;3&gt;\"/>\n"
              "    </structure>\n"
              "    <structure name=\"b\" caption=\"b\">\n"
              "      <property name=\"y\" caption=\"why\" description=\"long\" value=\"2\"/>\n"
              "      <info caption=\"msg480\">msg828 the mouse1&#10;msg157 why&#10;</info>\n"
              "    </structure>\n"
              "    <structure name=\"c\" caption=\"Byte 1\">\n"
              "      <property name=\"scanChainByteValue1\" caption=\"Byte 1\" value=\"4\"/>\n"
              "    </structure>\n"
              "  </device>\n"
              "</root>\n");
}

TEST_F(ReplyWritersTest, DevicesCarryTheirRelationsAndTests) {
    TestParameters speeds;
    const auto levels = boost::make_shared<EnumParameterSpecifier>("=slow");
    levels->addPossibleValue("=fast");
    speeds.addParameter("TestAlgorithm", "level", levels);
    speeds.addParameter("TestAlgorithm", "count",
                        boost::make_shared<NumericParameterSpecifier>("$buttons", "=1", "=9"));
    speeds.addParameter("DeviceOperations", "objectType", boost::make_shared<TestParameterValue>("=x"));
    speeds.addParameter("TestAlgorithm", "requiresExclusiveExecution",
                        boost::make_shared<TestParameterValue>("=1"));
    catalog.add("Click", speeds);

    repository.addDiscoveredDevice(DiscoveredDevice("motherboard1", DeviceType::MOTHERBOARD, {}));
    repository.addDiscoveredDevice(DiscoveredDevice("mouse1", DeviceType::MOUSE, {{"buttons", "3"}}));
    repository.associate("motherboard1", "mouse1");
    idResultXMLifier.addID_ResultContent(root);
    EXPECT_EQ(
        written(),
        "<root>\n"
        "  <device class=\"motherboard\" name=\"motherboard1\" caption=\"the motherboard1\" description=\"\" "
        "diagnosable=\"0\">\n"
        "    <interface name=\"motherboard1mouse1Association\" role=\"parent\"/>\n"
        "  </device>\n"
        "  <device class=\"mouse\" name=\"mouse1\" caption=\"the mouse1\" description=\"\" "
        "diagnosable=\"0\">\n"
        "    <property name=\"buttons\" caption=\"buttons\" value=\"3\"/>\n"
        "    <interface name=\"motherboard1mouse1Association\" role=\"child\"/>\n"
        "    <property name=\"motherboardParent0\" caption=\"motherboardParent\" value=\"the motherboard1 - "
        "\"/>\n"
        "    <test name=\"Click\" caption=\"Click\" complete=\"1\" fieldtest=\"0\" quick=\"0\" "
        "destructive=\"0\" "
        "interactive=\"0\" requiresEquipment=\"0\" singleThread=\"1\" localOnly=\"0\" requiresMedia=\"0\" "
        "romTest=\"0\" requiresWindow=\"0\">\n"
        "      <parameter name=\"count\" caption=\"count\" type=\"int\" defaultValue=\"3\" min=\"1\" "
        "max=\"9\"/>\n"
        "      <parameter name=\"level\" caption=\"level\" type=\"ENUM\" defaultValue=\"slow\">\n"
        "        <TextItem name=\"fast\" caption=\"fast\"/>\n"
        "        <TextItem name=\"slow\" caption=\"slow\"/>\n"
        "      </parameter>\n"
        "    </test>\n"
        "  </device>\n"
        "</root>\n");
}

TEST_F(ReplyWritersTest, ATemplateTextMustSayWhatItIs) {
    TestParameters parameters;
    parameters.addParameter("TestAlgorithm", "x", boost::make_shared<TestParameterValue>("5"));
    catalog.add("Click", parameters);
    repository.addDiscoveredDevice(DiscoveredDevice("mouse1", DeviceType::MOUSE, {}));
    EXPECT_EQ(messageOf<std::invalid_argument>([&] { idResultXMLifier.addID_ResultContent(root); }),
              "AvailableTestParameterValueTransformer::operator(): value <5> does not begin with '$' or '='");
    EXPECT_EQ(root->getChildElements().size(), 1u) << "what was written stays";
}

TEST_F(ReplyWritersTest, TheCatalogListsEachTestOfADeviceTypeOnce) {
    TestParameters parameters;
    parameters.addParameter("TestAlgorithm", "count",
                            boost::make_shared<NumericParameterSpecifier>("$buttons", "=1", "=9"));
    catalog.add("Click", parameters);
    catalog.add("Press", TestParameters(), DeviceType::KEYBOARD);
    catalog.add("Click", TestParameters());
    catalog.add("Aim", TestParameters());
    CorvaneTC_CatalogModule module(catalog, deviceXMLifier, testXMLifier);
    const std::string reply = module.run("<catalog/>");
    EXPECT_EQ(reply, module.run("<catalog/>"));
    EXPECT_NE(reply.find("defaultValue=\"$buttons\" min=\"1\" max=\"9\""), std::string::npos) << reply;

    std::string names;
    for (const XML_ElementPtr& device : XML_ParserStub().parseString(reply)->getChildElements()) {
        names += device->getAttributes()["name"] + ":";
        for (const XML_ElementPtr& test : device->getChildElements())
            names += " " + test->getAttributes()["name"];
        names += "\n";
    }
    EXPECT_EQ(names, "keyboard: Press\nmouse: Click Aim\n");
}

TEST_F(ReplyWritersTest, ATestResultLeavesAnEmptyLocationOut) {
    const CorvaneTC_TestResultXMLifier writer(eventXMLifier);
    EXPECT_EQ(Utility::stringify(*writer.createTestResultXML("passed", "< 1 ms", 1, EventStatus(), "")),
              "<testResult currentState=\"passed\" testTime=\"&lt; 1 ms\" testDelayTime=\"1\"/>\n");
    EXPECT_EQ(Utility::stringify(*writer.createTestResultXML("failed", "2 ms", 0, Evt::badIndex, "bay 1")),
              "<testResult currentState=\"failed\" testTime=\"2 ms\" testDelayTime=\"0\" "
              "deviceLocation=\"bay 1\">\n"
              "  <info caption=\"msg480\"/>\n"
              "</testResult>\n");
}

}  // namespace
