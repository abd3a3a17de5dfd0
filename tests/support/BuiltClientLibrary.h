// The client library of the simulated management processor's channel, where it is built.
#pragma once

#include <boost/make_shared.hpp>

#include "mgmt/SMIF/ChannelInterfaceMessenger.h"
#include "support/FakeInterprocessOperations.h"
#include "support/RunDirectory.h"

class BuiltClientLibraryFactory : public DynamicLibraryConnectionFactory {
public:
    DynamicLibraryConnectionPtr createDynamicLibraryConnection(const std::string& name) override {
        return DynamicLibraryConnectionFactory::createDynamicLibraryConnection(getBuildDirectory() /
                                                                               "management_processor" / name);
    }
};

/// A messenger to the simulated management processor. Its sequence numbers are the same in each run.
inline boost::shared_ptr<Tavo::ChannelInterfaceMessenger> createBuiltMessenger(
    const TimeOperationsPtr& timeOperations) {
    return boost::make_shared<Tavo::ChannelInterfaceMessenger>(
        boost::make_shared<Tavo::ChannelInterfaceConnection>(boost::make_shared<BuiltClientLibraryFactory>(),
                                                             timeOperations),
        timeOperations, boost::make_shared<RandomNumberGenerator<UINT16>>(1, 0, 0xFFFF),
        boost::make_shared<FakeInterprocessOperations>());
}
