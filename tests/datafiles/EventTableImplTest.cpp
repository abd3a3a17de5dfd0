#include "datafiles/EventTableImpl.h"

#include <gtest/gtest.h>
#include <boost/lexical_cast.hpp>

#include <stdexcept>

#include "events/Errors.h"
#include "events/Msg.h"
#include "foundation/Utility.h"
#include "support/TextFileInMemory.h"

namespace {

std::string errorOf(const std::string& text, int checksumError = 0) {
    TextFileInMemory file(text, "e.xml");
    try {
        EventTableImpl(file, Utility::checksum(text) + checksumError);
    } catch (const std::invalid_argument& error) {
        return error.what();
    }
    return "";
}

TEST(EventTableImplTest, KnowsTheEventsOfTheFile) {
    const std::string text =
        "<events>"
        "<evt id='007' title='70' category='failure'><errorCode>F7</errorCode><repair>71</repair></evt>"
        "<evt id='8' title='80' category='warning'><errorCode>W100</errorCode><repair/></evt>"
        "<evt id='9' title='0' category='information'/>"
        "<evt id='8' title='81' category='warning'><errorCode>W101</errorCode><repair/></evt>"
        "<other id='x'/>"
        "</events>";
    TextFileInMemory file(text);
    const EventTableImpl table(file, Utility::checksum(text));
    EXPECT_EQ(file.reads, 1);  // else another text could be checked than is used

    const Event failure(EventKey(7, FAILURE));
    EXPECT_EQ(table.getTitle(failure), UserMessage(UserMessageKey(70)));
    const Optional<UserMessage> repair = table.getRecommendedRepair(failure);
    ASSERT_TRUE(repair.valid());
    EXPECT_EQ(repair.get(), UserMessage(UserMessageKey(71)));
    EXPECT_EQ(table.getDefectCode(failure), "F7");

    // The later definition counts; an empty repair is none.
    const Event warning(EventKey(8, WARNING));
    EXPECT_EQ(table.getTitle(warning), UserMessage(UserMessageKey(81)));
    EXPECT_FALSE(table.getRecommendedRepair(warning).valid());
    EXPECT_EQ(table.getDefectCode(warning), "W101");

    // The category is the asked event's, not the file's.
    const Event information(EventKey(7, INFORMATION));
    EXPECT_THROW(table.getRecommendedRepair(information), std::invalid_argument);
    EXPECT_THROW(table.getDefectCode(information), std::invalid_argument);

    const UserMessage missing = Msg::missingEventDataMessage % UINT64(17);
    const Event unknown(EventKey(17, FAILURE));
    EXPECT_EQ(table.getTitle(unknown), missing);
    const Optional<UserMessage> unknownRepair = table.getRecommendedRepair(unknown);
    ASSERT_TRUE(unknownRepair.valid());
    EXPECT_EQ(unknownRepair.get(), missing);
    EXPECT_EQ(table.getDefectCode(unknown), "MISSING_EVENT_17");
    EXPECT_EQ(table.getTitle(Event(EventKey(9, INFORMATION))), Msg::missingEventDataMessage % UINT64(9));
}

TEST(EventTableImplTest, RefusesBadEvents) {
    const std::string inEvent = "EventTableImpl::handleEventXML_Element: ";
    const std::string inChildren = "EventTableImpl::handleEventChildrenXML_Elements: ";
    const struct {
        std::string event;
        std::string error;
    } cases[] = {
        {"<evt id='12a' title='1' category='failure'/>", inEvent + "Invalid 'id' attribute: '12a'"},
        {"<evt id='-5' title='1' category='failure'/>", inEvent + "Invalid 'id' attribute: '-5'"},
        {"<evt id='5' category='failure'/>", inEvent + "Invalid 'title' attribute: ''"},
        {"<evt id='5' title='1' category='Failure'/>", inEvent + "Invalid 'category' attribute: 'Failure'"},
        {"<evt id='5' title='1' category='information'><repair/></evt>",
         inChildren + "Non-failure / Non-warning Event with key '5' has a 'repair' element, but should not"},
        {"<evt id='5' title='1' category='information'><errorCode/></evt>",
         inChildren +
             "Non-failure / Non-warning Event with key '5' has an 'errorCode' element, but should not"},
        {"<evt id='5' title='1' category='warning'><repair/></evt>",
         inChildren + "Failure Event with key '5' is missing the 'errorCode' element"},
        {"<evt id='5' title='1' category='failure'><errorCode>F1</errorCode></evt>",
         inChildren + "Failure Event with key '5' is missing the 'repair' element"},
        {"<evt id='5' title='1' category='warning'><errorCode>F100</errorCode><repair/></evt>",
         inChildren + "Failure event with key '5' has invalid 'errorCode' element: 'F100'"},
        {"<evt id='5' title='1' category='warning'><errorCode>W</errorCode><repair/></evt>",
         inChildren + "Failure event with key '5' has invalid 'errorCode' element: 'W'"},
        {"<evt id='5' title='1' category='failure'><errorCode>F1</errorCode><repair>-1</repair></evt>",
         inChildren + "Failure event with key '5' has invalid 'repair' element: '-1'"},
    };
    for (const auto& row : cases) EXPECT_EQ(errorOf("<events>" + row.event + "</events>"), row.error);
    EXPECT_THROW(
        errorOf("<events><evt id='18446744073709551616' title='1' category='information'/></events>"),
        boost::bad_lexical_cast);
}

TEST(EventTableImplTest, AcceptsOnlyTheFileItWasBuiltFor) {
    const std::string text = "<eventList/>";
    const std::string checksum = std::to_string(Utility::checksum(text));
    EXPECT_EQ(errorOf(text, 1), "EventTableImpl::initialize: Incorrect checksum from e.xml, actual: " +
                                    checksum + ", expected: " + std::to_string(Utility::checksum(text) + 1));
    EXPECT_EQ(
        errorOf(text),
        "EventTableImpl::initialize: Incorrect tagname in e.xml, actual: 'eventList', expected: 'events'");
    EXPECT_THROW(errorOf("<events", 1), err::XML_ParsingError);
}

}  // namespace
