// Reads the XML of commands and of the host's configuration.
#pragma once

#include <boost/noncopyable.hpp>

#include <string>
#include <vector>

#include "model/TestParameters.h"

typedef std::vector<std::string> StringVector;

/// A text that is no XML throws err::XML_ParsingError; a wrong element, or a required attribute that is
/// missing or empty, std::invalid_argument. What was stored before stays.
class CorvaneTC_XML_Converter : boost::noncopyable {
public:
    virtual ~CorvaneTC_XML_Converter() {}

    /// The name of the root element.
    virtual std::string extractCommandName(const std::string& xmlCommand);
    virtual void parseID_Command(const std::string& xmlCommand, std::string& saveFilename);
    /// Every attribute beyond the three required ones is added as a parameter of the test algorithm.
    virtual void parseRunTestCommand(const std::string& xmlCommand, std::string& loadFilename,
                                     std::string& testName, std::string& deviceIdentifier,
                                     TestParameters& parameters);
    virtual void parseRunDiagnosisCommand(const std::string& xmlCommand, std::string& loadFilename,
                                          std::string& deviceIdentifier, std::string& componentName);
    virtual void parseDeviceActionCommand(const std::string& xmlCommand, std::string& loadFilename,
                                          std::string& deviceIdentifier, std::string& subDeviceIdentifier,
                                          std::string& action);
    /// The devices whose drive carriers the announced tests will use, each once and sorted.
    virtual void parseDiagRunBeginCommand(const std::string& tagName, const std::string& xmlCommand,
                                          std::string& loadFilename, StringVector& deviceIdentifiers);
    /// Empty when the configuration names no component.
    virtual std::string getComponentAttributeValue(const std::string& configurationXML);
};
