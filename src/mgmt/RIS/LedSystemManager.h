#pragma once

#include <string>

#include "mgmt/RIS/LibraryResource.h"

/// The LED that shows which server is meant.
class LedSystemManager : LibraryResource {
public:
    LedSystemManager() = default;
    explicit LedSystemManager(boost::python::api::object system);
    virtual ~LedSystemManager() {}

    virtual bool getUIDState(std::string& state);
    virtual bool setUID_OFF();
    virtual bool setUID_ON();
    bool setUIDState(std::string state);
};
