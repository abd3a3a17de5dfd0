#include "tc/CorvaneTC_CatalogModule.h"

#include <boost/make_shared.hpp>

#include <algorithm>
#include <set>
#include <stdexcept>

#include "foundation/Debugger.h"
#include "foundation/Utility.h"
#include "model/DiscoveredDeviceBuilder.h"
#include "model/ValueTransformingTestParametersVisitor.h"
#include "tc/DeviceXMLifier.h"
#include "tc/TestCatalog.h"
#include "tc/TestXMLifier.h"
#include "xml/XML_ElementStub.h"

namespace {

/// Shows a literal without its mark and the name of a property as it stands: there is no device to ask.
std::string transformCatalogTestParameterValue(const std::string& value) {
    if (value.empty())
        throw std::invalid_argument("CatalogTestParameterValueTransformer::operator(): value <" + value +
                                    "> is empty");
    return value.front() == '=' ? value.substr(1) : value;
}

bool hasLesserDeviceType(const TestTemplate& a, const TestTemplate& b) {
    return a.getDeviceAssociator().getDeviceType() < b.getDeviceAssociator().getDeviceType();
}

}  // namespace

std::string CorvaneTC_CatalogModule::run(const std::string& xmlCommand) {
    dbg::info(0) << "CorvaneTC_CatalogModule::run beginning with xmlCommand=\n" << xmlCommand << std::endl;
    const XML_ElementPtr result = boost::make_shared<XML_ElementStub>("catResult");
    std::vector<TestTemplate> templates = catalog.getAllTemplates();
    std::stable_sort(templates.begin(), templates.end(), hasLesserDeviceType);

    for (auto first = templates.begin(); first != templates.end();) {
        const auto last = std::upper_bound(first, templates.end(), *first, hasLesserDeviceType);
        const DeviceType type = first->getDeviceAssociator().getDeviceType();
        const std::string typeName = DeviceType::toString(type);
        const XML_ElementPtr device = deviceXMLifier.addDeviceToID_Result(
            DiscoveredDeviceBuilderImpl(typeName, type).getDiscoveredDevice(), result);

        std::set<std::string> names;
        for (; first != last; ++first) {
            const std::string name = first->getTemplateName();
            if (!names.insert(name).second) {
                dbg::info(0) << "CorvaneTC_CatalogModule::run: Skipping repeated test template '" << name
                             << "' for device type " << typeName << std::endl;
                continue;
            }
            ValueTransformingTestParametersVisitor visitor(transformCatalogTestParameterValue);
            first->getTestParameters().acceptVisitor(visitor);
            testXMLifier.addAvailableTestToDevice(name, first->getTestProperties(), visitor.getResult(),
                                                  device);
        }
    }

    const std::string reply = Utility::stringify(*result);
    dbg::info(0) << "CorvaneTC_CatalogModule::run ending, returning:\n" << reply << std::endl;
    return reply;
}
