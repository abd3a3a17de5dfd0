// Makes the test that a set of parameters describes.
#pragma once

#include <boost/noncopyable.hpp>

#include "hwaccess/cpu/tests/Test.h"
#include "model/TestParameters.h"

class TestBuilder : boost::noncopyable {
public:
    virtual ~TestBuilder() {}
    /// Throws for a test that it doesn't know or can't make of these parameters.
    virtual TestPtr build(const TestParameters& parameters) = 0;
};
