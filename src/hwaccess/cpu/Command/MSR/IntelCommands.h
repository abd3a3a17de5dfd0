// Commands on the model-specific registers of Intel processors.
//
// A read command's accessors throw err::SoftwareAssertionError until an execute() has succeeded. Write
// commands write the whole register without reading it.
#pragma once

#include <boost/noncopyable.hpp>

#include "hwaccess/cpu/Command/MSR/IntelRegisters.h"
#include "hwaccess/cpu/Command/MSR/MSR_Transport.h"
#include "hwaccess/cpu/Command/RegisterImage.h"

namespace cpu::MSR::Intel {

/// The part of the time, in eighths, that the clock runs.
enum ClockModulationDutyCycle : UINT32 {
    DUTY_CYCLE_RESERVED = 0,
    DUTY_CYCLE_1_8 = 1,
    DUTY_CYCLE_2_8 = 2,
    DUTY_CYCLE_3_8 = 3,
    DUTY_CYCLE_4_8 = 4,
    DUTY_CYCLE_5_8 = 5,
    DUTY_CYCLE_6_8 = 6,
    DUTY_CYCLE_7_8 = 7,
    CLOCK_MODULATION_OFF = 8
};

class ClockModulationCommand__Read : boost::noncopyable {
public:
    virtual ~ClockModulationCommand__Read() {}
    virtual void execute(MSR_Transport& transport);
    virtual bool isClockModulationEnabled();
    virtual ClockModulationDutyCycle getClockModulationDutyCycle();

private:
    RegisterImage<ClockModulationRegister> image;
};

class ClockModulationCommand__Set : boost::noncopyable {
public:
    explicit ClockModulationCommand__Set(ClockModulationDutyCycle dutyCycle) : dutyCycle(dutyCycle) {}
    virtual ~ClockModulationCommand__Set() {}
    virtual void execute(MSR_Transport& transport);

private:
    ClockModulationDutyCycle dutyCycle;
};

class PerformanceStatusCommand__Read : boost::noncopyable {
public:
    virtual ~PerformanceStatusCommand__Read() {}
    virtual void execute(MSR_Transport& transport);
    /// In volts.
    virtual float getPStateVoltage();

private:
    RegisterImage<PerformanceStatusRegister> image;
};

class TemperatureTargetCommand : boost::noncopyable {
public:
    virtual ~TemperatureTargetCommand() {}
    virtual void execute(MSR_Transport& transport);
    /// In degrees Celsius.
    virtual UINT8 getTemperatureTarget();

private:
    RegisterImage<TemperatureTargetRegister> image;
};

/// Clears all log bits of the core's register at once.
class ThermalStatusCommand__Clear : boost::noncopyable {
public:
    virtual ~ThermalStatusCommand__Clear() {}
    virtual void execute(MSR_Transport& transport);
};

class ThermalStatusCommand__Read : boost::noncopyable {
public:
    virtual ~ThermalStatusCommand__Read() {}
    virtual void execute(MSR_Transport& transport);
    virtual bool isThermalStatusLogSet();
    virtual bool isCriticalTemperatureStatusActive();
    virtual bool isPROCHOT_OrFORCEPR_LogSet();
    virtual bool isDigitalReadoutReadingValid();
    /// Degrees below the temperature target.
    virtual UINT8 getDigitalReadout();

private:
    RegisterImage<ThermalStatusRegister> image;
};

/// Clears all log bits of the package's register at once.
class PackageThermalStatusCommand__Clear : boost::noncopyable {
public:
    virtual ~PackageThermalStatusCommand__Clear() {}
    virtual void execute(MSR_Transport& transport);
};

class PackageThermalStatusCommand__Read : boost::noncopyable {
public:
    virtual ~PackageThermalStatusCommand__Read() {}
    virtual void execute(MSR_Transport& transport);
    virtual bool isPackageThermalStatusLogSet();
    virtual bool isPackage_PROCHOT_OrFORCEPR_LogSet();
    virtual bool isPackageCriticalTemperatureStatusActive();
    /// Degrees below the temperature target.
    virtual UINT8 getPackageDigitalReadout();

private:
    RegisterImage<PackageThermalStatusRegister> image;
};

class IA32MiscEnableStatusCommand_Read : boost::noncopyable {
public:
    virtual ~IA32MiscEnableStatusCommand_Read() {}
    virtual void execute(MSR_Transport& transport);
    virtual bool isTurboBoostDisabled();

private:
    RegisterImage<IA32MiscEnableRegister> image;
};

}  // namespace cpu::MSR::Intel
