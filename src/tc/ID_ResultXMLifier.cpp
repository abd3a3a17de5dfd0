#include "tc/ID_ResultXMLifier.h"

#include <algorithm>
#include <stdexcept>

#include "foundation/Debugger.h"
#include "model/DiscoveryRepository.h"
#include "tc/AssociationXMLifier.h"
#include "tc/AvailableTestParameterValueTransformer.h"
#include "tc/DeviceXMLifier.h"
#include "tc/TestCatalog.h"
#include "tc/TestXMLifier.h"

void CorvaneTC_ID_ResultXMLifier::addID_ResultContent(XML_ElementPtr idResultElement) const {
    if (!idResultElement)
        throw std::invalid_argument(
            "CorvaneTC_ID_ResultXMLifier::addID_ResultContent has a null idResultElementPtr parameter");
    for (const std::string& identifier : repository.getAllDevices()) {
        const DiscoveredDevice device = repository.getDiscoveredDevice(identifier);
        const XML_ElementPtr element = deviceXMLifier.addDeviceToID_Result(device, idResultElement);

        for (const std::string& child : repository.getChildren(identifier))
            associationXMLifier.addParentAssociatorToDevice(child, element);
        for (const std::string& parent : repository.getParents(identifier)) {
            associationXMLifier.addChildAssociatorToDevice(parent, element);
            associationXMLifier.addParentPropertyToDevice(repository.getDiscoveredDevice(parent), element);
        }

        const std::vector<TestTemplate> templates = catalog.getMatchingTemplates(device);
        for (auto test = templates.begin(); test != templates.end(); ++test)
            if (std::find(test + 1, templates.end(), *test) != templates.end())
                dbg::err(0)
                    << "CorvaneTC_ID_ResultXMLifier::addID_ResultContent(): Found duplicate TestTemplate "
                    << test->getTemplateName() << std::endl;
        for (const TestTemplate& test : templates)
            testXMLifier.addAvailableTestToDevice(test.getTemplateName(), test.getTestProperties(),
                                                  resolveTestParameters(test.getTestParameters(), device),
                                                  element);
    }
}
