#include "hwaccess/cpu/Command/MSR/MSR_Transport.h"

#include <boost/make_shared.hpp>

namespace cpu::MSR {

LinuxMSR_Transport::LinuxMSR_Transport(IO_ConnectionOperations& operations, unsigned long logicalProcessor)
    : file(operations, "/dev/cpu/" + std::to_string(logicalProcessor) + "/msr") {}

boost::shared_ptr<MSR_Transport> MSR_TransportFactory::create(unsigned long logicalProcessor) {
    return boost::make_shared<LinuxMSR_Transport>(operations, logicalProcessor);
}

}  // namespace cpu::MSR
