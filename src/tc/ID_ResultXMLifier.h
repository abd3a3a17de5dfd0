// Writes all discovered devices, with their associations and available tests, into the reply of `id`.
#pragma once

#include <boost/noncopyable.hpp>

#include "xml/XML_Element.h"

class AssociationXMLifier;
class DeviceXMLifier;
class DiscoveryRepository;
class TestCatalog;
class TestXMLifier;

class ID_ResultXMLifier : boost::noncopyable {
public:
    virtual ~ID_ResultXMLifier() {}
    /// What was written before a failure stays.
    virtual void addID_ResultContent(XML_ElementPtr idResultElement) const = 0;
};

class CorvaneTC_ID_ResultXMLifier : public ID_ResultXMLifier {
public:
    CorvaneTC_ID_ResultXMLifier(const DiscoveryRepository& repository, const TestCatalog& catalog,
                                const DeviceXMLifier& deviceXMLifier, const TestXMLifier& testXMLifier,
                                const AssociationXMLifier& associationXMLifier)
        : repository(repository),
          catalog(catalog),
          deviceXMLifier(deviceXMLifier),
          testXMLifier(testXMLifier),
          associationXMLifier(associationXMLifier) {}
    void addID_ResultContent(XML_ElementPtr idResultElement) const override;

private:
    const DiscoveryRepository& repository;
    const TestCatalog& catalog;
    const DeviceXMLifier& deviceXMLifier;
    const TestXMLifier& testXMLifier;
    const AssociationXMLifier& associationXMLifier;
};
