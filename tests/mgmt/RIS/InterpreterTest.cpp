#include "mgmt/RIS/Interpreter.h"

#include <gtest/gtest.h>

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
        // New threads get the numbers of those that have ended.
        int answers = 0;
        for (int i = 0; i < 10; ++i)
            std::thread([&] { answers += startInterpreter() && resource->ask() && resource->ask(); }).join();
        return answers == 10 && resource->ask();
    });
}

TEST(InterpreterDeathTest, AHostMayCallFromASubInterpreter) {
    expectInNewProcess([] {
        Py_Initialize();
        Py_NewInterpreter();
        return Resource(pythonObject(PARENT)).ask();
    });
}

TEST(InterpreterDeathTest, AHostMayRunPythonAtTheSameTime) {
    expectInNewProcess([] {
        Py_Initialize();
        bool answered = true;
        {
            Resource resource(pythonObject(PARENT));
            PyThreadState* host = PyEval_SaveThread();
            const auto askOften = [&] {
                const PyGILState_STATE state = PyGILState_Ensure();
                PyThreadState* thread = PyEval_SaveThread();
                for (int round = 0; round < 2000; ++round)
                    if (!resource.ask()) answered = false;
                PyEval_RestoreThread(thread);
                PyGILState_Release(state);
            };
            std::thread first(askOften), second(askOften);
            first.join();
            second.join();
            PyEval_RestoreThread(host);
        }
        return answered;
    });
}

TEST(InterpreterDeathTest, AThreadWithoutPythonWaitsForOneThatRunsIt) {
    expectInNewProcess([] {
        const python::object library = pythonObject(R"(
asked = []
def ask():
    asked.append(True)
    return answer()
def run(start):
    start()
    while len(asked) < 20:
        pass
library = Object(child=Object(ask=ask), run=run))");
        static Resource resource(library);
        static std::thread caller;
        static int answers = 0;
        library.attr("run")(python::make_function(+[] {
            caller = std::thread([] {
                for (int i = 0; i < 20; ++i) answers += resource.ask();
            });
        }));
        PyThreadState* const host = PyEval_SaveThread();
        caller.join();
        PyEval_RestoreThread(host);
        return answers == 20;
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
