#include "tc/TestXMLifier.h"

#include <stdexcept>

#include "descriptors/TestDescriptorManager.h"
#include "model/TestParameterNames.h"
#include "tc/XML_Constants.h"

namespace X = XML_Constants;

namespace {

const char* booleanAttributeValue(bool value) {
    return value ? X::TRUE_VALUE : X::FALSE_VALUE;
}

/// Writes the specifiers of a test; its fixed values are nothing that a user could set.
class XML_WritingTestParametersVisitor : public TestParametersVisitor {
public:
    XML_WritingTestParametersVisitor(const XML_ElementPtr& testElement,
                                     const TestParameterDescriptorManager& descriptors)
        : testElement(testElement), descriptors(descriptors) {}

    void visitTestParameters(const TestParameters&) override {
        if (visited)
            throw std::logic_error(
                "XML_WritingTestParametersVisitor has already been called on a TestParameters object");
        visited = true;
    }
    void visitTestParameterValue(const std::string&, const std::string&, const TestParameterValue&) override {
    }
    void visitBoolParameterSpecifier(const std::string& nameSpace, const std::string& name,
                                     const BoolParameterSpecifier& specifier) override {
        createParameterElement(nameSpace, name, "bool", X::BOOL_TYPE_VALUE, specifier);
    }
    void visitEnumParameterSpecifier(const std::string& nameSpace, const std::string& name,
                                     const EnumParameterSpecifier& specifier) override {
        const XML_ElementPtr element =
            createParameterElement(nameSpace, name, "enum", X::ENUM_TYPE_VALUE, specifier);
        for (const std::string& value : specifier.getPossibleValues()) {
            const XML_ElementPtr item = element->addChildElement(X::TEXT_ITEM_XML_TAG);
            item->setAttribute(X::NAME_ATTRIBUTE, value);
            item->setAttribute(X::CAPTION_ATTRIBUTE, value);
        }
    }
    void visitNumericParameterSpecifier(const std::string& nameSpace, const std::string& name,
                                        const NumericParameterSpecifier& specifier) override {
        const XML_ElementPtr element =
            createParameterElement(nameSpace, name, "numeric", X::NUMERIC_TYPE_VALUE, specifier);
        element->setAttribute(X::MIN_ATTRIBUTE, specifier.getMinValue());
        element->setAttribute(X::MAX_ATTRIBUTE, specifier.getMaxValue());
    }
    void visitStringParameterSpecifier(const std::string& nameSpace, const std::string& name,
                                       const StringParameterSpecifier& specifier) override {
        createParameterElement(nameSpace, name, "string", X::STRING_TYPE_VALUE, specifier);
    }

private:
    XML_ElementPtr createParameterElement(const std::string& nameSpace, const std::string& name,
                                          const std::string& kind, const std::string& type,
                                          const TestParameterSpecifier& specifier) {
        if (nameSpace != TestParameterNames::TEST_ALGORITHM)
            throw std::invalid_argument("attempting to make idResult xml " + kind +
                                        " parameter from a test specifier that is in the '" + nameSpace +
                                        "' nameSpace when it should be in the test algorithm nameSpace");
        const XML_ElementPtr element = testElement->addChildElement(X::PARAMETER_XML_TAG);
        element->setAttribute(X::NAME_ATTRIBUTE, name);
        element->setAttribute(X::CAPTION_ATTRIBUTE, descriptors.getFriendlyName(name));
        element->setAttribute(X::TYPE_ATTRIBUTE, type);
        element->setAttribute(X::DEFAULT_VALUE_ATTRIBUTE, specifier.getDefaultValue());
        return element;
    }

    const XML_ElementPtr testElement;
    const TestParameterDescriptorManager& descriptors;
    bool visited = false;
};

}  // namespace

XML_ElementPtr CorvaneTC_TestXMLifier::addAvailableTestToDevice(const std::string& templateName,
                                                                const TestProperties& properties,
                                                                const TestParameters& parameters,
                                                                XML_ElementPtr deviceElement) const {
    if (!deviceElement)
        throw std::invalid_argument(
            "CorvaneTC_TestXMLifier::addAvailableTestToDevice has a null deviceElementPtr parameter");
    const XML_ElementPtr test = deviceElement->addChildElement(X::TEST_XML_TAG);
    const auto setFlag = [&](const std::string& name, bool value) {
        test->setAttribute(name, booleanAttributeValue(value));
    };
    test->setAttribute(X::NAME_ATTRIBUTE, templateName);
    test->setAttribute(X::CAPTION_ATTRIBUTE, testDescriptors.getFriendlyName(templateName));
    setFlag(X::COMPLETE_ATTRIBUTE, properties.complete);
    setFlag(X::FIELD_TEST_ATTRIBUTE, properties.fieldTest);
    setFlag(X::QUICK_ATTRIBUTE, properties.quick);
    setFlag(X::DESTRUCTIVE_ATTRIBUTE, properties.destructive);
    setFlag(X::INTERACTIVE_ATTRIBUTE, properties.interactive);
    setFlag(X::REQUIRES_EQUIPMENT_ATTRIBUTE, properties.requiresEquipment);

    const std::string nameSpace = TestParameterNames::TEST_ALGORITHM;
    const std::string exclusive = TestParameterNames::TestAlgorithm::REQUIRES_EXCLUSIVE_EXECUTION;
    if (parameters.getParameterState(nameSpace, exclusive) == TestParameters::ASSIGNED)
        test->setAttribute(X::SINGLE_THREAD_ATTRIBUTE, parameters.getParameterValue(nameSpace, exclusive));
    else
        setFlag(X::SINGLE_THREAD_ATTRIBUTE, properties.singleThread);

    setFlag(X::LOCAL_ONLY_ATTRIBUTE, properties.localOnly);
    setFlag(X::REQUIRES_MEDIA_ATTRIBUTE, properties.requiresMedia);
    setFlag(X::ROM_TEST_ATTRIBUTE, properties.romTest);
    setFlag(X::REQUIRES_WINDOW_ATTRIBUTE, properties.requiresWindow);

    XML_WritingTestParametersVisitor visitor(test, parameterDescriptors);
    parameters.acceptVisitor(visitor);
    return test;
}
