// Fan blowout: every present fan is locked at a speed well above its minimum, or released again.
#pragma once

#include <boost/shared_ptr.hpp>

#include "mgmt/SMIF/FanControllerAPML_RegistersHelper.h"
#include "mgmt/SMIF/FanControllerRegistersHelper.h"
#include "mgmt/Tavo_Command.h"

namespace Tavo::FanControllerRegisters {

/// For management processors that support APML.
class SetAPML_RegistersCommand : public Tavo_Command {
public:
    SetAPML_RegistersCommand(const boost::shared_ptr<SMIF::FanControllerAPML_RegistersHelper>& helper,
                             bool blowout)
        : helper(helper), blowout(blowout) {}
    /// Changes nothing unless all fans could be read.
    EventStatus execute() override;

private:
    boost::shared_ptr<SMIF::FanControllerAPML_RegistersHelper> helper;
    bool blowout;
};

/// For all others.
class SetPWM_RegistersCommand : public Tavo_Command {
public:
    SetPWM_RegistersCommand(const boost::shared_ptr<SMIF::FanControllerRegistersHelper>& helper, bool blowout)
        : helper(helper), blowout(blowout) {}
    /// Throws every failure.
    EventStatus execute() override;

private:
    boost::shared_ptr<SMIF::FanControllerRegistersHelper> helper;
    bool blowout;
};

}  // namespace Tavo::FanControllerRegisters
