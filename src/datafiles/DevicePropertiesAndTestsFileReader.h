// Which properties discovery reports for a device, and which tests this component offers on it.
#pragma once

#include <compare>
#include <map>
#include <set>
#include <string>

#include "datafiles/DiagConfigFileReader.h"
#include "model/DeviceType.h"

class DevicePropertiesAndTestsFileReader : boost::noncopyable {
public:
    struct Property {
        std::string name;
        bool isGroup;
        auto operator<=>(const Property& other) const = default;
    };
    struct Test {
        std::string name;
        auto operator<=>(const Test& other) const = default;
    };
    struct PropertiesTests {
        std::set<Test> tests;
        std::set<Property> properties;
    };

    DevicePropertiesAndTestsFileReader(TextFileAccessorPtr file, DiagConfigFileReaderPtr diagConfig,
                                       const std::string& componentName);
    virtual ~DevicePropertiesAndTestsFileReader() {}
    /// What all products share, with what the named one adds. The first query reads the file; errors in it
    /// are std::domain_error, a missing one is std::invalid_argument.
    virtual PropertiesTests getDevicePropertiesAndTests(const DeviceType& type,
                                                        const std::string& productName) const;
    /// Throws std::domain_error unless the tags are equal.
    virtual void validateTag(const std::string& functionName, const std::string& expectedTag,
                             const std::string& foundTag) const;

private:
    typedef std::map<std::string, PropertiesTests> Products;
    typedef std::map<std::string, Products> Devices;

    void readFile() const;

    TextFileAccessorPtr file;
    mutable Devices devices;
    mutable bool loaded = false;
    DiagConfigFileReaderPtr diagConfig;
    std::string componentName;
    mutable bool encoded = false;
};

typedef boost::shared_ptr<DevicePropertiesAndTestsFileReader> DevicePropertiesAndTestsFileReaderPtr;
