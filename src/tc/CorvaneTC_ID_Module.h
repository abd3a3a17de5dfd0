// The `id` command: discovers the hardware, saves it for later tests and reports it.
#pragma once

#include "tc/CorvaneTC_Module.h"

class DiscoveryAlgorithm;
class DiscoveryRepository;
class DiscoveryRepositoryDataSource;
class EventTable;
class FileSystemOperations;
class ID_ResultXMLifier;
class UserMessageStringifier;

/// The algorithm fills the repository, and the writer reads it. Failures are events of the reply.
class CorvaneTC_ID_Module : public CorvaneTC_Module {
public:
    CorvaneTC_ID_Module(const UserMessageStringifier& stringifier, const EventTable& eventTable,
                        DiscoveryAlgorithm& algorithm, DiscoveryRepository& repository,
                        const DiscoveryRepositoryDataSource& dataSource,
                        const ID_ResultXMLifier& idResultXMLifier,
                        const FileSystemOperations& fileSystemOperations)
        : stringifier(stringifier),
          eventTable(eventTable),
          algorithm(algorithm),
          repository(repository),
          dataSource(dataSource),
          idResultXMLifier(idResultXMLifier),
          fileSystemOperations(fileSystemOperations) {}
    std::string run(const std::string& xmlCommand) override;
    void setCallback(HostCallback newCallback) override { callback = newCallback; }

private:
    const UserMessageStringifier& stringifier;
    const EventTable& eventTable;
    HostCallback callback = nullptr;
    DiscoveryAlgorithm& algorithm;
    DiscoveryRepository& repository;
    const DiscoveryRepositoryDataSource& dataSource;
    const ID_ResultXMLifier& idResultXMLifier;
    const FileSystemOperations& fileSystemOperations;
};
