// Moves the registers in the configuration space of one PCI function.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include "hwaccess/cpu/Command/RegisterFile.h"
#include "model/PCI_Header.h"

namespace cpu::ConfigSpace {

/// A register has 4 bytes, little-endian, and is named by its offset.
class ConfigSpaceTransport : boost::noncopyable {
public:
    virtual ~ConfigSpaceTransport() {}
    virtual void executeRead(UINT32 offset, ByteBuffer& buffer) = 0;
    virtual void executeWrite(UINT32 offset, const ByteBuffer& buffer) = 0;
};

class LinuxConfigSpaceTransport : public ConfigSpaceTransport {
public:
    LinuxConfigSpaceTransport(IO_ConnectionOperations& operations, PCI::PCI_Header header);
    void executeRead(UINT32 offset, ByteBuffer& buffer) override { file.read(offset, buffer); }
    void executeWrite(UINT32 offset, const ByteBuffer& buffer) override { file.write(offset, buffer); }

private:
    RegisterFile file;
};

class ConfigSpaceTransportFactory : boost::noncopyable {
public:
    explicit ConfigSpaceTransportFactory(IO_ConnectionOperations& operations) : operations(operations) {}
    virtual ~ConfigSpaceTransportFactory() {}
    virtual boost::shared_ptr<ConfigSpaceTransport> create(PCI::PCI_Header header);

private:
    IO_ConnectionOperations& operations;
};

}  // namespace cpu::ConfigSpace
