#include "tc/CorvaneTC_UI_Facade.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <functional>
#include <stdexcept>
#include <thread>

#include "events/Canceled.h"
#include "events/Errors.h"
#include "events/Evt.h"
#include "events/Msg.h"
#include "support/KeyStringifier.h"
#include "support/MessageOf.h"
#include "support/RecordingCallback.h"

namespace {

class CorvaneTC_UI_FacadeTest : public testing::Test {
protected:
    std::vector<std::string> takeDocuments() { return std::exchange(host.documents, {}); }
    void reply(const char* text) {
        host.respond = [text](const std::string&) { return text; };
    }

    const UserMessage prompt{UserMessageKey(7)};
    const std::vector<UserMessage> choices{Msg::yes, Msg::no};
    KeyStringifier stringifier;
    RecordingCallback host;
    EventStatus events;
    CorvaneTC_UI_Facade facade{"Title", stringifier, RecordingCallback::call, events};
};

TEST_F(CorvaneTC_UI_FacadeTest, ReportsProgressAsPercentage) {
    facade.setProgressTotal(3);
    EXPECT_EQ(takeDocuments(), std::vector<std::string>{"<bogus/>\n"});

    facade.incrementProgress(1);
    facade.incrementProgress(1);
    facade.reportProgress(2);
    facade.reportProgress(4294967295);
    EXPECT_THAT(takeDocuments(), testing::ElementsAre("<diagUpdate percentComplete=\"33\"/>\n",
                                                      "<diagUpdate percentComplete=\"66\"/>\n",
                                                      "<diagUpdate percentComplete=\"66\"/>\n",
                                                      "<diagUpdate percentComplete=\"100\"/>\n"));

    EXPECT_THROW(facade.setProgressTotal(0), std::invalid_argument);
    EXPECT_EQ(takeDocuments().size(), 0u);

    facade.setProgressTotal(4294967295);
    facade.reportProgress(4294967294);
    EXPECT_EQ(takeDocuments().back(), "<diagUpdate percentComplete=\"99\"/>\n");
}

TEST_F(CorvaneTC_UI_FacadeTest, TellsTheOperationInCharactersThatXML_Allows) {
    facade.reportCurrentOperation(prompt % std::string("\x1B"));
    EXPECT_THAT(takeDocuments(), testing::ElementsAre("<diagUpdate OperationCaption=\"msg7 ?\"/>\n"));
}

TEST_F(CorvaneTC_UI_FacadeTest, CollectsEventsAndForgetsThemWhenAnAttemptBegins) {
    facade.reportEvent(Evt::operationException);
    facade.reportEventStatus(EventStatus(Evt::operationException + Msg::yes));
    EXPECT_EQ(events.getEventCount(), 2u);
    EXPECT_THAT(takeDocuments(), testing::ElementsAre("<bogus/>\n", "<bogus/>\n"));

    facade.reportProgress(5);
    takeDocuments();
    facade.beginRun();
    EXPECT_EQ(events.getEventCount(), 0u);
    facade.incrementProgress(1);
    EXPECT_THAT(takeDocuments(), testing::ElementsAre("<diagUpdate percentComplete=\"0\"/>\n",
                                                      "<diagUpdate percentComplete=\"1\"/>\n"));
}

TEST_F(CorvaneTC_UI_FacadeTest, AsksQuestions) {
    reply("<promptResponse value='1'/>");
    facade.setRetry(1);
    EXPECT_EQ(facade.getStringFromUser(prompt), "1");
    EXPECT_EQ(*facade.getChoiceFromUser(prompt, choices), Msg::no);
    facade.setRetry(2);
    facade.getStringFromUser(prompt);
    const std::string tryNumber = stringifier.getString(Msg::tryNumber % 2);
    EXPECT_THAT(takeDocuments(),
                testing::ElementsAre(
                    "<diagPrompt caption=\"Title\" type=\"text\">msg7</diagPrompt>\n",
                    "<diagPrompt caption=\"Title\" type=\"button\">msg7<option caption=\"msg10\"/>\n"
                    "  <option caption=\"msg11\"/>\n</diagPrompt>\n",
                    "<diagPrompt caption=\"Title\" type=\"text\">msg7 " + tryNumber + "</diagPrompt>\n"));

    reply("<promptResponse value='0'/>");
    facade.sendMessageToUser(prompt);
    EXPECT_THROW(facade.getChoiceFromUser(prompt, {}), std::invalid_argument);
    EXPECT_EQ(takeDocuments().size(), 1u);
}

TEST_F(CorvaneTC_UI_FacadeTest, RefusesUselessReplies) {
    const std::string submit = "CorvaneTC_UI_Facade::submitPromptAndGetResponseValue: ";
    const struct {
        const char* reply;
        std::string message;
    } cases[] = {
        {nullptr, submit + "callback returned no response"},
        {"", submit + "callback response is not 'promptResponse' but is ''"},
        {"<x value='0'/>", submit + "callback response is not 'promptResponse' but is 'x'"},
        {"<promptResponse/>", submit + "'promptResponse' tag is missing the 'value' attribute"},
        {"<promptResponse value='2'/>",
         "CorvaneTC_UI_Facade::getChoiceFromUser: value from callback: 2 is not in range of possible "
         "choices: 2"},
        {"<promptResponse value='b'/>", "Utility::our_lexical_cast: bad cast while converting input 'b'"},
    };
    for (const auto& useless : cases) {
        reply(useless.reply);
        EXPECT_EQ(messageOf<std::range_error>([&] { facade.getChoiceFromUser(prompt, choices); }),
                  useless.message);
    }
    reply("no XML");
    EXPECT_THROW(facade.reportProgress(1), err::XML_ParsingError);
}

TEST_F(CorvaneTC_UI_FacadeTest, CancellationPassesAndFreesTheLocks) {
    host.respond = [](const std::string&) -> const char* { throw Canceled(); };
    const std::function<void()> operations[] = {
        [&] { facade.reportEvent(Evt::operationException); },
        [&] { facade.reportEventStatus(Evt::operationException); },
        [&] { facade.reportProgress(1); },
        [&] { facade.setProgressTotal(1); },
        [&] { facade.reportCurrentOperation(prompt); },
        [&] { facade.getStringFromUser(prompt); },
        [&] { facade.beginRun(); },
    };
    for (const auto& operation : operations) EXPECT_THROW(operation(), Canceled);
    EXPECT_EQ(events.getEventCount(), 2u);

    host.respond = nullptr;
    std::thread([&] { facade.beginRun(); }).join();  // waits for ever if a lock is still held
    EXPECT_EQ(events.getEventCount(), 0u);
}

TEST_F(CorvaneTC_UI_FacadeTest, WorksWithoutCallbackExceptForQuestions) {
    CorvaneTC_UI_Facade silent("Title", stringifier, nullptr, events);
    silent.reportCurrentOperation(prompt);
    silent.reportProgress(1);
    silent.reportEvent(Evt::operationException);
    EXPECT_EQ(events.getEventCount(), 1u);
    EXPECT_THROW(silent.getStringFromUser(prompt), std::range_error);
}

}  // namespace
