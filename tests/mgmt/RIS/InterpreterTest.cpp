#include "mgmt/RIS/Interpreter.h"

#include <gtest/gtest.h>

#include <sys/wait.h>

#include <csignal>
#include <cstdlib>
#include <memory>
#include <thread>

#include "events/Evt.h"
#include "mgmt/RIS/LibraryResource.h"
#include "mgmt/RIS/NewProcess.h"
#include "mgmt/RIS/PythonError.h"
#include "mgmt/RIS/PythonObjects.h"
#include "support/TemporaryDirectory.h"

namespace {

namespace python = boost::python;

class Resource : public LibraryResource {
public:
    Resource() = default;
    explicit Resource(const python::object& parent) { attach(parent, "child"); }
    bool ask() { return call({.signature = "bool Resource::ask()", .method = "ask"}); }
};

const char* const PARENT = "library = Object(child=Object(ask=method(answer())))";

TEST(InterpreterDeathTest, ASystemWithoutUsablePythonIsNoDanger) {
    const auto isLeftAlone = [] {
        const bool started = startInterpreter() || startInterpreter();
        printPythonError();
        return !started && !Resource().ask();
    };
    expectInNewProcess([&] {
        setenv("PYTHONHOME", "/nonexistent", 1);
        return isLeftAlone();
    });
    expectInNewProcess([&] {
        const TemporaryDirectory modules;
        modules.write("sitecustomize.py", "raise SystemExit");
        setenv("PYTHONPATH", modules.getPath().c_str(), 1);
        return isLeftAlone();
    });
}

TEST(InterpreterDeathTest, CtrlC_StopsTheHostAsBefore) {
    expectInNewProcess([] {
        startInterpreter();
        pythonObject("import asyncio\nlibrary = asyncio.run(asyncio.sleep(0))");
        struct sigaction action;
        sigaction(SIGINT, nullptr, &action);
        return action.sa_handler == SIG_DFL;
    });
}

TEST(InterpreterDeathTest, ABrokenPipeEndsNotTheHostButItsPrograms) {
    expectInNewProcess([] {
        std::signal(SIGPIPE, SIG_DFL);
        startInterpreter();
        std::raise(SIGPIPE);
        return WTERMSIG(std::system("kill -PIPE $$")) == SIGPIPE;
    });
}

TEST(InterpreterDeathTest, NoErrorOfTheLibraryEndsTheHost) {
    expectInNewProcess([] {
        const python::object exit = pythonObject(
            "import sys\n"
            "sys.excepthook = lambda *error: sys.exit('logged')\n"
            "library = sys.exit");
        printPythonErrorsOf([&] { exit(); });
        printPythonErrorsOf([&] { exit.attr("missing")(); });
        return !PyErr_Occurred();
    });
}

TEST(InterpreterDeathTest, AnyThreadMayUseTheInterpreterThatTheComponentStarted) {
    // As extension modules do, the library asks for the interpreter's lock in the middle of a call.
    const char* const LOCKING_PARENT = R"(
import ctypes
python = ctypes.PyDLL(None)
def ask():
    python.PyGILState_Release(python.PyGILState_Ensure())
    return answer()
library = Object(child=Object(ask=ask)))";
    expectInNewProcess([&] {
        std::unique_ptr<Resource> resource;
        std::thread([&] { resource = std::make_unique<Resource>(pythonObject(LOCKING_PARENT)); }).join();
        // The host's own.
        std::thread([] { PyGILState_Release(PyGILState_Ensure()); }).join();
        // New threads get the numbers of those that have ended.
        int answers = 0;
        for (int i = 0; i < 10; ++i)
            std::thread([&] { answers += startInterpreter() && resource->ask() && resource->ask(); }).join();
        return answers == 10 && resource->ask();
    });
}

TEST(InterpreterDeathTest, AHostThatHoldsPythonsLockKeepsNobodyFromIt) {
    const std::pair<const char*, void (*)()> hosts[] = {
        {"NoPython", [] {}},
        {"HoldsTheLock", [] { Py_Initialize(); }},
        {"InSubInterpreter", [] { Py_Initialize(), Py_NewInterpreter(); }},
        {"LeftTheLock", [] { Py_Initialize(), PyEval_SaveThread(); }},
        {"LeftTheLockWithSubInterpreter", [] { Py_Initialize(), Py_NewInterpreter(), PyEval_SaveThread(); }},
        {"EndedPython", [] { Py_Initialize(), Py_Finalize(); }},
    };
    for (const auto& [name, start] : hosts) {
        SCOPED_TRACE(name);
        expectInNewProcess([start = start] {
            start();
            const PyThreadState* const before = _PyThreadState_UncheckedGet();
            bool isAnswered = !interpreterRuns();
            {
                const InterpreterPause pause;
                if (interpreterRuns()) {
                    std::thread([&] { isAnswered = Resource(pythonObject(PARENT)).ask(); }).join();
                    const InterpreterLock lock;
                    python::list();
                }
            }
            return isAnswered && _PyThreadState_UncheckedGet() == before;
        });
    }
}

TEST(InterpreterDeathTest, AHostMayExitOutOfASubInterpreter) {
    expectInNewProcess([] {
        Py_Initialize();
        Py_NewInterpreter();
        return Resource(pythonObject(PARENT)).ask();
    });
}

/// Comes out wrong when two threads are in the interpreter at once, if the process lives to see it.
int turns = 0;
void takeTurn() {
    const int before = turns;
    python::list objects;
    for (int i = 0; i < 100; ++i) objects.append(python::str("text"));
    turns = before + 1;
}

TEST(InterpreterDeathTest, AHostMayUsePythonAtTheSameTime) {
    expectInNewProcess([] {
        Py_Initialize();
        PyEval_SaveThread();
        std::unique_ptr<Resource> resource;
        std::thread([&] {
            python::object library = pythonObject(R"(
def ask():
    library.takeTurn()
    return answer()
library = Object(child=Object(ask=ask)))");
            library.attr("takeTurn") = python::make_function(takeTurn);
            resource = std::make_unique<Resource>(library);
        }).join();

        constexpr int ROUNDS = 5000;
        int answers[2] = {};
        const auto askOften = [&](int& count) {
            for (int i = 0; i < ROUNDS; ++i) count += resource->ask();
        };
        std::thread unknownToPython([&] { askOften(answers[0]); });
        std::thread knownToPython([&] {
            const PyGILState_STATE state = PyGILState_Ensure();
            PyThreadState* const thread = PyEval_SaveThread();
            askOften(answers[1]);
            PyEval_RestoreThread(thread);
            PyGILState_Release(state);
        });
        for (int i = 0; i < ROUNDS; ++i) {
            const PyGILState_STATE state = PyGILState_Ensure();
            takeTurn();
            PyGILState_Release(state);
        }
        unknownToPython.join();
        knownToPython.join();
        return answers[0] == ROUNDS && answers[1] == ROUNDS && turns == 3 * ROUNDS;
    });
}

TEST(InterpreterDeathTest, AResourceOutlivesTheInterpreter) {
    expectInNewProcess([] {
        Resource resource(pythonObject(PARENT));
        Py_Finalize();
        return !resource.ask();
    });
}

}  // namespace
