// One of several ways to verify what a test is about.
#pragma once

#include "events/UI_Facade.h"

namespace cpu {

class TestAlgorithmVerifier : boost::noncopyable {
public:
    virtual ~TestAlgorithmVerifier() {}
    /// Leaves it to the caller to report what it returns.
    virtual EventStatus execute(UI_Facade& facade) = 0;
};

typedef boost::shared_ptr<TestAlgorithmVerifier> TestAlgorithmVerifierPtr;

}  // namespace cpu
