#include "hwaccess/cpu/tests/TemperatureCheckTestAlgorithm.h"

#include <boost/make_shared.hpp>

#include <gtest/gtest.h>

#include "events/Evt.h"
#include "events/Msg.h"
#include "hwaccess/cpu/tests/CPU_Test.h"
#include "support/RecordingFacade.h"

namespace cpu {
namespace {

/// A temperature of 0 can't be read.
struct Thermometer : DeviceOperations {
    Thermometer(UINT16 maximum, UINT16 current, const EventStatus& maximumStatus)
        : maximum(maximum), current(current), maximumStatus(maximumStatus) {}
    EventStatus getMaximumOperatingTemperature(UINT16& degrees) override {
        degrees = maximum;
        return maximumStatus;
    }
    EventStatus getMinimumOperatingTemperature(UINT16&) override { return {}; }
    EventStatus getCurrentTemperature(UINT16& degrees) override {
        if (current == 0) return Evt::operationException;
        degrees = current;
        return {};
    }

    UINT16 maximum;
    UINT16 current;
    EventStatus maximumStatus;
};

TEST(TemperatureCheckTestAlgorithmTest, ComparesWithTheMaximum) {
    const struct {
        const char* name;
        UINT16 maximum;
        UINT16 current;
        EventStatus maximumStatus;
        std::vector<Event> events;
    } cases[] = {
        {"Equal", 95, 95, {}, {}},
        {"TooHot",
         95,
         96,
         {},
         {Evt::temperatureAboveMaximumThreshold + Msg::actualExpected %
                                                      std::string("96\xC2\xB0"
                                                                  "C") %
                                                      std::string("<=95\xC2\xB0"
                                                                  "C")}},
        {"CurrentUnreadable", 95, 0, {}, {Evt::operationException}},
        {"NoMaximum", 0, 50, {}, {Evt::cpuMaximumOperatingTemperatureInvalid}},
        {"MaximumUnreadable",
         0,
         50,
         Evt::operationException,
         {Evt::cpuMaximumOperatingTemperatureInvalid, Evt::operationException}},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.name);
        CPU_Test test(boost::make_shared<TemperatureCheckTestAlgorithm>(
            boost::make_shared<Thermometer>(row.maximum, row.current, row.maximumStatus)));
        for (const unsigned int cancelAtCall : {0, 1}) {
            RecordingFacade facade;
            facade.cancelAtCall = cancelAtCall;
            EXPECT_EQ(test.run(facade), cancelAtCall == 0);
            EXPECT_EQ(facade.events.getAllEvents(), row.events);
        }
    }
}

}  // namespace
}  // namespace cpu
