// Uniformly distributed numbers of an unsigned type. One generator for each user; not synchronised.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/random/mersenne_twister.hpp>
#include <boost/random/uniform_int.hpp>
#include <boost/random/variate_generator.hpp>
#include <boost/scoped_ptr.hpp>
#include <boost/shared_ptr.hpp>

#include <limits>
#include <stdexcept>
#include <string>

#include "foundation/Types.h"

/// Milliseconds since local midnight.
UINT32 getSeedFromClock();

template <typename T>
class RandomNumberGenerator : boost::noncopyable {
public:
    /// Seed 0 takes one from the clock.
    RandomNumberGenerator(UINT32 seed, T min, T max) : seed(seed) {
        if (std::numeric_limits<T>::min() != 0)
            throw std::domain_error("RandomNumberGenerator only works for unsigned types.");
        RandomNumberGenerator::setRange(min, max);
        RandomNumberGenerator::reset();
    }
    virtual ~RandomNumberGenerator() {}

    virtual T getRandomNumber() { return static_cast<T>((*variate)()); }
    /// Both ends belong to the range. Throws std::invalid_argument.
    virtual void setRange(T newMin, T newMax) {
        if (newMin > newMax)
            throw std::invalid_argument("RandomNumberGenerator::setRange: min (" + std::to_string(newMin) +
                                        ") should be <= max (" + std::to_string(newMax) + ")!");
        variate.reset(new Variate(engine, boost::uniform_int<UINT32>(newMin, newMax)));
    }
    /// Starts the sequence of the stored seed again.
    virtual void reset() {
        if (seed == 0) seed = getSeedFromClock();
        engine.seed(seed);
    }
    virtual void reset(UINT32 newSeed) {
        seed = newSeed;
        reset();
    }
    virtual UINT32 getSeed() const { return seed; }

private:
    typedef boost::variate_generator<boost::mt19937&, boost::uniform_int<UINT32>> Variate;

    UINT32 seed;
    boost::mt19937 engine;
    boost::scoped_ptr<Variate> variate;
};

typedef boost::shared_ptr<RandomNumberGenerator<UINT8>> RandomNumberGeneratorPtr;
typedef boost::shared_ptr<RandomNumberGenerator<UINT16>> RandomNumberGeneratorUINT16_Ptr;
