/*
 * Makes RISManager objects against a stub of the Python module that they import, and checks the
 * calls the stub has noted, the lock that was taken and the reasons given when there is no
 * session. The stub is Python text, assembled by installLibrary and entered in sys.modules, so it
 * has to be installed before the manager is made. The tests about the end of a session run in
 * processes of their own with the simulated library, because they finalize the interpreter or
 * fork, and they compare the number of sessions left open.
 */
#include "mgmt/RIS/RISManager.h"

#include <gtest/gtest.h>

#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <thread>

#include "events/Errors.h"
#include "events/Msg.h"
#include "mgmt/RIS/NewProcess.h"
#include "mgmt/RIS/PythonObjects.h"
#include "mgmt/RIS/System.h"
#include "mgmt/RIS/Tavo_Manager.h"
#include "support/FakeInterprocessOperations.h"
#include "support/SimulatedLibrary.h"
#include "support/TemporaryDirectory.h"

namespace {

namespace python = boost::python;

/// A module `lumra` that writes down what is called, for as long as this lives.
class RISManagerTest : public testing::Test {
protected:
    // The default given to pop, None, keeps a test that installed no library from raising KeyError
    // here; an exception that leaves a destructor would end the whole test program.
    ~RISManagerTest() override {
        python::import("sys").attr("modules").attr("pop")("lumra", python::object());
    }

    // The location and the login answer are pasted in as Python expressions, so a text needs its
    // own quotes, as '/session/1' has; the version is put between quotes by the code below.
    void installLibrary(const std::string& version, const std::string& location = "'/session/1'",
                        const std::string& loginAnswer = "answer()") {
        // Python asks __getattr__ just for names it doesn't find otherwise. The three resource
        // names raise AttributeError, as if the session had no such objects; any other name
        // becomes a method that notes its call and answers with code 0, or 5 if it is listed in
        // refused. A first argument is kept as logfile in bytes, since a path need not be valid
        // UTF-8.
        module = pythonObject((R"(
import os, sys
calls = []
class Session:
    session_location = )" + location +
                               R"(
    def __init__(self, *arguments):
        calls.append(str(arguments))
    def __getattr__(self, name):
        if name in ('system', 'tavo', 'rom'):
            raise AttributeError(name)
        def call(*arguments):
            calls.append(name)
            if arguments:
                library.logfile = os.fsencode(arguments[0])
            return )" + loginAnswer +
                               R"( if name == 'login' else answer(None, 5 if name in refused else 0)
        return call
refused = []
library = Object(__version__=')" +
                               version + R"(', RisManager=Session, calls=calls, refused=refused)
sys.modules['lumra'] = library
)")
                                  .c_str());
    }
    // Empties the list as well, so that each check sees what was called since the one before.
    std::string takeCalls() {
        const python::object calls = module.attr("calls");
        const std::string taken = python::extract<std::string>(python::str(" ").join(calls));
        calls.attr("clear")();
        return taken;
    }

    boost::shared_ptr<FakeInterprocessOperations> locks = boost::make_shared<FakeInterprocessOperations>();
    // Also starts the interpreter and takes its lock for this thread, which the destructor needs
    // even in tests that install no library.
    python::object module = pythonObject("library = None");
};

TEST_F(RISManagerTest, OpensAndClosesASessionUnderTheSharedLock) {
    installLibrary("18.2.1a3");
    {
        RISManager manager(false, true, locks);
        // The log files are set before the login, so that the login can be logged already.
        EXPECT_EQ(takeCalls(), "(None, None, None, True) set_lumra_logfile set_tavorest_logfile login");
        EXPECT_TRUE(manager.getSystem());
        EXPECT_FALSE(manager.getSystem()->getPowerSystemManager()) << "The library has no system object";
        EXPECT_TRUE(manager.getTavo());
        EXPECT_TRUE(manager.getROM_Manager());
        EXPECT_TRUE(manager.commitAllData());
        module.attr("refused").attr("append")("commit_all_data");
        EXPECT_FALSE(manager.commitAllData());
        // Drops the two commits from the list, which leaves the logout alone for the check after
        // the block.
        takeCalls();
    }
    EXPECT_EQ(takeCalls(), "logout");
    EXPECT_EQ(locks->opened, std::vector<std::string>{VTUC_BXST_DTCVDKCKB_NAME});
    // The name was opened once, and as many holds were released as were taken.
    EXPECT_EQ(locks->held, 0);
}

