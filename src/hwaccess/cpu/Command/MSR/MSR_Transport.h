// Moves the model-specific registers of one logical processor.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include "hwaccess/cpu/Command/RegisterFile.h"

namespace cpu::MSR {

/// A register has 8 bytes, little-endian.
class MSR_Transport : boost::noncopyable {
public:
    virtual ~MSR_Transport() {}
    virtual void executeRead(UINT32 registerNumber, ByteBuffer& buffer) = 0;
    virtual void executeWrite(UINT32 registerNumber, const ByteBuffer& buffer) = 0;
};

/// Goes through the msr driver, which works on that processor whatever processor the caller runs on.
class LinuxMSR_Transport : public MSR_Transport {
public:
    LinuxMSR_Transport(IO_ConnectionOperations& operations, unsigned long logicalProcessor);
    void executeRead(UINT32 registerNumber, ByteBuffer& buffer) override {
        file.read(registerNumber, buffer);
    }
    void executeWrite(UINT32 registerNumber, const ByteBuffer& buffer) override {
        file.write(registerNumber, buffer);
    }

private:
    RegisterFile file;
};

class MSR_TransportFactory : boost::noncopyable {
public:
    explicit MSR_TransportFactory(IO_ConnectionOperations& operations) : operations(operations) {}
    virtual ~MSR_TransportFactory() {}
    virtual boost::shared_ptr<MSR_Transport> create(unsigned long logicalProcessor);

private:
    IO_ConnectionOperations& operations;
};

}  // namespace cpu::MSR
