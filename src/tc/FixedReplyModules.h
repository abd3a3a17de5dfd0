// The commands whose answer doesn't depend on what they carry.
#pragma once

#include "tc/CorvaneTC_Module.h"

/// Throws `Canceled`: sent from inside a callback, it ends the running command.
class CorvaneTC_CancelTestModule : public CorvaneTC_Module {
public:
    std::string run(const std::string& xmlCommand) override;
    void setCallback(HostCallback) override {}
};

class CorvaneTC_GetDiagVersionModule : public CorvaneTC_Module {
public:
    std::string run(const std::string& xmlCommand) override;
    void setCallback(HostCallback) override {}
};

/// Acknowledges commands that hosts send to every component and that mean nothing to this one.
class CorvaneTC_StubModule : public CorvaneTC_Module {
public:
    std::string run(const std::string& xmlCommand) override;
    void setCallback(HostCallback) override {}
};
