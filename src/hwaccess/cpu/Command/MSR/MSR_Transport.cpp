/*
 * Reads and writes registers through the processor's msr file. Both directions pass through
 * transfer(), which decides on a failure which error the caller sees.
 */
#include "hwaccess/cpu/Command/MSR/MSR_Transport.h"

#include <boost/make_shared.hpp>

namespace cpu::MSR {

// Processor 3 gets "/dev/cpu/3/msr". The file is first opened here, outside transfer(), so an
// error at this point is passed on unchanged.
LinuxMSR_Transport::LinuxMSR_Transport(IO_ConnectionOperations& operations,
                                       ThreadOperations& threadOperations, unsigned long logicalProcessor)
    : threadOperations(threadOperations),
      logicalProcessor(logicalProcessor),
      file(operations, "/dev/cpu/" + std::to_string(logicalProcessor) + "/msr") {}

void LinuxMSR_Transport::executeRead(UINT32 registerNumber, ByteBuffer& buffer) {
    transfer([&] { file.read(registerNumber, buffer); });
}

void LinuxMSR_Transport::executeWrite(UINT32 registerNumber, const ByteBuffer& buffer) {
    transfer([&] { file.write(registerNumber, buffer); });
}

void LinuxMSR_Transport::transfer(const boost::function<void()>& action) const {
    try {
        action();
    } catch (...) {
        // The result is dropped at once; only the attempt matters. If it throws, its exception
        // replaces the transfer's, otherwise `throw` passes on the original.
        threadOperations.createThreadAffinityContext(logicalProcessor);  // throws for one that is gone
        throw;
    }
}

boost::shared_ptr<MSR_Transport> MSR_TransportFactory::create(unsigned long logicalProcessor) {
    return boost::make_shared<LinuxMSR_Transport>(boost::ref(operations), boost::ref(threadOperations),
                                                  logicalProcessor);
}

}  // namespace cpu::MSR
