// The repository in memory.
#pragma once

#include <map>
#include <set>
#include <utility>

#include "model/DiscoveryRepository.h"

// Holds the devices by value and refers to them elsewhere by identifier or position, never by
// pointer, so the vector may move them as it grows.
class DiscoveryRepositoryImpl : public DiscoveryRepository {
public:
    void addDiscoveredDevice(const DiscoveredDevice& device) override;
    bool hasDiscoveredDevice(const std::string& identifier) const override;
    DiscoveredDevice getDiscoveredDevice(const std::string& identifier) const override;
    DeviceIdentifierList getAllDevices() const override;
    void associate(const std::string& parentIdentifier, const std::string& childIdentifier) override;
    DeviceIdentifierList getParents(const std::string& identifier) const override;
    DeviceIdentifierList getChildren(const std::string& identifier) const override;
    DeviceIdentifierList getDevicesOf(const DeviceType& type,
                                      std::vector<Property> matchProperties) const override;
    DeviceIdentifierList getDevicePropertyValuesOf(const DeviceType& type,
                                                   std::string propertyName) const override;
    bool mergeMatchingDevice(const DiscoveredDevice& newDevice,
                             const std::vector<Property>& matchProperties) override;
    /// Throws std::bad_cast for another implementation.
    void swap(DiscoveryRepository& other) override;

private:
    // In order of addition, which decides the order of query results and which device a merge
    // picks.
    std::vector<DiscoveredDevice> devices;
    std::map<std::string, std::size_t> positions;                // of the devices, by identifier
    // Serves to detect a repeated link; the lists below answer the queries.
    std::set<std::pair<std::string, std::string>> associations;  // parent and child
    // Keyed by the child; each list is in the order in which the links were made. A device without
    // parents has no entry.
    std::map<std::string, DeviceIdentifierList> parents;
    // The same links keyed by the parent. An entry here needs its counterpart in the map above.
    std::map<std::string, DeviceIdentifierList> children;
};
