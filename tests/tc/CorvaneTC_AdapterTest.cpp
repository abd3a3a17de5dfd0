#include "tc/CorvaneTC_Adapter.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <boost/make_shared.hpp>

#include <functional>
#include <stdexcept>

#include "events/Canceled.h"
#include "events/Msg.h"
#include "model/Property.h"
#include "support/DebugLogRecorder.h"
#include "support/KeyStringifier.h"
#include "support/TextFileInMemory.h"

namespace {

class Module : public CorvaneTC_Module {
public:
    explicit Module(const std::string& name) : answer([name](const std::string&) { return name; }) {}
    std::string run(const std::string& command) override { return answer(command); }
    void setCallback(HostCallback given) override { callback = given; }

    std::function<std::string(const std::string&)> answer;
    HostCallback callback = nullptr;
};

class DebugLog : public DebuggerInitializer {
public:
    void initialize(const std::string& filename, UINT16 level) override {
        calls += filename + " " + std::to_string(level) + ";";
    }
    void shutdown() override { calls += "shutdown;"; }
    std::string calls;
};

class CorvaneTC_AdapterTest : public testing::Test {
protected:
    ~CorvaneTC_AdapterTest() override {
        Property::INVALID = "(Invalid)";
        Property::NOT_AVAILABLE = "(Not Available)";
    }

    KeyStringifier stringifier;
    Module catalog{"catalog"}, id{"id"}, runTest{"runTest"}, cancelTest{"cancelTest"},
        diagnosis{"runDiagnosis"}, action{"deviceAction"}, version{"getDiagVersion"}, setup{"diagRunBegin"},
        teardown{"diagRunEnd"};
    DebugLog debugLog;
    DiagConfigFileReader configuration{
        boost::make_shared<TextFileInMemory>("<diagconfig><tc name='/opt/x/cpu' debug='2'/></diagconfig>")};
    CorvaneTC_Adapter adapter{stringifier, catalog, id,    runTest,  cancelTest, diagnosis,
                              action,      version, setup, teardown, debugLog,   configuration};
};

TEST_F(CorvaneTC_AdapterTest, DispatchesByRootElement) {
    for (const char* name : {"catalog", "id", "runTest", "cancelTest", "runDiagnosis", "deviceAction",
                             "getDiagVersion", "diagRunBegin", "diagRunEnd"})
        EXPECT_EQ(adapter.executeXML_Command("<" + std::string(name) + " a='1'/>"), name);

    runTest.answer = [](const std::string& command) { return command; };
    EXPECT_EQ(adapter.executeXML_Command("<runTest a='1'/>"), "<runTest a='1'/>");
}

TEST_F(CorvaneTC_AdapterTest, FailuresBecomeErrorReplies) {
    const std::string begin =
        "<error caption=\"CorvaneTC_Adapter::executeXML_Command: caught exception from ";
    EXPECT_EQ(adapter.executeXML_Command("<Catalog/>"),
              begin + "Catalog\" errorCode=\"FAIL001\">Unrecognized command: Catalog</error>\n");
    EXPECT_THAT(adapter.executeXML_Command("catalog"),
                testing::StartsWith(begin + "\" errorCode=\"FAIL001\">"));

    id.answer = [](const std::string&) -> std::string { throw std::runtime_error("a < \x1B"); };
    EXPECT_EQ(adapter.executeXML_Command("<id/>"), begin + "id\" errorCode=\"FAIL001\">a &lt; ?</error>\n");
    id.answer = [](const std::string&) -> std::string { throw 1; };
    EXPECT_EQ(adapter.executeXML_Command("<id/>"),
              begin + "id\" errorCode=\"FAIL001\">An unexpected exception has been caught</error>\n");
}

TEST_F(CorvaneTC_AdapterTest, RepliesStayUntilFreedNewestFirst) {
    const std::string& first = adapter.keepReply("short");
    const char* const text = first.c_str();
    for (int i = 0; i < 100; ++i) adapter.keepReply("id");
    for (int i = 0; i < 100; ++i) adapter.freeLastExecuteXML_CommandResult();
    EXPECT_EQ(first.c_str(), text);
    EXPECT_STREQ(text, "short");
    adapter.freeLastExecuteXML_CommandResult();
    adapter.freeLastExecuteXML_CommandResult();  // nothing left
}

TEST_F(CorvaneTC_AdapterTest, CancellationPasses) {
    cancelTest.answer = [](const std::string&) -> std::string { throw Canceled(); };
    EXPECT_THROW(adapter.executeXML_Command("<cancelTest/>"), Canceled);
}

TEST_F(CorvaneTC_AdapterTest, LogsRepliesExceptThoseThatModulesLog) {
    DebugLogRecorder log(dbg::Debugger::getInfoDebugStreamer());
    for (const char* command : {"<catalog/>", "<id/>"}) adapter.executeXML_Command(command);
    EXPECT_THAT(log.take(), testing::Not(testing::HasSubstr("returning")));
    id.answer = [](const std::string&) -> std::string { throw 1; };
    adapter.executeXML_Command("<id/>");
    EXPECT_THAT(log.take(), testing::HasSubstr("ending, returning:\n<error "));
    adapter.executeXML_Command("<getDiagVersion/>");
    EXPECT_THAT(log.take(), testing::HasSubstr("ending, returning:\ngetDiagVersion"));
}

TEST_F(CorvaneTC_AdapterTest, StartsTheDebugLogOfTheComponent) {
    EXPECT_FALSE(adapter.isInitialized());
    EXPECT_ANY_THROW(adapter.initialize("no XML"));
    EXPECT_FALSE(adapter.isInitialized());
    adapter.initialize("<c component='cpu'/>");
    EXPECT_TRUE(adapter.isInitialized());
    adapter.uninitialize("");
    EXPECT_FALSE(adapter.isInitialized());
    adapter.initialize("<c component='/opt/x/cpu'/>");
    EXPECT_EQ(debugLog.calls, "shutdown;cpu.debug 2;");
}

TEST_F(CorvaneTC_AdapterTest, TranslatesPropertyTextsAndPassesTheCallback) {
    adapter.initializeTC_Translator("de");
    EXPECT_EQ(stringifier.language, "de");
    EXPECT_EQ(Property::INVALID, stringifier.getString(Msg::invalid));
    EXPECT_EQ(Property::NOT_AVAILABLE, stringifier.getString(Msg::notAvailable));

    const HostCallback callback = [](char const*) -> char* { return nullptr; };
    adapter.setCallback(callback);
    EXPECT_EQ(id.callback, callback);
    EXPECT_EQ(runTest.callback, callback);
}

}  // namespace
