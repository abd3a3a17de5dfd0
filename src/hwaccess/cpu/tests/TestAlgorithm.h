// The algorithm of one test. It runs once for each attempt: only a fault that was seen may survive a run.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include "events/UI_Facade.h"

class TestAlgorithm : boost::noncopyable {
public:
    virtual ~TestAlgorithm() {}
    /// Reports everything through the facade.
    virtual void run(UI_Facade& facade) = 0;
};

typedef boost::shared_ptr<TestAlgorithm> TestAlgorithmPtr;
