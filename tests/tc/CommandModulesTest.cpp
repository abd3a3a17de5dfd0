#include "tc/CorvaneTC_RunTestModule.h"

#include <gtest/gtest.h>

#include <boost/make_shared.hpp>

#include <functional>
#include <vector>

#include "datafiles/XML_DiscoveryRepositoryDataSource.h"
#include "descriptors/DeviceDescriptorManager.h"
#include "events/Canceled.h"
#include "events/Evt.h"
#include "events/Msg.h"
#include "files/FileSystemOperations.h"
#include "foundation/OnScopeExit.h"
#include "hwaccess/cpu/discovery/DiscoveryAlgorithm.h"
#include "hwaccess/cpu/tests/OwedSettings.h"
#include "hwaccess/cpu/tests/TestBuilder.h"
#include "model/DiscoveryRepositoryImpl.h"
#include "support/FakeEventTable.h"
#include "support/FakeTimeOperations.h"
#include "support/KeyStringifier.h"
#include "support/RecordingCallback.h"
#include "support/TemporaryDirectory.h"
#include "tc/CPU_TestCatalog.h"
#include "tc/CorvaneTC_AdapterUtility.h"
#include "tc/CorvaneTC_ID_Module.h"
#include "tc/ID_ResultXMLifier.h"
#include "tc/TestResultXMLifier.h"

namespace {

/// What each attempt does; the last one again and again.
typedef std::vector<std::function<void(UI_Facade&)>> Script;

class ScriptedTest : public Test, public TestAlgorithm {
public:
    explicit ScriptedTest(const Script& script) : script(script) {}
    TestAlgorithm& getTestAlgorithm() override { return *this; }
    void run(UI_Facade& facade) override { script[std::min(attempts++, script.size() - 1)](facade); }

    std::size_t attempts = 0;

private:
    Script script;
};

class ScriptedTestBuilder : public TestBuilder {
public:
    TestPtr build(const TestParameters& given) override {
        parameters = given;
        return test = boost::make_shared<ScriptedTest>(script);
    }

    Script script;
    TestParameters parameters;
    boost::shared_ptr<ScriptedTest> test;
};

class InBay : public DeviceDescriptorManager {
public:
    std::string getFriendlyName(const DiscoveredDevice&) const override { return ""; }
    std::string getDescription(const DiscoveredDevice&) const override { return ""; }
    std::string getLocation(const DiscoveredDevice&) const override { return "socket 1"; }
};

/// Writes a device for each that the repository holds.
class Identifiers : public ID_ResultXMLifier {
public:
    explicit Identifiers(const DiscoveryRepository& repository) : repository(repository) {}
    void addID_ResultContent(XML_ElementPtr element) const override {
        for (const std::string& identifier : repository.getAllDevices()) element->addChildElement(identifier);
    }

private:
    const DiscoveryRepository& repository;
};

class ScriptedDiscovery : public DiscoveryAlgorithm {
public:
    void run(UI_Facade& facade) override { script(facade); }

    std::function<void(UI_Facade&)> script;
};

class CommandModulesTest : public testing::Test {
protected:
    CommandModulesTest() {
        runTestModule.setCallback(RecordingCallback::call);
        idModule.setCallback(RecordingCallback::call);
        discovery.script = [this](UI_Facade&) { repository.addDiscoveredDevice(device); };
    }

    /// Runs a test that `id` has saved the device for.
    std::string runTest(const Script& script, const std::string& attributes = "") {
        idModule.run("<id tcSaveFilename=\"" + directory / "devices.xml" + "\"/>");
        host.documents.clear();
        builder.script = script;
        return runTestModule.run("<runTest tcLoadFilename=\"" + directory / "devices.xml" +
                                 "\" device=\"processorPackage1\" test=\"FloatingPointOperation\"" +
                                 attributes + "/>");
    }

