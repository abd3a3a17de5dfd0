#include "mgmt/QAVEX/QAVEX_Transport.h"

#include <gtest/gtest.h>

#include <csignal>

#include "events/Errors.h"
#include "support/DebugLogRecorder.h"
#include "support/FakeInterprocessOperations.h"
#include "support/FakeQuilbo.h"
#include "support/MessageOf.h"
#include "xml/XML_ElementStub.h"

namespace {

const char POWER_CAPPING_REFUSAL[] =
    "<!-- ERROR :      STATUS= 0x0067\n     MESSAGE= Power capping information is not available. -->";

class QAVEX_TransportTest : public testing::Test {
protected:
    /// Each child of the reply's root on a line: its name, STATUS and MESSAGE.
    std::string execute() {
        std::string children;
        for (const XML_ElementPtr& child : transport->execute(script)->getChildElements())
            children += child->getTagName() + " " + child->getAttributes()["STATUS"] + " " +
                        child->getAttributes()["MESSAGE"] + "\n";
        return children;
    }
    bool exists(const std::string& name) const { return std::filesystem::exists(quilbo.directory / name); }

    FakeQuilbo quilbo;
    const boost::shared_ptr<FakeInterprocessOperations> locks =
        boost::make_shared<FakeInterprocessOperations>();
    const boost::shared_ptr<Tavo::QAVEX::QAVEX_Transport> transport =
        Tavo::QAVEX::QAVEX_TransportFactory(locks).create();
    const XML_ElementPtr script = boost::make_shared<XML_ElementStub>("QAVEX");
};

TEST_F(QAVEX_TransportTest, PassesScriptAndReplyUnderTheLock) {
    script->addChildElement("LOGIN")->setAttribute("PASSWORD", "se\"cret");
    quilbo.answer("<GET_POWER_CAP/>");
    DebugLogRecorder log(dbg::Debugger::getInfoDebugStreamer());
    EXPECT_EQ(execute(), "RESPONSE 0x0000 No error\nGET_POWER_CAP  \n");
    EXPECT_EQ(execute(), "RESPONSE 0x0000 No error\nGET_POWER_CAP  \n");

    EXPECT_EQ(quilbo.getScript(), "<QAVEX>\n  <LOGIN PASSWORD=\"se&quot;cret\"/>\n</QAVEX>\n");
    EXPECT_EQ(TextFileAccessor(quilbo.directory / "modes").readContents(), "600\n600\n");
    EXPECT_EQ(locks->opened, std::vector<std::string>{"vtuc_bxst_dtcvdkckb"});
    EXPECT_EQ(locks->waits, (std::vector<unsigned int>{300, 300}));
    EXPECT_EQ(locks->held, 0);
    const std::string logged = log.take();
    EXPECT_NE(logged.find("PASSWORD=\"****\""), std::string::npos);
    EXPECT_EQ(logged.find("cret"), std::string::npos);
}

TEST_F(QAVEX_TransportTest, AQuotedPasswordIsMasked) {
    script->addChildElement("LOGIN")->setAttribute("PASSWORD", "s'e<c&ret");
    DebugLogRecorder log(dbg::Debugger::getInfoDebugStreamer());
    // The script's line, as it is, and what a reader of it saw.
    quilbo.program(R"({ echo "<!-- ERROR : STATUS= 0x0001 MESSAGE= $(grep LOGIN "$2") s'e<c&ret -->"
                        echo "<TEXT>s'e&lt;c&amp;ret</TEXT>"; } >"$4")");
    EXPECT_EQ(execute(),
              "RESPONSE 0x0000 No error\nCOMMENT 0x0001 <LOGIN PASSWORD=\"****\"/> ****\nTEXT  \n");
    quilbo.program(R"(echo "$(grep LOGIN "$2")</WRONG>" >"$4")");
    const std::string message = messageOf<err::XML_ParsingError>([&] { execute(); });
    EXPECT_NE(message.find("****"), std::string::npos) << message;
    for (const std::string& text : {message, log.take()})
        EXPECT_EQ(text.find("ret"), std::string::npos) << text;
}

