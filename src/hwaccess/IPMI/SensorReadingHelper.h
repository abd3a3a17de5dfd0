// Turns the raw byte that a sensor reports into a value in the sensor's unit.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include "foundation/Types.h"

namespace IPMI {

class SensorReadingHelper : boost::noncopyable {
public:
    virtual ~SensorReadingHelper() {}
    /// `response` is the whole answer that brought the sensor's record. Without a full record, and for
    /// sensors that aren't analog, the raw byte is the value. Throws std::out_of_range for a short one.
    virtual double getComputedReading(const ByteVector& response, UINT8 rawReading) const;
};

typedef boost::shared_ptr<SensorReadingHelper> SensorReadingHelperPtr;

}  // namespace IPMI
