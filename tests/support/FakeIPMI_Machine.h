// A machine whose IPMI devices are in memory: what the factories of the IPMI operations need.
#pragma once

#include "hwaccess/IPMI/TransportFactory.h"
#include "support/FakeIPMI_Device.h"

struct FakeIPMI_Machine {
    /// A device whose controller tells its identity.
    FakeIPMI_Device& addDevice(const std::string& path = "/dev/ipmi0", UINT16 productID = 0x2102) {
        const auto device = boost::make_shared<FakeIPMI_Device>(path);
        device->answer(0x06, 0x01, 0,
                       {0, 0x20, 0x01, 0x02, 0x30, 0x02, 0xBF, 0x34, 0x02, 0x00, UINT8(productID),
                        UINT8(productID >> 8), 0, 0, 0, 0});
        connections->addDevice(path, device);
        return *device;
    }

    boost::shared_ptr<FakeIO_ConnectionOperations> connections =
        boost::make_shared<FakeIO_ConnectionOperations>();
    IPMI::CommandFactoryPtr commandFactory = boost::make_shared<IPMI::CommandFactory>();
    IPMI::TransportFactoryPtr transportFactory =
        boost::make_shared<IPMI::TransportFactory>(boost::make_shared<Factory>(connections), commandFactory);

private:
    struct Factory : IO_ConnectionOperationsFactory {
        explicit Factory(const boost::shared_ptr<IO_ConnectionOperations>& connections)
            : connections(connections) {}
        boost::shared_ptr<IO_ConnectionOperations> create() override { return connections; }
        boost::shared_ptr<IO_ConnectionOperations> connections;
    };
};