    const DiscoveredDevice device{"processorPackage1",
                                  DeviceType::PROCESSOR_PACKAGE,
                                  {{"logicalProcessorSet", "0"}, {"packageID", "0"}}};
    TemporaryDirectory directory;
    RecordingCallback host;
    KeyStringifier stringifier;
    FakeEventTable eventTable;
    FakeTimeOperations time;
    const FileSystemOperationsPtr files = FileSystemOperationsFactory().create();
    XML_DiscoveryRepositoryDataSource dataSource;
    DiscoveryRepositoryImpl repository;
    const cpu::CPU_TestCatalog catalog;
    ScriptedTestBuilder builder;
    InBay descriptors;
    CorvaneTC_EventXMLifier eventXMLifier{stringifier, eventTable};
    CorvaneTC_TestResultXMLifier testResultXMLifier{eventXMLifier};
    cpu::OwedSettings owedSettings{boost::make_shared<FakeTimeOperations>(), [] {},
                                   boost::make_shared<FileLock>("")};
    CorvaneTC_RunTestModule runTestModule{stringifier,        dataSource,  catalog, builder,
                                          testResultXMLifier, *files,      time,    descriptors,
                                          repository,         owedSettings};
    ScriptedDiscovery discovery;
    Identifiers identifiers{repository};
    CorvaneTC_ID_Module idModule{stringifier, eventTable,  discovery, repository,
                                 dataSource,  identifiers, *files};
};

const auto pass = [](UI_Facade&) {};
const auto fail = [](UI_Facade& facade) { facade.reportEvent(Evt::cacheCoherencyFailure); };
const auto cancel = [](UI_Facade&) { throw Canceled(); };
const auto crash = [](UI_Facade&) { throw std::runtime_error("why"); };

std::string result(const std::string& state, const std::string& time, int delay,
                   const std::string& events = "") {
    const std::string head = "<testResult currentState=\"" + state + "\" testTime=\"" + time +
                             "\" testDelayTime=\"" + std::to_string(delay) + "\" deviceLocation=\"socket 1\"";
    return events.empty() ? head + "/>\n" : head + ">\n" + events + "</testResult>\n";
}

const std::string INCOHERENT = "  <error caption=\"msg229\" errorCode=\"F229\"/>\n";
const std::string CRASHED = "  <error caption=\"msg62\" errorCode=\"F62\">msg186 why&#10;</error>\n";

TEST_F(CommandModulesTest, AttemptsDecideTheVerdict) {
    struct Case {
        const char* name;
        Script script;
        const char* attributes;
        std::string reply;
        std::size_t attempts;
    };
    const auto failTwiceThenCancel = [](UI_Facade& facade) {
        fail(facade);
        fail(facade);
        cancel(facade);
    };
    const Case cases[] = {
        {"Passes", {pass}, "", result("passed", "&lt; 1 ms", 1), 1},
        {"PassesAtLast", {fail, pass}, "", result("passed", "1 ms", 1), 2},
        {"FailsEachTime",
         {fail},
         " retries=\"2\" retryDelayInMilliseconds=\"1000\"",
         result("failed", "00:00:03", 1000, INCOHERENT),
         3},
        {"Crashes", {crash}, " retries=\"0\"", result("failed", "1 ms", 1, CRASHED), 1},
        {"IsCanceled", {cancel, fail}, "", result("canceled", "&lt; 1 ms", 1), 1},
        {"IsCanceledAfterAFailure", {fail, cancel}, "", result("canceled", "1 ms", 1, INCOHERENT), 2},
        {"IsCanceledAfterTheSameFailureOfTwoProcessors",
         {fail, failTwiceThenCancel},
         "",
         result("canceled", "1 ms", 1, INCOHERENT + INCOHERENT),
         2},
    };
    for (const Case& row : cases) {
        SCOPED_TRACE(row.name);
        EXPECT_EQ(runTest(row.script, row.attributes), row.reply);
        EXPECT_EQ(builder.test->attempts, row.attempts);
        EXPECT_EQ(host.documents.back(), "<diagUpdate percentComplete=\"100\"/>\n");
    }
    EXPECT_EQ(builder.parameters.getParameterValue("DeviceOperations", "packageID"), "0");
}

TEST_F(CommandModulesTest, WhatFailsBeforeTheTestIsItsFailure) {
    EXPECT_NE(runTest({pass}, " retries=\"6\"").find("Value is above the maximum value"), std::string::npos);
    const std::string reply = runTestModule.run("<runTest tcLoadFilename=\"" + directory / "devices.xml" +
                                                "\" device=\"x\" test=\"y\"/>");
    EXPECT_EQ(reply.find("<testResult currentState=\"failed\" testTime=\"&lt; 1 ms\" testDelayTime=\"1\">"),
              0u)
        << reply;
    EXPECT_NE(reply.find("device identifier 'x' not found."), std::string::npos) << reply;
}

TEST_F(CommandModulesTest, AHostCanCancelAtTheFirstReportOfEachAttempt) {
    for (const auto& [attempt, events] : {std::pair(1u, ""), {2u, INCOHERENT.c_str()}}) {
        unsigned int begun = 0;
        host.respond = [&, last = attempt](const std::string& document) -> const char* {
            if (document == "<diagUpdate percentComplete=\"0\"/>\n" && ++begun == last) throw Canceled();
            return nullptr;
        };
        EXPECT_EQ(runTest({fail}), result("canceled", attempt == 1 ? "&lt; 1 ms" : "1 ms", 1, events));
        EXPECT_EQ(builder.test->attempts, attempt - 1);
    }
}

TEST_F(CommandModulesTest, ACanceledTestStillTellsWhatHasFailed) {
    host.respond = [](const std::string& document) -> const char* {
        if (document == "<bogus/>\n") throw Canceled();
        return nullptr;
    };
    const auto leaveCapped = [](UI_Facade& facade) {
        const OnScopeExit restore([&] {
            EventStatus status = Evt::badIndex;
            status.append(Evt::operationException);
            facade.reportEventStatus(status);
        });
        fail(facade);
    };
    EXPECT_EQ(
        runTest({leaveCapped}),
        result("canceled", "&lt; 1 ms", 1, INCOHERENT + "  <error caption=\"msg62\" errorCode=\"F62\"/>\n"));
}

TEST_F(CommandModulesTest, WhatTestsLeaveChangedIsPutBackOrToldInTheReply) {
    std::string value = "old";
    int refusals = 0;
    int tries = 0;
    const auto read = [&](std::string& present) {
        present = value;
        return EventStatus();
    };
    const auto write = [&](const std::string& wanted) {
        if (wanted == "old" && ++tries <= refusals) return EventStatus(Evt::cacheCoherencyFailure);
        value = wanted;
        return EventStatus();
    };
    const cpu::ServerSetting setting = {"", Msg::powerRegulatorStays, read, write};
    const auto change = [&](UI_Facade& facade) {
        facade.reportEventStatus(owedSettings.runAndRestore(facade, [&](EventStatus&) {
            owedSettings.save(setting);
            owedSettings.change(setting, "new");
        }));
    };
    const std::string changed =
        "  <warning caption=\"msg631\" errorCode=\"F631\">msg2779 new old&#10;</warning>\n";
    // On one server, one after the other.
    const struct {
        const char* name;
        Script script;
        unsigned int canceledAttempt;
        int refusals;
        std::string reply;
        int tries;
        const char* value;
    } cases[] = {
        {"ByTheNextAttempt", {change}, 0, 3, result("passed", "1 ms", 1), 5, "old"},
        {"AfterACancelBetweenAttempts", {change}, 2, 3, result("canceled", "1 ms", 1, INCOHERENT), 4, "old"},
        {"NotAtAll", {change}, 0, 99, result("failed", "2 ms", 1, changed + INCOHERENT), 9, "new"},
        {"NotByAnotherTest", {pass}, 0, 99, result("passed", "&lt; 1 ms", 1, changed), 3, "new"},
        {"ByAnotherTest", {pass}, 0, 0, result("passed", "&lt; 1 ms", 1), 1, "old"},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.name);
        unsigned int begun = 0;
        host.respond = [&](const std::string& document) -> const char* {
            if (document == "<diagUpdate percentComplete=\"0\"/>\n" && ++begun == row.canceledAttempt)
                throw Canceled();
            return nullptr;
        };
        refusals = row.refusals;
        tries = 0;
        EXPECT_EQ(runTest(row.script), row.reply);
        EXPECT_EQ(tries, row.tries);
        EXPECT_EQ(value, row.value);
    }
}

