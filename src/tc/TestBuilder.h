// Makes the test that a set of parameters describes.
#pragma once

#include <boost/noncopyable.hpp>

#include "model/TestParameters.h"
#include "tc/Test.h"

class TestBuilder : boost::noncopyable {
public:
    virtual ~TestBuilder() {}
    /// Throws for a test that it doesn't know or can't make of these parameters.
    virtual TestPtr build(const TestParameters& parameters) = 0;
};
