// A test that can be run, once for each attempt.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include "hwaccess/cpu/tests/TestAlgorithm.h"

class Test : boost::noncopyable {
public:
    virtual ~Test() {}
    virtual TestAlgorithm& getTestAlgorithm() = 0;
    /// False when the user cancelled the run. Other exceptions pass.
    bool run(UI_Facade& facade);
};

typedef boost::shared_ptr<Test> TestPtr;
