#pragma once

#include <boost/make_shared.hpp>

#include <atomic>
#include <memory>
#include <string>

#include "mgmt/ManagementProcessorLock.h"
#include "mgmt/RIS/ExitHandler.h"
#include "mgmt/RIS/LibraryResource.h"

class ROM_Manager;
class System;
class Tavo_Manager;

/// A session of the management library.
class RISManager : LibraryResource {
public:
    /// Without a session no interpreter is started and all handles are empty.
    RISManager(bool noSession, bool sessionFlag,
               const InterprocessOperationsPtr& interprocessOperations =
                   boost::make_shared<InterprocessOperations>());
    virtual ~RISManager();

    // When the session couldn't be opened, these throw an err::SoftwareAssertionError whose event says why.
    // They give empty handles for resources that couldn't be built.
    virtual boost::shared_ptr<System> getSystem();
    virtual boost::shared_ptr<Tavo_Manager> getTavo();
    virtual boost::shared_ptr<ROM_Manager> getROM_Manager();

    /// For a process that ends without the destructor, which does it otherwise.
    void logout();

    /// Makes the changes of all resources take effect.
    virtual bool commitAllData();
    /// Whether the last commit was refused: the library may answer with what was only set.
    bool hasUncommittedData() const { return wasCommitRefused; }

    std::unique_ptr<InterprocessScopedLock> createScopedMutexLock();
    void checkValidSession();

private:
    void open(bool sessionFlag);
    /// Logs out if the interpreter ends first, as in a host that is Python.
    void watchExit(const boost::python::api::object& session);
    template <typename Resource>
    boost::shared_ptr<Resource> handOut(const boost::shared_ptr<Resource>& resource);

    const bool noSession;
    const InterprocessOperationsPtr interprocessOperations;
    ManagementProcessorLock managementProcessorLock;
    EventStatus openingStatus;
    std::string sessionLocation;
    bool hasLoggedOut = false;
    std::atomic<bool> wasCommitRefused = false;  // commands run on several threads
    boost::shared_ptr<Tavo_Manager> tavo;
    boost::shared_ptr<ROM_Manager> rom;
    boost::shared_ptr<System> system;
    ExitHandler exitHandler;
};
