#pragma once

#include <boost/shared_ptr.hpp>

#include <string>
#include <vector>

#include "mgmt/RIS/LibraryResource.h"

class LogTavo_Manager;
class NetworkTavo_Manager;

/// The management processor itself.
class Tavo_Manager : LibraryResource {
public:
    Tavo_Manager() = default;
    explicit Tavo_Manager(boost::python::api::object session);

    // Empty handles for what couldn't be built.
    virtual boost::shared_ptr<LogTavo_Manager> getLogTavo_Manager();
    virtual boost::shared_ptr<NetworkTavo_Manager> getNetworkTavo_Manager();

    virtual bool getTavoFirmwareVersion(std::string& version);
    /// Appends a text for each self-test that failed. True when the results could be read.
    virtual bool getTavoSelfTestResults(bool& passed, std::vector<std::string>& failures);

    virtual ~Tavo_Manager() {}

private:
    boost::shared_ptr<LogTavo_Manager> log;
    boost::shared_ptr<NetworkTavo_Manager> network;
};
