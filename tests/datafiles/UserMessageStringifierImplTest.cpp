/*
 * Checks the class that turns a message key with parameters into text in a chosen language. Its
 * constructor reads the file, compares the checksum and refuses malformed entries; after that a
 * language must be set before getString() works. Missing translations fall back to English, and
 * wrong numbers of parameters throw when the text is rendered.
 */
#include "datafiles/UserMessageStringifierImpl.h"

#include <gtest/gtest.h>

#include <boost/lexical_cast.hpp>

#include "events/Msg.h"
#include "foundation/Utility.h"
#include "support/DebugLogRecorder.h"
#include "support/FailingAllocations.h"
#include "support/MessageOf.h"
#include "support/TextFileInMemory.h"

namespace {

// Builds a file from the given elements together with a stringifier that gets the matching
// checksum, so that tests reach the checks behind that one. The file must be declared first, since
// the stringifier's initialiser reads its contents.
struct Texts {
    explicit Texts(const std::string& elements, const std::string& rootTag = "userMessages")
        : file("<" + rootTag + ">" + elements + "</" + rootTag + ">", "texts.xml"),
          stringifier(file, Utility::checksum(file.contents)) {}

    TextFileInMemory file;
    UserMessageStringifierImpl stringifier;
};

UserMessage message(UINT64 key) {
    return UserMessage(UserMessageKey(key));
}

// Leading zeros in an id do not count, so 0012 is key 12. Its German text is empty on purpose, and
// 186 is the key behind Msg::exceptionMessage.
const std::string MESSAGES = R"(
    <!-- ignored --><other id="1"/>
    <msg id="0012"><fr>un %1%</fr><en>one %1%</en><de></de></msg>
    <msg id="13"><en>%1% of %2%, again %1%, 100%%</en></msg>
    <msg id="14"><en>plain</en></msg>
    <msg id="15"><en>half %</en></msg>
    <msg id="186"><en>%1%</en></msg>)";

TEST(UserMessageStringifierImpl, RendersInTheChosenLanguageOrEnglish) {
    Texts texts(MESSAGES);
    EXPECT_EQ(texts.file.reads, 1);  // else another text could be checked than is used
    UserMessageStringifierImpl& stringifier = texts.stringifier;
    // Key 99 does not exist either, but the missing language is reported first.
    EXPECT_EQ(messageOf<std::domain_error>([&] { stringifier.getString(message(99)); }),
              "UserMessageStringifierImpl::getString: language has not yet been set (via setLanguage())");

    stringifier.setLanguage("fr");
    // A UINT8 is shown as a number and not as the letter A, unlike the char on the next line.
    EXPECT_EQ(stringifier.getString(message(12) % UINT8(65)), "un 65");
    // This message has no French text, so the English one is used. One parameter fills both places
    // of %1%, and %% becomes a single percent sign.
    EXPECT_EQ(stringifier.getString(message(13) % 'A' % 2.5), "A of 2.5, again A, 100%");
    EXPECT_EQ(messageOf<std::invalid_argument>([&] { stringifier.setLanguage("EN"); }),
              "UserMessageStringifierImpl::setLanguage: Invalid language: 'EN'");
    // The refused language has changed nothing: French is still set.
    EXPECT_EQ(stringifier.getString(message(12) % std::string("x")), "un x");
    stringifier.setLanguage("de");
    EXPECT_EQ(stringifier.getString(message(12) % 1ull), "one 1");
    // An empty language is accepted and gives English.
    stringifier.setLanguage("");
    EXPECT_EQ(stringifier.getString(message(12) % -1l), "one -1");
}

TEST(UserMessageStringifierImpl, NoTextIsCutWhenMemoryRunsOut) {
    Texts texts(MESSAGES);
    texts.stringifier.setLanguage("en");
    const std::string name(1000, 'x');
    const UserMessage filled = message(13) % name % 5;
    // The set gathers the results of the runs in which memory fails. A text cut short would be a
    // second element beside the full one. The name of 1000 characters makes sure that strings need
    // memory from the heap.
    EXPECT_EQ(getResultsOf([&] { return texts.stringifier.getString(filled); }),
              std::set<std::string>{name + " of 5, again " + name + ", 100%"});
}

TEST(UserMessageStringifierImpl, AnUnknownKeyIsShownAndLogged) {
    Texts texts(MESSAGES);
    texts.stringifier.setLanguage("en");
    DebugLogRecorder log(dbg::Debugger::getErrDebugStreamer());
    // The parameter is ignored here; an unknown key neither throws nor complains about the number
    // of parameters.
    EXPECT_EQ(texts.stringifier.getString(message(99) % 1), "MSG_99");
    EXPECT_NE(log.take().find("UserMessage key MSG_99 was not found. Panic."), std::string::npos);
}