TEST_F(CommandModulesTest, CommandsInTheCallbackOfAPowerTestLeaveItsSettings) {
    std::string value = "old";
    const cpu::ServerSetting setting = {
        "", Msg::powerRegulatorStays, [&](std::string& present) { return present = value, EventStatus(); },
        [&](const std::string& wanted) { return value = wanted, EventStatus(); }};
    std::vector<std::string> replies;
    const auto change = [&](UI_Facade& facade) {
        facade.reportEventStatus(owedSettings.runAndRestore(facade, [&](EventStatus&) {
            owedSettings.save(setting);
            owedSettings.change(setting, "new");
            facade.reportProgress(50);
            EXPECT_EQ(value, "new");
        }));
    };
    host.respond = [&](const std::string& document) -> const char* {
        if (document != "<diagUpdate percentComplete=\"50\"/>\n") return nullptr;
        for (const Script& inner : {Script{pass}, Script{change}}) replies.push_back(runTest(inner));
        return nullptr;
    };
    EXPECT_EQ(runTest({change}), result("passed", "2 ms", 1));
    EXPECT_EQ(value, "old");
    EXPECT_EQ(replies,
              (std::vector<std::string>{
                  result("passed", "&lt; 1 ms", 1),
                  result("failed", "2 ms", 1, "  <error caption=\"msg645\" errorCode=\"F645\"/>\n")}));
}

