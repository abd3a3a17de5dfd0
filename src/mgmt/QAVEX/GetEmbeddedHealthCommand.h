// The server's fans and power supplies, as the management processor judges them.
#pragma once

#include "mgmt/Fan.h"
#include "mgmt/PowerSupply.h"
#include "mgmt/QAVEX/ScriptCommand.h"

namespace Tavo::QAVEX {

/// The getters throw before a successful `execute`. A false one leaves its argument as it was.
class GetEmbeddedHealthCommand : public ScriptCommand {
public:
    explicit GetEmbeddedHealthCommand(QAVEX_Transport& transport)
        : ScriptCommand(transport, {"read", "GET_EMBEDDED_HEALTH", "GET_EMBEDDED_HEALTH_DATA"}) {}
    virtual bool isFanElementsDetected();
    virtual bool isSupplyElementsDetected();
    virtual bool getFan(const std::string& label, Fan& fan);
    virtual bool getPowerSupply(const std::string& label, powercooling::PowerSupply& powerSupply);
    virtual bool getPowerSupplies(powercooling::PowerSupplies& powerSupplies);
    /// Knows the fan as "Fan 3" or "Fan Block 3"; false for a fan that isn't there.
    virtual bool isFanStatusOK(UINT8 fanNumber);

private:
    void readReply(const XML_ElementPtr& reply, EventStatus& status) override;

    Fans fans;
    powercooling::PowerSupplies powerSupplies;
};

}  // namespace Tavo::QAVEX
