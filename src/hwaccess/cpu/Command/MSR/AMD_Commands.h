// Commands on the P-state registers of AMD processors. P-state 0 is the fastest.
#pragma once

#include <boost/noncopyable.hpp>

#include "hwaccess/cpu/Command/MSR/MSR_Transport.h"
#include "hwaccess/cpu/Command/RegisterImage.h"

namespace cpu::MSR::AMD {

/// The highest P-state that can be asked for.
constexpr UINT8 MAX_PSTATE_CMD_VALUE = 7;

struct PowerStateCurrentLimitRegister {
    UINT64 currentLimit : 3;
    UINT64 : 1;
    UINT64 maximumValue : 3;
    UINT64 : 57;
};

struct PowerStateControlRegister {
    UINT64 command : 3;
    UINT64 : 61;
};

struct PowerStateStatusRegister {
    UINT64 currentState : 3;
    UINT64 : 61;
};

class PowerStateStatusCommand : boost::noncopyable {
public:
    virtual ~PowerStateStatusCommand() {}
    virtual void execute(MSR_Transport& transport);
    virtual UINT8 getCurrentPowerState();

private:
    RegisterImage<PowerStateStatusRegister> image;
};

class PowerStateControlCommand : boost::noncopyable {
public:
    /// Throws err::SoftwareInvalidArgument above MAX_PSTATE_CMD_VALUE.
    explicit PowerStateControlCommand(UINT8 powerState);
    virtual ~PowerStateControlCommand() {}
    virtual void execute(MSR_Transport& transport);

private:
    UINT8 powerState;
};

class PowerStateCurrentLimitCommand : boost::noncopyable {
public:
    virtual ~PowerStateCurrentLimitCommand() {}
    virtual void execute(MSR_Transport& transport);
    /// The slowest P-state.
    virtual UINT8 getPowerStateMaximumValue();
    /// The fastest P-state allowed now.
    virtual UINT8 getCurrentPowerStateLimit();

private:
    RegisterImage<PowerStateCurrentLimitRegister> image;
};

}  // namespace cpu::MSR::AMD
