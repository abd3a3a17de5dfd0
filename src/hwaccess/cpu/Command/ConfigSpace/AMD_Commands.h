// Commands on the northbridge registers of AMD processors.
//
// Accessors throw err::SoftwareAssertionError until an execute() has found data.
#pragma once

#include <boost/noncopyable.hpp>

#include "foundation/Optional.h"
#include "hwaccess/cpu/Command/ConfigSpace/AMD_Registers.h"
#include "hwaccess/cpu/Command/ConfigSpace/ConfigSpaceTransport.h"
#include "hwaccess/cpu/Command/RegisterImage.h"

namespace cpu::ConfigSpace::AMD {

class ReportedTemperatureControlCommand : boost::noncopyable {
public:
    virtual ~ReportedTemperatureControlCommand() {}
    virtual void execute(ConfigSpaceTransport& transport);
    /// Processors without the register show zeros in its place.
    virtual bool isTemperatureReported();
    /// In degrees Celsius.
    virtual UINT16 getCurrentTemperature();

private:
    RegisterImage<ReportedTemperatureControlRegister> image;
};

/// Clears the latched status and leaves the register's other fields as they are.
class HardwareThermalControlCommand__Clear : boost::noncopyable {
public:
    virtual ~HardwareThermalControlCommand__Clear() {}
    virtual void execute(ConfigSpaceTransport& transport);
};

class HardwareThermalControlCommand__Read : boost::noncopyable {
public:
    virtual ~HardwareThermalControlCommand__Read() {}
    virtual void execute(ConfigSpaceTransport& transport);
    /// Processors without the register show zeros in its place.
    virtual bool isPresent();
    virtual bool isHTC_ActiveStatusSet();
    /// In degrees Celsius.
    virtual UINT16 getHTC_TemperatureLimit();

private:
    RegisterImage<HardwareThermalControlRegister> image;
};

/// Reads the first link that is initialised; without one there is no data.
class HyperTransportLinkControlCommand : boost::noncopyable {
public:
    virtual ~HyperTransportLinkControlCommand() {}
    virtual void execute(ConfigSpaceTransport& transport);
    // In bits; empty for a code without a width.
    virtual Optional<unsigned char> getOutgoingLinkWidth() const;
    virtual Optional<unsigned char> getIncomingLinkWidth() const;
    virtual UINT8 getLinkOffset() const;

private:
    RegisterImage<HyperTransportLinkControlRegister> image;
    UINT8 linkOffset = 0;
};

/// Of the same link.
class HyperTransportLinkFrequencyCommand : boost::noncopyable {
public:
    virtual ~HyperTransportLinkFrequencyCommand() {}
    virtual void execute(ConfigSpaceTransport& transport);
    /// In MHz; empty for a code without a frequency.
    virtual Optional<unsigned int> getLinkFrequency() const;

private:
    RegisterImage<HyperTransportLinkFrequencyRegister> frequency;
    RegisterImage<HyperTransportLinkFrequencyExtensionRegister> extension;
};

}  // namespace cpu::ConfigSpace::AMD
