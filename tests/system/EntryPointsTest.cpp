// The built library as a host meets it.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <dlfcn.h>
#include <malloc.h>
#include <sched.h>
#include <sys/resource.h>
#include <unistd.h>

#include <boost/regex.hpp>

#include <atomic>
#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <functional>
#include <semaphore>
#include <set>
#include <sstream>
#include <stdexcept>
#include <thread>

#include "LoadedComponent.h"
#include "events/Canceled.h"
#include "simulator/management_processor/State.h"
#include "support/HostsPython.h"
#include "support/MessageOf.h"
#include "support/RunCommand.h"
#include "support/RunDirectory.h"
#include "support/SavedDevices.h"

namespace {

namespace fs = std::filesystem;

const char CONFIG[] = "<testComponent component='cpu'/>";

class EntryPointsTest : public testing::Test {
protected:
    EntryPointsTest() { fs::current_path(directory.getPath()); }
    ~EntryPointsTest() override { fs::current_path(before); }

    /// False on the machine itself, which lacks what a test needs. Then it has run on the simulated server.
    static bool isOnSimulatedServer() {
        if (std::getenv("UMOCKDEV_DIR")) return true;
        runOnSimulatedServer(std::string("system_tests --gtest_filter=EntryPointsTest.") +
                             testing::UnitTest::GetInstance()->current_test_info()->name());
        return false;
    }

    const fs::path before = fs::current_path();
    const RunDirectory directory;
    const LoadedComponent component{copyLibrary()};

private:
    /// For each test a library that nobody has used.
    std::string copyLibrary() const {
        fs::copy(LoadedComponent::builtLibrary(), directory / "cpu.so");
        return directory / "cpu.so";
    }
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
    for (const auto& [name, call] : calls)
        EXPECT_EQ(messageOf<std::runtime_error>(call), name + "(): tcAdapter not initialized");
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

