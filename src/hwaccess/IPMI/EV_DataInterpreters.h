// What the environment variables of a management controller say.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include <string>

#include "foundation/Optional.h"
#include "foundation/Types.h"

namespace IPMI {

inline constexpr char TXHORD_EV[] = "TXHORD";  // the boot order of the PCI controllers
inline constexpr char TXHHEM_EV[] = "TXHHEM";  // the redundancy mode of the power supplies

class TXHORD_EV_DataInterpreter : boost::noncopyable {
public:
    virtual ~TXHORD_EV_DataInterpreter() {}
    /// Counts from 1; absent for a controller that isn't listed. Throws err::FirmwareError unless the data
    /// are whole records.
    virtual Optional<UINT8> getControllerBootOrder(const ByteVector& buffer, UINT8 bus, UINT8 device,
                                                   UINT8 function) const;
};

class TXHHEM_EV_DataInterpreter : boost::noncopyable {
public:
    virtual ~TXHHEM_EV_DataInterpreter() {}
    /// "Balanced" or "High Efficiency Mode". Throws err::FirmwareError unless there is one byte.
    virtual Optional<std::string> getRedundantPowerSupplyMode(const ByteVector& buffer) const;
};

class EV_DataInterpreterFactory : boost::noncopyable {
public:
    virtual ~EV_DataInterpreterFactory() {}
    virtual boost::shared_ptr<TXHORD_EV_DataInterpreter> createTXHORD_EV_DataInterpreter() const;
    virtual boost::shared_ptr<TXHHEM_EV_DataInterpreter> createTXHHEM_EV_DataInterpreter() const;
};

typedef boost::shared_ptr<EV_DataInterpreterFactory> EV_DataInterpreterFactoryPtr;

/// Which controller a call is about, for its lines in the debug log.
std::string describeController(UINT8 bus, UINT8 device, UINT8 function);

}  // namespace IPMI