TEST(UserMessageStringifierImpl, PeopleReadTheBeginningOfAPythonErrorsMessage) {
    Texts texts(MESSAGES);
    texts.stringifier.setLanguage("en");
    const std::string type = "TypeError", trace = "line 1";
    EXPECT_EQ(texts.stringifier.getString(Msg::exceptionMessage % type), "TypeError");
    const std::string longText(299, 'x');
    // An empty message gives way to the type, and of several lines the first one with text is
    // shown. The last case has 299 + 2 = 301 bytes: the final character is dropped whole, not
    // split between its bytes.
    const std::pair<std::string, std::string> cases[] = {
        {"bad", "bad"},
        {"", "TypeError"},
        {"\n<html>\n<body>", "<html>"},
        {longText + "\u00fc", longText},  // a character of two bytes
    };
    // Three parameters meet a text with one placeholder, which would throw for other messages. The
    // trace never appears in the result.
    for (const auto& [message, shown] : cases)
        EXPECT_EQ(texts.stringifier.getString(Msg::exceptionMessage % type % message % trace), shown);
}

TEST(UserMessageStringifierImpl, RefusesAWrongNumberOfParametersAndIllFormedTexts) {
    Texts texts(MESSAGES);
    texts.stringifier.setLanguage("en");
    const auto getErrorOf = [&](const UserMessage& message) {
        return messageOf<std::logic_error>([&] { texts.stringifier.getString(message); });
    };
    const std::string location = "UserMessageStringifierImpl::getString: ";
    EXPECT_EQ(getErrorOf(message(13) % 1), location + "Too few parameters given; actual: 1, expected: 2");
    EXPECT_EQ(getErrorOf(message(14) % 1), location + "Too many parameters given; actual: 1, expected: 0");
    // Such a text gets through the constructor and is refused when it is rendered.
    EXPECT_EQ(getErrorOf(message(15)), location + "format string 'half %' was ill-formed.");
}

TEST(UserMessageStringifierImpl, RefusesFilesThatMakeNoSense) {
    struct Case {
        const char* name;
        const char* elements;
        const char* error;
    };
    // Ids are compared as numbers, so 012 and 12 collide, while the errors quote them as they are
    // written in the file.
    const Case CASES[] = {
        {"NoId", "<msg><en>a</en></msg>", "Invalid id attribute: ''"},
        {"Sign", "<msg id='-1'><en>a</en></msg>", "Invalid id attribute: '-1'"},
        {"LanguageInUpperCase", "<msg id='1'><EN>a</EN></msg>", "Unexpected language tag: 'EN'"},
        {"EmptyEnglish", "<msg id='01'><en></en></msg>",
         "Empty or missing English string for message with key '01'"},
        {"SameKeyTwice", "<msg id='012'><en>a</en></msg><msg id='12'><en>b</en></msg>",
         "A message with key '12' already exists!"},
    };
    for (const Case& c : CASES)
        EXPECT_EQ(messageOf<std::invalid_argument>([&] { Texts texts(c.elements); }),
                  std::string("UserMessageStringifierImpl::handleMsgXML_Element: ") + c.error)
            << c.name;
    // This id is 2 to the power of 64, one more than a UINT64 can hold. The exception is not a
    // std::invalid_argument, so the case stands outside the table.
    EXPECT_THROW(Texts("<msg id='18446744073709551616'><en>a</en></msg>"), boost::bad_lexical_cast);
    EXPECT_EQ(messageOf<std::invalid_argument>([] { Texts texts("", "usermessages"); }),
              "UserMessageStringifierImpl::initialize: Incorrect root tag in file 'texts.xml'; "
              "actual: <usermessages>, expected: <userMessages>");
}

TEST(UserMessageStringifierImpl, RefusesAnAlteredFile) {
    TextFileInMemory file("<userMessages></userMessages>\n", "texts.xml");
    // The file is well formed, so nothing but the wrong checksum can be the cause.
    EXPECT_EQ(messageOf<std::invalid_argument>([&] { UserMessageStringifierImpl(file, 5); }),
              "UserMessageStringifierImpl::initialize: Incorrect checksum of file 'texts.xml'; actual: " +
                  std::to_string(Utility::checksum(file.contents)) + ", expected: 5");
}

}  // namespace
