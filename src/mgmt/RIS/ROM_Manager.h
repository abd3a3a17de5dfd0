#pragma once

#include <string>

#include "events/EventStatus.h"
#include "mgmt/RIS/LibraryResource.h"

/// The settings of the server's firmware.
class ROM_Manager : LibraryResource {
public:
    ROM_Manager() = default;
    explicit ROM_Manager(boost::python::api::object session);

    /// Gives the value of "VirtualSerialPort", if that is among them.
    virtual EventStatus getAllBIOS_Settings(std::string& virtualSerialPort);
    virtual ~ROM_Manager() {}
};