/// Why there is no session, as the details of the event tell.
std::vector<UserMessage> getReasons(RISManager& manager) {
    // Gives an empty list if there is a session, as getSystem then doesn't throw.
    try {
        manager.getSystem();
    } catch (const err::SoftwareAssertionError& error) {
        return error.getFailureEvent().getDetails();
    }
    return {};
}

TEST_F(RISManagerTest, WithoutASessionItTellsWhyAndGivesNothingOut) {
    struct Case {
        const char* name;
        const char* version;
        const char* loginAnswer;
        const char* calls;
        std::vector<UserMessage> reasons;
    };
    // The three parameters stand for the type, the message and the trace; a refusal by answer has
    // no trace, hence "none".
    const auto refusal = [](const std::string& message) {
        return std::vector{Msg::loginWithoutSession,
                           Msg::exceptionMessage % "refused login" % message % "none"};
    };
    const char* const LOGIN = "(None, None, None, True) set_lumra_logfile set_tavorest_logfile login";
    // A version that can't be read, such as 18.0 or 18.3.0rc1, stops the manager before it makes a
    // Session, so no calls are noted, while 18.2.1a3 is accepted. For 17.9.9 the log files aren't
    // set. The last row shows that an answer of another form is quoted as the message, with its
    // secrets masked.
    const Case cases[] = {
        {"VersionOfTwoParts", "18.0", "None", "", {Msg::unknownLibraryVersion % "18.0"}},
        {"VersionIsNoNumber", "18.3.0rc1", "None", "", {Msg::unknownLibraryVersion % "18.3.0rc1"}},
        {"OldLibrary", "17.9.9", "None", "(None, None, None, True) login", {Msg::loginWithoutSession}},
        {"Refused", "18.2.1", "answer(None, 5)", LOGIN, refusal("refused")},
        {"AnotherAnswer", "18.2.1a3", "{'password': 'p'}", LOGIN, refusal("{'password': ****}")},
    };
    for (const Case& row : cases) {
        SCOPED_TRACE(row.name);
        // Without a session location the login hasn't led to a session, whatever it answered.
        installLibrary(row.version, "None", row.loginAnswer);
        RISManager manager(false, true, locks);
        EXPECT_EQ(takeCalls(), row.calls);
        EXPECT_EQ(getReasons(manager), row.reasons);
        EXPECT_THROW(manager.getTavo(), err::SoftwareAssertionError);
    }
}

TEST(RISManagerDeathTest, PythonMayBeUnableToStart) {
    expectInNewProcess([] {
        // Python reads this variable when it starts, so it has to be set before the first manager,
        // in a process where nothing has started the interpreter yet.
        setenv("PYTHONHOME", "/nonexistent", 1);
        RISManager manager(false, true, boost::make_shared<FakeInterprocessOperations>());
        return !getStartFailure().empty() &&
               getReasons(manager).at(0) == Msg::pythonCannotStart % getStartFailure();
    });
}

TEST(RISManagerFailureTest, AnErrorOfTheLibraryIsTheReason) {
    const auto getMessage = [](RISManager& manager) {
        return boost::any_cast<std::string>(getReasons(manager).at(0).getParameters().at(1).value);
    };
    // Made before the simulated library, while no module of that name can be found.
    RISManager withoutLibrary(false, true);
    EXPECT_EQ(getMessage(withoutLibrary), "No module named 'lumra'");
    EXPECT_FALSE(withoutLibrary.commitAllData());
    const SimulatedLibrary library;
    // The fault has to be set before openSession, which is what logs in.
    library.state.set("raised.login", 1);
    EXPECT_EQ(getMessage(*library.openSession()), "login has failed.");
}

TEST_F(RISManagerTest, TheWorkingDirectoryMayHaveAnyName) {
    installLibrary("18.2.1");
    const TemporaryDirectory directory;
    // The byte FC can't occur in UTF-8, so a plain conversion of this path to a Python string
    // would fail.
    const std::string folder = directory / "gr\xfcn";  // not UTF-8
    const std::filesystem::path before = std::filesystem::current_path();
    std::filesystem::create_directory(folder);
    std::filesystem::current_path(folder);
    RISManager manager(false, true, locks);
    // Later tests must not be left in a directory that is removed at the end of this one.
    std::filesystem::current_path(before);
    EXPECT_NO_THROW(manager.getSystem());
    const std::string file = python::extract<std::string>(module.attr("logfile"));
    EXPECT_EQ(file, folder + "/corvane-redfish.log");
}

