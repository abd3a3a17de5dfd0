// The `catalog` command: the tests offered on each type of device, whatever hardware there is.
#pragma once

#include "tc/CorvaneTC_Module.h"

class DeviceXMLifier;
class TestCatalog;
class TestXMLifier;

class CorvaneTC_CatalogModule : public CorvaneTC_Module {
public:
    CorvaneTC_CatalogModule(const TestCatalog& catalog, const DeviceXMLifier& deviceXMLifier,
                            const TestXMLifier& testXMLifier)
        : catalog(catalog), deviceXMLifier(deviceXMLifier), testXMLifier(testXMLifier) {}
    std::string run(const std::string& xmlCommand) override;
    void setCallback(HostCallback) override {}

private:
    const TestCatalog& catalog;
    const DeviceXMLifier& deviceXMLifier;
    const TestXMLifier& testXMLifier;
};