TEST_F(CommandModulesTest, TheVerdictOutlivesTheLastReport) {
    host.respond = [](const std::string& document) -> const char* {
        if (document == "<diagUpdate percentComplete=\"100\"/>\n") throw Canceled();
        return nullptr;
    };
    EXPECT_EQ(runTest({fail}, " retries=\"0\""), result("failed", "1 ms", 1, INCOHERENT));
}

TEST_F(CommandModulesTest, EachDiscoveryStartsAnew) {
    const std::string once = "<idResult>\n  <processorPackage1/>\n</idResult>\n";
    EXPECT_EQ(idModule.run("<id/>"), once);
    EXPECT_EQ(idModule.run("<id/>"), once);
}

TEST_F(CommandModulesTest, FailedStepsOfADiscoveryAreEventsOfItsReply) {
    discovery.script = [this](UI_Facade& facade) {
        repository.addDiscoveredDevice(device);
        facade.reportEvent(Evt::badIndex);
        throw std::runtime_error("why");
    };
    const std::string reply =
        idModule.run("<id tcSaveFilename=\"" + directory / "missing/devices.xml" + "\"/>");
    EXPECT_NE(reply.find("<processorPackage1/>\n  <info caption=\"msg480\"/>"), std::string::npos) << reply;
    EXPECT_NE(reply.find("CorvaneTC_ID_Module::run: caught exception from discoveryAlgorithm.run() - why"),
              std::string::npos)
        << reply;
    EXPECT_NE(reply.find("saveRepository( discoveryRepository, textFileAccessor ) - FileOpenError"),
              std::string::npos)
        << reply;

    discovery.script = cancel;
    EXPECT_THROW(idModule.run("<id/>"), Canceled);
}

TEST(CorvaneTC_AdapterUtilityTest, ElapsedTimesAreShort) {
    using namespace boost::posix_time;
    using CorvaneTC_AdapterUtility::formatElapsedTime;
    EXPECT_EQ(formatElapsedTime(microseconds(400)), "< 1 ms");
    EXPECT_EQ(formatElapsedTime(microseconds(999900)), "999 ms");
    EXPECT_EQ(formatElapsedTime(seconds(1)), "00:00:01");
    EXPECT_EQ(formatElapsedTime(hours(100) + minutes(1) + milliseconds(1900)), "100:01:01");
}

}  // namespace