    EXPECT_EQ(messageOf<Canceled>([&] { component.ExecuteXMLCommand("<cancelTest/>"); }),
              "Requesting cancelation of a running test");
    component.Uninitialize(nullptr);
    EXPECT_FALSE(component.IsInitialized());
}

/// A host that cancels at one of the callbacks.
struct CancellingHost {
    static inline const LoadedComponent* component;
    static inline int callbacks;
    static inline int cancelAt;  // counted from 1
    static char* callback(char const*) {
        if (++callbacks == cancelAt) component->ExecuteXMLCommand("<cancelTest/>");  // throws
        return nullptr;
    }
};

std::string readCurrentState(const std::string& reply) {
    boost::smatch state;
    return boost::regex_search(reply, state, boost::regex("currentState=\"(\\w*)\"")) ? state[1].str()
                                                                                      : reply;
}

TEST_F(EntryPointsTest, ATestCanBeCancelledAtEveryCallback) {
    if (!isOnSimulatedServer()) return;
    component.InitializeTCTranslator("en");
    component.Initialize(CONFIG);
    CancellingHost::component = &component;
    // Never released; kept where the leak check sees it.
    [[maybe_unused]] static const char* const answer = component.SetCallback(CancellingHost::callback);

    const std::string saved = directory / "devices.xml";
    component.execute("<id tcSaveFilename=\"" + saved + "\"/>");
    // Caches of two long lines are tested in a moment.
    changeSavedDevices(saved, {{"systemL._CacheSize", "8192"}, {"compositeCacheLineSize", "4096"}});

    cpu_set_t processors[8] = {};  // as many as Linux can have
    sched_getaffinity(0, sizeof processors, processors);
    const int niceValue = getpriority(PRIO_PROCESS, 0);
    const std::pair<const char*, const char*> tests[] = {
        {"FloatingPointOperation", "processorPackage1"}, {"Integer64Operation", "processorPackage1"},
        {"TemperatureCheck", "processorPackage1"},       {"L1_CacheCoherency", "processorSubsystem1"},
        {"L2_CacheCoherency", "processorSubsystem1"},    {"L3_CacheCoherency", "processorSubsystem1"},
    };
    for (const auto& [test, device] : tests) {
        int last = 0;
        for (int cancelAt = 0; cancelAt <= last; ++cancelAt) {  // at first undisturbed
            SCOPED_TRACE(std::string(test) + ", callback " + std::to_string(cancelAt));
            CancellingHost::callbacks = 0;
            CancellingHost::cancelAt = cancelAt;
            const auto start = std::chrono::steady_clock::now();
            const std::string state =
                readCurrentState(component.execute("<runTest tcLoadFilename=\"" + saved + "\" test=\"" +
                                                   test + "\" device=\"" + device + "\" retries=\"0\"/>"));
            if (cancelAt == 0) {
                last = CancellingHost::callbacks;
                EXPECT_GE(last, 3);
            }
            // The last one tells that the test is over.
            EXPECT_EQ(state, cancelAt == 0 || cancelAt == last ? "passed" : "canceled");
            EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(1));

            cpu_set_t processorsNow[8] = {};
            sched_getaffinity(0, sizeof processorsNow, processorsNow);
            EXPECT_TRUE(CPU_EQUAL_S(sizeof processors, processorsNow, processors));
            EXPECT_EQ(getpriority(PRIO_PROCESS, 0), niceValue);
        }
    }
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

TEST_F(EntryPointsTest, NoFileTakesThePlaceOfAHostsClosedStream) {
    const auto start = [&] {
        for (const int stream : {0, 1, 2}) ::close(stream);
        component.InitializeTCTranslator("en");
        for (const char* const stream : {"0", "1", "2"})
            if (fs::read_symlink(std::string("/proc/self/fd/") + stream) != "/dev/null") std::abort();
        std::_Exit(0);
    };
    EXPECT_EXIT(start(), testing::ExitedWithCode(0), "");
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

TEST_F(EntryPointsTest, ARestartInTheCallbackLeavesTheCommandItsReply) {
    if (!isOnSimulatedServer()) return;
    static const LoadedComponent* host;
    host = &component;
    component.InitializeTCTranslator("en");
    // Never released; kept where the leak check sees it.
    [[maybe_unused]] static const char* const answer = component.SetCallback([](char const*) -> char* {
        host->InitializeTCTranslator("de");
        return nullptr;
    });
    component.Initialize(CONFIG);
    const char* const reply = component.ExecuteXMLCommand("<id/>");
    EXPECT_FALSE(component.IsInitialized());
    const std::string english = reply;
    EXPECT_NE(component.execute("<id/>"), english);
    EXPECT_EQ(reply, english);
}

TEST_F(EntryPointsTest, AHostThatHoldsPythonsLockCanUseItInItsCallback) {
    if (!isOnSimulatedServer()) return;
    component.InitializeTCTranslator("en");
    const HostsPython python;
    const int state = python.takeLock();
    component.InitializeTCTranslator("en");
    static int callbacks = 0;
    // Never released; kept where the leak check sees it.
    [[maybe_unused]] static const char* const answer = component.SetCallback([](char const*) -> char* {
        // Some tests call back on threads of their own.
        std::thread([] {
            const HostsPython python;
            python.releaseLock(python.takeLock());
            ++callbacks;
        }).join();
        return nullptr;
    });
    component.execute("<id/>");
    EXPECT_EQ(callbacks, 1);
    EXPECT_TRUE(python.holdsLock());
    python.releaseLock(state);
}

TEST_F(EntryPointsTest, AHostThatExitsWithPythonsLockNeedNotWaitForAStart) {
    if (!isOnSimulatedServer()) return;
    const auto end = [&] {
        component.InitializeTCTranslator("en");
        const HostsPython python;
        python.takeLock();
        python.run(R"(
import lumra, threading
opening, exiting = threading.Event(), threading.Event()
class Session(lumra.RisManager):
    def __init__(self, *arguments):
        super().__init__(*arguments)
        opening.set()
        exiting.wait()
lumra.RisManager = Session
)");
        std::thread([&] { component.InitializeTCTranslator("en"); }).detach();
        python.run("opening.wait()");
        // No command is served from the beginning of the exit on. Only then may the start end.
        std::thread([&] {
            while (component.execute("<getDiagVersion/>") != "") continue;
            const int state = python.takeLock();
            python.run("exiting.set()");
            python.releaseLock(state);
        }).detach();
        ::alarm(15);
        std::exit(0);
    };
    EXPECT_EXIT(end(), testing::ExitedWithCode(0), "");
}

TEST_F(EntryPointsTest, AHostMayExitWhileOtherThreadsKeepStartingIt) {
    static std::thread threads[2];
    static std::atomic<bool> isAtEnd = false;
    const auto end = [&] {
        ::alarm(15);
        std::atexit([] {
            isAtEnd = true;
            for (std::thread& thread : threads) thread.join();
        });
        component.InitializeTCTranslator("en");
        for (std::thread& thread : threads)
            thread = std::thread([&] {
                while (!isAtEnd) component.InitializeTCTranslator("en");
            });
        std::exit(0);
    };
    EXPECT_EXIT(end(), testing::ExitedWithCode(0), "");
}

TEST_F(EntryPointsTest, AForkedChildMayExitWhileARestartLogsOut) {
    if (!isOnSimulatedServer()) return;
    const auto end = [&] {
        std::atexit([] { std::_Exit(0); });  // no leak check: the child leaves its parent's objects alone
        component.InitializeTCTranslator("en");
        const HostsPython python;
        const int state = python.takeLock();
        python.run(R"(
import ctypes, lumra, os
def move(self, location, change):
    if change > 0: return
    child = os.fork()
    if child == 0: ctypes.CDLL(None).exit(0)
    os._exit(os.waitpid(child, 0)[1] != 0)
lumra.RisManager._move = move
)");
        python.releaseLock(state);
        component.InitializeTCTranslator("en");
    };
    EXPECT_EXIT(end(), testing::ExitedWithCode(0), "");
}

TEST_F(EntryPointsTest, AHostMayExitWhileAnotherThreadRunsACommand) {
    if (!isOnSimulatedServer()) return;
    static std::thread command;
    const auto end = [&] {
        ::mallopt(M_PERTURB, 0xA5);  // whoever uses released memory crashes
        // Without the leak check: nobody releases the reply of a command that ends after the component.
        std::atexit([] {
            command.join();
            std::_Exit(0);
        });
        component.InitializeTCTranslator("en");
        component.Initialize(CONFIG);
        component.execute("<id/>");
        const HostsPython python;
        python.takeLock();
        // The next command reads a file that ends only when the component logs out, at exit.
        python.run(R"(
import lumra, os
path = os.environ['UMOCKDEV_DIR'] + '/sys/devices/system/cpu/present'
os.rename(path, path + '_')
os.mkfifo(path)
file = os.open(path, os.O_RDWR)
lumra.RisManager._move = lambda *_: (os.rename(path + '_', path), os.close(file))
)");
        command = std::thread([&] { component.ExecuteXMLCommand("<id/>"); });
        ::alarm(15);
        python.run("os.write(file, bytes(1 << 17))");  // more than fits in: returns when the command reads
        std::exit(0);
    };
    EXPECT_EXIT(end(), testing::ExitedWithCode(0), "");
}

TEST_F(EntryPointsTest, AHostMayUnloadItAndLoadItAgain) {
    if (!isOnSimulatedServer()) return;
    const std::string path = directory / "cpu.so";
    const auto findLibrary = [&] { return dlopen(path.c_str(), RTLD_NOW | RTLD_NOLOAD); };
    const auto unload = [&] {
        void* const library = findLibrary();
        dlclose(library);
        dlclose(library);  // LoadedComponent keeps it
        EXPECT_FALSE(findLibrary());
        EXPECT_EQ(simulator::State().getNumber("sessions"), 0);
    };
    const auto run = [&] {
        unload();
        for (int round = 1; round <= 3; ++round) {
            SCOPED_TRACE(round);
            const LoadedComponent loaded(path);
            loaded.InitializeTCTranslator("en");
            loaded.Initialize(CONFIG);
            EXPECT_THAT(loaded.execute("<id/>"),
                        testing::AllOf(testing::HasSubstr("<device class=\"processorPackage\""),
                                       testing::Not(testing::HasSubstr("<error"))));
            unload();
            // Python goes through all that it knows, also of the component.
            const HostsPython python;
            const int state = python.takeLock();
            python.run("import gc; gc.collect()");
            python.releaseLock(state);
        }
        // Without the leak check: each round leaves what the component keeps for commands at exit.
        std::_Exit(HasFailure());
    };
    EXPECT_EXIT(run(), testing::ExitedWithCode(0), "");
}

TEST_F(EntryPointsTest, AnUnknownLanguageIsRefused) {
    EXPECT_THROW(component.InitializeTCTranslator("EN"), std::invalid_argument);
    EXPECT_FALSE(component.IsInitialized());

    // A component that works goes on.
    component.InitializeTCTranslator("en");
    component.Initialize(CONFIG);
    EXPECT_THROW(component.InitializeTCTranslator("EN"), std::invalid_argument);
    EXPECT_TRUE(component.IsInitialized());
    EXPECT_THAT(component.execute("<catalog/>"), testing::StartsWith("<catResult"));
}

TEST_F(EntryPointsTest, ACommandFindsItsDataAlsoAfterTheExitOfItsHost) {
    if (!isOnSimulatedServer()) return;
    static std::binary_semaphore isRunning(0), mayGoOn(0);
    static std::string replies[2];
    static std::thread command;
    const auto end = [] {
        ::alarm(15);
        const boost::regex usedByBoth("x");  // so that Boost's own static data lasts long enough
        std::atexit([] {
            mayGoOn.release();
            command.join();
            std::_Exit(replies[0] == replies[1] ? 0 : 1);
        });
        // Loaded later, this one's static data is destroyed earlier.
        fs::copy(LoadedComponent::builtLibrary(), "second.so");
        static const LoadedComponent host("./second.so");
        host.InitializeTCTranslator("en");
        replies[0] = host.execute("<id/>");
        // An exit in a callback doesn't wait for other commands.
        host.SetCallback([](char const*) -> char* {
            host.InitializeTCTranslator("en");  // counts the devices anew
            host.SetCallback([](char const*) -> char* {
                isRunning.release();
                mayGoOn.acquire();
                return nullptr;
            });
            command = std::thread([] { replies[1] = host.ExecuteXMLCommand("<id/>"); });
            isRunning.acquire();
            std::exit(2);
        });
        host.ExecuteXMLCommand("<id/>");
    };
    EXPECT_EXIT(end(), testing::ExitedWithCode(0), "");
}

TEST_F(EntryPointsTest, AHostMayCallItAtTheVeryEnd) {
    static const LoadedComponent* host;
    host = &component;
    const auto end = [] {
        // Registered first, so that this runs last.
        std::atexit([] {
            host->InitializeTCTranslator("en");
            if (host->execute("<getDiagVersion/>") != "" || host->IsInitialized()) std::abort();
            host->Uninitialize(nullptr);
        });
        host->InitializeTCTranslator("en");
        host->Initialize(CONFIG);
        host->ExecuteXMLCommand("<getDiagVersion/>");
        std::exit(0);
    };
    EXPECT_EXIT(end(), testing::ExitedWithCode(0), "");
}

}  // namespace
