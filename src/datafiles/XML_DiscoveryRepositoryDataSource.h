#pragma once

#include "datafiles/DiscoveryRepositoryDataSource.h"

class XML_DiscoveryRepositoryDataSource : public DiscoveryRepositoryDataSource {
public:
    DiscoveryRepositoryPtr loadRepository(const TextFileAccessor& file) const override;
    void saveRepository(const DiscoveryRepository& repository, TextFileAccessor& file) const override;
};
