#include "events/EventStatus.h"

#include <gtest/gtest.h>

#include <limits>

#include "events/Evt.h"
#include "events/Msg.h"
#include "support/FailingAllocations.h"

namespace {

TEST(EventStatusTest, FailsOnlyByAFailureEvent) {
    EventStatus status;
    EXPECT_FALSE(status.hasFailureEvents());
    EXPECT_THROW(status.getEventByIndex(0), std::out_of_range);
    status.append(Evt::cacheCoherencyBufferOverflow);
    status.append(Evt::badOperationCode);
    EXPECT_FALSE(status.hasFailureEvents());
    status.append(EventStatus(Evt::operationException));
    FailingAllocations allocations;
    const bool hasFailed = status.hasFailureEvents();
    EXPECT_FALSE(allocations.end());
    EXPECT_TRUE(hasFailed);
    EXPECT_EQ(status.getEventsByCategory(EventCategorySet(WARNING)),
              std::vector<Event>{Evt::cacheCoherencyBufferOverflow});
}

TEST(EventStatusTest, FindsEventsByKeyWhateverTheirDetails) {
    const Event one = Evt::operationException + Msg::filename % "a";
    const Event two = Evt::operationException + Msg::filename % "b";
    EventStatus status(one);
    status.append(Evt::badIndex);
    status.append(std::vector<Event>{two, two});
    EXPECT_TRUE(status.hasEventWithKeyOf(Evt::operationException));
    EXPECT_FALSE(status.hasEventWithKeyOf(Evt::failedOperation));
    EXPECT_EQ(status.getEventsByKeyOf(Evt::operationException), (std::vector<Event>{one, two, two}));
    EXPECT_TRUE(Evt::operationException.getDetails().empty()) << "constants never change";

    EXPECT_EQ(Event(EventKey(5, FAILURE)), Event(EventKey(5, WARNING)));
    status.append(status);
    EXPECT_EQ(status.getEventCount(), 8u);
}

TEST(UserMessageTest, ComparesKeyTypesAndValuesOfParameters) {
    const UserMessage message = Msg::actualExpected % 5 % "abc";
    EXPECT_EQ(message, Msg::actualExpected % 5 % "abc");
    EXPECT_NE(message, Msg::actualExpected % "abc" % 5);
    EXPECT_NE(message, Msg::operands % 5 % "abc");
    EXPECT_NE(Msg::sensorN % UINT16(7), Msg::sensorN % UINT32(7));
    EXPECT_EQ(Msg::sensorN % 0.0, Msg::sensorN % -0.0);
    const UserMessage notANumber = Msg::sensorN % std::numeric_limits<double>::quiet_NaN();
    EXPECT_NE(notANumber, notANumber);

    UserMessage mismatched = Msg::sensorN;
    mismatched.addParameter(std::string("5"), UserMessage::INT);
    EXPECT_THROW((void)(mismatched == mismatched), boost::bad_any_cast);
}

}  // namespace
