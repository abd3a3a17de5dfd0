// The built library as a host meets it.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <functional>
#include <set>
#include <sstream>
#include <stdexcept>

#include "LoadedComponent.h"
#include "events/Canceled.h"
#include "support/RunCommand.h"
#include "support/TemporaryDirectory.h"

namespace {

namespace fs = std::filesystem;

const char CONFIG[] = "<testComponent component='cpu'/>";

/// A copy of all that the build stages.
struct RunDirectory : TemporaryDirectory {
    RunDirectory() {
        fs::copy(LoadedComponent::builtLibrary().parent_path(), getPath(), fs::copy_options::recursive);
    }
};

class EntryPointsTest : public testing::Test {
protected:
    EntryPointsTest() { fs::current_path(directory.getPath()); }
    ~EntryPointsTest() override { fs::current_path(before); }

    const fs::path before = fs::current_path();
    const RunDirectory directory;
    const LoadedComponent component{directory / "cpu.so"};
};

TEST_F(EntryPointsTest, ExportsItsFunctionsAndTheExceptionThatHostsCatch) {
    std::set<std::string> names;
    std::istringstream list(runCommand("nm -D --defined-only --format=posix cpu.so"));
    for (std::string line; std::getline(list, line);) {
        const std::string name = line.substr(0, line.find(' '));
        names.insert(name.find("8Canceled") == std::string::npos ? name : "Canceled");
    }
    EXPECT_THAT(names,
                testing::ElementsAre("Canceled", "ExecuteXMLCommand", "FreeLastExecuteXMLCommandResult",
                                     "FreeLastSetCallbackResult", "Initialize", "InitializeTCTranslator",
                                     "IsInitialized", "SetCallback", "Uninitialize"));
}

TEST_F(EntryPointsTest, NeedsTheTranslatorFirst) {
    const std::pair<std::string, std::function<void()>> calls[] = {
        {"Initialize", [&] { component.Initialize(CONFIG); }},
        {"Uninitialize", [&] { component.Uninitialize(nullptr); }},
        {"IsInitialized", [&] { component.IsInitialized(); }},
        {"ExecuteXMLCommand", [&] { component.ExecuteXMLCommand("<id/>"); }},
        {"SetCallback", [&] { component.SetCallback(nullptr); }},
        {"FreeLastExecuteXMLCommandResult", [&] { component.FreeLastExecuteXMLCommandResult(); }},
    };
    for (const auto& [name, call] : calls) {
        try {
            call();
            ADD_FAILURE() << name;
        } catch (const std::runtime_error& exception) {
            EXPECT_EQ(exception.what(), name + "(): tcAdapter not initialized");
        }
    }
    component.FreeLastSetCallbackResult();
}

TEST_F(EntryPointsTest, ServesCommandsFromStartToEnd) {
    component.InitializeTCTranslator("");
    EXPECT_FALSE(component.IsInitialized());
    EXPECT_THROW(component.Initialize(nullptr), std::logic_error);
    component.Initialize(CONFIG);
    EXPECT_TRUE(component.IsInitialized());

    static const char* answers[2];  // never released; kept where the leak check sees them
    for (const char*& answer : answers) {
        answer = component.SetCallback(nullptr);
        EXPECT_STREQ(answer, "OK");
    }
    EXPECT_NE(answers[0], answers[1]);

    const char* const version = component.ExecuteXMLCommand("<getDiagVersion a='1'/>");
    const char* const unknown = component.ExecuteXMLCommand("<foo/>");
    EXPECT_STREQ(unknown,
                 "<error caption=\"CorvaneTC_Adapter::executeXML_Command: caught exception from foo\" "
                 "errorCode=\"FAIL001\">Unrecognized command: foo</error>\n");
    component.FreeLastExecuteXMLCommandResult();
    EXPECT_STREQ(version, "<diagVersion>12.43.1115A (x86_64)</diagVersion>");
    for (const char* command : {"<runDiagnosis/>", "<deviceAction/>", "<diagRunBegin/>", "<diagRunEnd/>"})
        EXPECT_EQ(component.execute(command), "<CorvaneTC_StubModuleDummyResult/>");

    try {
        component.ExecuteXMLCommand("<cancelTest/>");
        ADD_FAILURE() << "not canceled";
    } catch (const Canceled& canceled) {
        EXPECT_STREQ(canceled.what(), "Requesting cancelation of a running test");
    }
    component.Uninitialize(nullptr);
    EXPECT_FALSE(component.IsInitialized());
}

TEST_F(EntryPointsTest, StartsOnlyWithTheDataFilesItWasBuiltWith) {
    const fs::path messages = "test_components/cpu_UserMessages.xml";
    fs::rename(messages, "away");
    EXPECT_ANY_THROW(component.InitializeTCTranslator("en"));
    EXPECT_THROW(component.IsInitialized(), std::runtime_error);

    fs::rename("away", messages);
    component.InitializeTCTranslator("en");
    component.Initialize(CONFIG);
    const char* const version = component.ExecuteXMLCommand("<getDiagVersion/>");

    // A failed restart leaves the component as it was.
    fs::resize_file("test_components/cpu_Events.xml", 100);
    ASSERT_ANY_THROW(component.InitializeTCTranslator("en"));
    EXPECT_TRUE(component.IsInitialized());
    EXPECT_STREQ(version, "<diagVersion>12.43.1115A (x86_64)</diagVersion>");
}

TEST_F(EntryPointsTest, ARestartBeginsAnewInItsLanguage) {
    component.InitializeTCTranslator("en");
    component.Initialize(CONFIG);
    const std::string english = component.execute("<catalog/>");
    component.InitializeTCTranslator("de");
    EXPECT_FALSE(component.IsInitialized());
    const std::string german = component.execute("<catalog/>");
    EXPECT_THAT(german, testing::StartsWith("<catResult"));
    EXPECT_NE(german, english);
}

TEST_F(EntryPointsTest, AnUnknownLanguageIsRefused) {
    EXPECT_THROW(component.InitializeTCTranslator("EN"), std::invalid_argument);
    EXPECT_FALSE(component.IsInitialized());
}

}  // namespace
