#pragma once

#include <string>
#include <vector>

#include "events/EventStatus.h"
#include "mgmt/DIMM.h"
#include "mgmt/RIS/LibraryResource.h"

/// The memory's protection modes, and its modules with their SPD data.
class Memory : LibraryResource {
public:
    Memory() = default;
    explicit Memory(boost::python::api::object system);
    virtual ~Memory() {}

    virtual bool isAmpModeSupported();
    virtual EventStatus getActiveAmpMode(std::string& mode);
    virtual bool isAdvancedEccSupported();
    virtual bool isLockStepSupported();
    virtual bool isIntraSocketMirroringSupported();
    virtual bool isRaidXorSupported();
    virtual bool isOnlineSpareRankSupported();

    /// Hands out a Python object: whoever calls it holds an InterpreterLock until that is released.
    bool getAmpModeSupported(boost::python::api::object& modes);
    /// All modules, appended.
    EventStatus getSpdBytesList(spdBytesCollection& modules);
    /// Those that have a size, appended.
    EventStatus getDimmSpdVector(std::vector<DIMM>& modules);

private:
    bool isSupported(const char* signature, const char* label, const char* attribute);
};
