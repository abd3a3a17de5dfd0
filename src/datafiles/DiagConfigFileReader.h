// How a test component behaves on this machine: factory or field mode, debug level, devices left out.
#pragma once

#include <string>

#include "files/FileAccessors.h"
#include "xml/XML_Element.h"

/// The first question reads the file. A missing one is std::invalid_argument, and the next question tries
/// again.
class DiagConfigFileReader : boost::noncopyable {
public:
    explicit DiagConfigFileReader(TextFileAccessorPtr file);
    virtual ~DiagConfigFileReader() {}
    virtual void parseFile() const;
    virtual bool isFactoryMode() const;
    /// Looks at the first entry whose name contains the component's name.
    virtual bool isDeviceDiscoveryDisabled(std::string componentName, std::string deviceName) const;
    /// 0 to 3; 0 for a bad or missing level. The component's name must be equal.
    virtual UINT16 getTCDebugFlagLevel(std::string componentName) const;

private:
    TextFileAccessorPtr file;
    mutable XML_ElementPtr rootElement;  // null until the file was read
};

typedef boost::shared_ptr<DiagConfigFileReader> DiagConfigFileReaderPtr;