TEST_F(RISManagerTest, ServersWithoutTheLibraryHearNothingOfIt) {
    // No stub is installed here, so the import fails; that must not be printed.
    testing::internal::CaptureStderr();
    { const RISManager manager(false, true, locks); }
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
}

TEST_F(RISManagerTest, ALockThatCantBeOpenedOnlyCostsTheSession) {
    struct NoLocks : InterprocessOperations {
        InterprocessNamedMutexPtr createInterprocessNamedMutex(const std::string&) override {
            throw err::OperatingSystemError("f()", "Permission denied");
        }
    };
    installLibrary("18.2.1");
    RISManager manager(false, true, boost::make_shared<NoLocks>());
    // The lock is opened before the library is touched, so a failure there leaves no session
    // behind that would have to be closed.
    EXPECT_EQ(takeCalls(), "");
    EXPECT_THROW(manager.getSystem(), err::SoftwareAssertionError);
    EXPECT_FALSE(manager.commitAllData());
}

TEST_F(RISManagerTest, MayBeMadeWithoutASession) {
    RISManager manager(true, true, locks);
    // With true as the first argument, the lack of a session is no error: the pointer is null and
    // nothing is thrown.
    EXPECT_FALSE(manager.getSystem());
    EXPECT_FALSE(manager.commitAllData());
}

// The body is a template argument and not a captured value, so each instance is a plain function
// that fits the pointer in the table of cases.
template <auto body>
void inForkedChild(boost::shared_ptr<RISManager>& session) {
    const pid_t child = ::fork();
    if (child == 0) {
        body(session);
        // Ends the child without running destructors or exit handlers, so that nothing but the
        // body can touch the session there.
        std::_Exit(0);
    }
    ::waitpid(child, nullptr, 0);
}

void endInterpreter() {
    // Py_Finalize has to be called with the interpreter's lock held. The lock isn't given back, as
    // there is no interpreter left to give it to.
    PyGILState_Ensure();
    Py_Finalize();
}

/// As in a host that exits on another thread.
void endDuringCommand(boost::shared_ptr<RISManager>& session) {
    // Keeps the system alive on its own while the other thread logs out.
    const boost::shared_ptr<System> system = session->getSystem();
    std::thread exiting([&] {
        for (int i = 0; i < 300; ++i) session->commitAllData();
        session->logout();
    });
    // These calls run before, during and after the logout. Their results don't matter; they must
    // neither crash nor wait forever, and a hang is ended by the alarm of the new process.
    for (int i = 0; i < 1000; ++i) system->getServerModel();
    exiting.join();
}

/// The management processor has few sessions.
TEST(RISManagerDeathTest, ASessionEndsOnceWithTheProcessThatOpenedIt) {
    struct Case {
        const char* name;
        void (*end)(boost::shared_ptr<RISManager>& session);
        int openSessions;
    };
    // The forked children leave the count at 1, because a session belongs to the process that
    // opened it and the parent still uses it. In the other rows it has to be 0, whichever of the
    // component and the interpreter ends first.
    const Case cases[] = {
        {"ComponentEndsFirst",
         [](boost::shared_ptr<RISManager>& session) { session.reset(), endInterpreter(); }, 0},
        {"EndedBeforeItsRelease",
         [](boost::shared_ptr<RISManager>& session) { session->logout(), session.reset(); }, 0},
        {"EndedDuringACommand", endDuringCommand, 0},
        {"InterpreterEndsFirst",
         [](boost::shared_ptr<RISManager>& session) { endInterpreter(), session.reset(); }, 0},
        {"ChildEndsComponent", inForkedChild<[](boost::shared_ptr<RISManager>& session) { session.reset(); }>,
         1},
        {"ChildEndsInterpreter", inForkedChild<[](boost::shared_ptr<RISManager>&) { endInterpreter(); }>, 1},
    };
    for (const Case& row : cases) {
        SCOPED_TRACE(row.name);
        expectInNewProcess([&] {
            const SimulatedLibrary library;
            boost::shared_ptr<RISManager> session = library.openSession();
            // Without this a login that failed would pass the rows that expect 0.
            const bool isOpen = library.state.getNumber("sessions") == 1;
            row.end(session);
            return isOpen && library.state.getNumber("sessions") == row.openSessions;
        });
    }
}

}  // namespace
