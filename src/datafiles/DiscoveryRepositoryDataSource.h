// Carries what discovery found from one command to the next, in a file.
#pragma once

#include "files/FileAccessors.h"
#include "model/DiscoveryRepository.h"

/// Devices, the names and values of their properties, and associations survive; events and captions don't.
class DiscoveryRepositoryDataSource : boost::noncopyable {
public:
    virtual ~DiscoveryRepositoryDataSource() {}
    /// Throws for any fault of the file, also when it was cut off.
    virtual DiscoveryRepositoryPtr loadRepository(const TextFileAccessor& file) const = 0;
    virtual void saveRepository(const DiscoveryRepository& repository, TextFileAccessor& file) const = 0;
};