TEST_F(QAVEX_TransportTest, AStatusIsNoPassword) {
    const XML_ElementPtr login = script->addChildElement("LOGIN");
    login->setAttribute("PASSWORD", "0000");
    quilbo.answer(R"(<RESPONSE STATUS="0x0000" MESSAGE="Login 0000"/>)");
    EXPECT_EQ(execute(), "RESPONSE 0x0000 No error\nRESPONSE 0x0000 Login ****\n");
    login->setAttribute("PASSWORD", "0067");
    quilbo.answer(POWER_CAPPING_REFUSAL);
    EXPECT_EQ(execute(),
              "RESPONSE 0x0000 No error\nCOMMENT 0x0067 Power capping information is not available.\n");
}

TEST_F(QAVEX_TransportTest, TheFirstRefusalBecomesAnElement) {
    const struct {
        const char* name;
        std::string reply;
        const char* refusal;
    } cases[] = {
        {"None", "", ""},
        {"PowerCapping", POWER_CAPPING_REFUSAL,
         "COMMENT 0x0067 Power capping information is not available.\n"},
        {"OtherStatusAndSpaces", "<!--ERROR : STATUS= 0x000A\r\n\tMESSAGE= Login \"a\" & 'b' <failed>.\n-->",
         "COMMENT 0x000A Login \"a\" & 'b' <failed>.\n"},
        {"SuccessesAndRemarksBefore",
         std::string("<!-- ready --><!-- ERROR : STATUS= 0x0000 MESSAGE= No error -->") +
             POWER_CAPPING_REFUSAL + "<!-- ERROR : STATUS= 0x0001 MESSAGE= Later -->",
         "COMMENT 0x0067 Power capping information is not available.\n"},
    };
    for (const auto& row : cases) {
        quilbo.answer(row.reply);
        EXPECT_EQ(execute(), std::string("RESPONSE 0x0000 No error\n") + row.refusal) << row.name;
    }
}

TEST_F(QAVEX_TransportTest, OversizedScriptsAreRefusedBeforeAnythingHappens) {
    const std::size_t size = std::string("<QAVEX></QAVEX>\n").length();
    quilbo.answer("");
    script->addTextContent(std::string(2017 - size, 'x'));
    EXPECT_EQ(execute(), "RESPONSE 0x0000 No error\n");

    std::filesystem::remove(quilbo.directory / "script");
    script->addTextContent("x");
    EXPECT_NE(messageOf<err::SoftwareAssertionError>([&] {
                  execute();
              }).find("XML command size greater than allowed"),
              std::string::npos);
    EXPECT_FALSE(exists("script"));
    EXPECT_THROW(transport->execute(XML_ElementPtr()), err::SoftwareAssertionError);
}

TEST_F(QAVEX_TransportTest, NoFailureLeavesTheScriptBehindOrReadsAsSuccess) {
    const struct {
        const char* name;
        const char* commands;
    } cases[] = {
        {"NoReply", "exit 0"},
        {"BrokenOff", ": >\"$4\"; kill -9 $$"},
        {"OnlyARemark", "echo '<!-- The management processor did not answer. -->' >\"$4\"; exit 1"},
        {"Malformed", "echo '<GET_POWER_CAP>' >\"$4\""},
        {"Link", "echo '<A/>' >planted; ln -s planted \"$4\""},
    };
    for (const auto& row : cases) {
        quilbo.directory.write("QAVEX_Transport.out.xml", "<STALE/>");
        quilbo.program(row.commands);
        EXPECT_THROW(execute(), err::Exception) << row.name;
        const auto handler = std::signal(SIGCHLD, SIG_IGN);  // as some hosts do
        EXPECT_THROW(execute(), err::Exception) << row.name;
        std::signal(SIGCHLD, handler);
        EXPECT_FALSE(exists("QAVEX_Transport.in.xml")) << row.name;
        EXPECT_FALSE(exists("QAVEX_Transport.out.xml")) << row.name;
        EXPECT_EQ(locks->held, 0) << row.name;
    }
}

TEST_F(QAVEX_TransportTest, WritesNothingWhereOthersPoint) {
    const std::string victim = quilbo.directory.write("victim", "untouched");
    for (const char* const name :
         {"QAVEX_Transport.in.xml", "QAVEX_Transport.out.xml", "quilbo.stdout", "quilbo.stderr"})
        std::filesystem::create_symlink(victim, quilbo.directory / name);
    quilbo.answer("<A/>");
    execute();
    EXPECT_EQ(TextFileAccessor(victim).readContents(), "untouched");

    // What can't be removed is no reply.
    std::filesystem::create_directory(quilbo.directory / "QAVEX_Transport.out.xml");
    EXPECT_THROW(execute(), err::FileError);
}

}  // namespace
