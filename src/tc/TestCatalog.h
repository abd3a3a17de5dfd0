// The tests that the component offers.
#pragma once

#include <boost/noncopyable.hpp>

#include <string>
#include <vector>

#include "tc/TestTemplate.h"

class TestCatalog : boost::noncopyable {
public:
    virtual ~TestCatalog() {}
    virtual std::vector<TestTemplate> getMatchingTemplates(const DiscoveredDevice& device) const = 0;
    virtual std::vector<TestTemplate> getAllTemplates() const = 0;
    /// With the parameters that every test takes on this device. Throws std::invalid_argument for a test that
    /// the device isn't offered.
    virtual TestTemplate getTemplate(const DiscoveredDevice& device,
                                     const std::string& templateName) const = 0;
    virtual TestParameters getDeviceParameters(const DiscoveredDevice& device) const = 0;
};
