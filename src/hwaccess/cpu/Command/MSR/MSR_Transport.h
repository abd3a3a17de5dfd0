// Moves the model-specific registers of one logical processor.
#pragma once

#include <boost/function.hpp>
#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include "hwaccess/cpu/Command/RegisterFile.h"
#include "os/ThreadOperations.h"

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
    LinuxMSR_Transport(IO_ConnectionOperations& operations, ThreadOperations& threadOperations,
                       unsigned long logicalProcessor);
    void executeRead(UINT32 registerNumber, ByteBuffer& buffer) override;
    void executeWrite(UINT32 registerNumber, const ByteBuffer& buffer) override;

private:
    /// A failure is the processor's when that is gone: Linux takes the file away with it.
    void transfer(const boost::function<void()>& action) const;

    ThreadOperations& threadOperations;
    const unsigned long logicalProcessor;
    RegisterFile file;
};

class MSR_TransportFactory : boost::noncopyable {
public:
    MSR_TransportFactory(IO_ConnectionOperations& operations, ThreadOperations& threadOperations)
        : operations(operations), threadOperations(threadOperations) {}
    virtual ~MSR_TransportFactory() {}
    virtual boost::shared_ptr<MSR_Transport> create(unsigned long logicalProcessor);

private:
    IO_ConnectionOperations& operations;
    ThreadOperations& threadOperations;
};

}  // namespace cpu::MSR
