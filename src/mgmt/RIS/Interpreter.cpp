#include "mgmt/RIS/Interpreter.h"

#include <boost/python.hpp>

#include <dlfcn.h>

#include <atomic>
#include <chrono>
#include <csignal>
#include <thread>

#include "foundation/Debugger.h"
#include "mgmt/RIS/PythonError.h"

namespace {

/// Why it can't start, if it has failed to. Then there is no second try: it would build on the remains of the
/// first. One that fails late, in the site's own modules, even leaves an interpreter that says it runs.
constinit std::atomic<const char*> startFailure{nullptr};

constinit std::atomic<bool> hasLeft = false;

/// Opens the library of a function once more, for good.
template <typename Function>
void reopenLibraryOf(Function* function, int flags) {
    Dl_info library;
    if (dladdr(reinterpret_cast<void*>(function), &library) != 0)
        dlopen(library.dli_fname, RTLD_NOLOAD | RTLD_LAZY | flags);
}

/// Unlike Py_Initialize, this leaves the process alive when the interpreter can't start.
PyStatus initialize() {
    PyPreConfig preparation;
    PyPreConfig_InitPythonConfig(&preparation);
    preparation.parse_argv = 0;
    preparation.utf8_mode = 0;
    preparation.coerce_c_locale = 0;
    preparation.coerce_c_locale_warn = 0;
    const PyStatus prepared = Py_PreInitialize(&preparation);
    if (PyStatus_Exception(prepared)) return prepared;

    PyConfig configuration;
    PyConfig_InitPythonConfig(&configuration);
    configuration.parse_argv = 0;
    configuration.configure_c_stdio = 0;
    configuration.install_signal_handlers = 0;
    const PyStatus started = Py_InitializeFromConfig(&configuration);
    PyConfig_Clear(&configuration);
    return started;
}

/// Python's module for signals takes Ctrl-C when it is first imported: now, and never again. A broken pipe or
/// a full file must not end the host; caught, and not ignored, they still end the programs that it starts.
constexpr char KEEP_HOSTS_SIGNALS[] = R"(
from _signal import *
if getsignal(SIGINT) is default_int_handler: signal(SIGINT, SIG_DFL)
for number in SIGPIPE, SIGXFSZ:
    if getsignal(number) == SIG_DFL: signal(number, lambda *_: None)
)";

/// Once there is a sub-interpreter, PyGILState_Check says yes to everybody, and PyGILState_Ensure may wait
/// for ever in a thread that has the lock.
bool holdsInterpreterLock() {
    const PyThreadState* const current = _PyThreadState_UncheckedGet();
    if (!current || current == PyGILState_GetThisThreadState()) return current;
    // Before 3.12 the current state can be another thread's, which may end, or one of a sub-interpreter.
    return PyInterpreterState_Head() != PyInterpreterState_Main() &&
           current->thread_id == PyThread_get_thread_ident();
}

}  // namespace

bool interpreterRuns() {
    return !startFailure && !hasLeft && Py_IsInitialized() != 0;
}

void leaveInterpreter() {
    hasLeft = true;
}

bool startInterpreter() {
    setForeignExceptionArm(eventOfPythonError);
    // Python never forgets the types of Boost.Python. They must stay when a host unloads the component.
    reopenLibraryOf(boost::python::throw_error_already_set, RTLD_NODELETE);
    if (startFailure) return false;
    // Another thread of the host may be ending its interpreter: a new one would share its remains. They stay
    // for good when the host's couldn't start.
    for (int tries = 1000; tries > 0 && !Py_IsInitialized() && PyInterpreterState_Main(); --tries)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    if (interpreterRuns()) return true;

    // A host may have loaded the component, and so the interpreter, with local symbols. Python's own
    // extension modules look for them among the global ones.
    reopenLibraryOf(Py_IsInitialized, RTLD_GLOBAL);
    struct sigaction interrupt = {};
    sigaction(SIGINT, nullptr, &interrupt);
    const PyStatus status = initialize();
    if (PyStatus_Exception(status)) {
        startFailure = status.err_msg ? status.err_msg : "no reason given";
        sigaction(SIGINT, &interrupt, nullptr);
        dbg::err(0) << "The Python interpreter can't start: " << startFailure << std::endl;
        return false;
    }
    printPythonErrorsOf([] { boost::python::exec(KEEP_HOSTS_SIGNALS, boost::python::dict()); });
    PyEval_SaveThread();
    return true;
}

std::string getStartFailure() {
    const char* const failure = startFailure;
    return failure ? failure : "";
}

InterpreterLock::InterpreterLock() {
    if (interpreterRuns() && !holdsInterpreterLock()) state = PyGILState_Ensure();
}

InterpreterLock::~InterpreterLock() {
    if (state && Py_IsInitialized()) PyGILState_Release(static_cast<PyGILState_STATE>(*state));
}

InterpreterPause::InterpreterPause()
    : state(interpreterRuns() && holdsInterpreterLock() ? PyEval_SaveThread() : nullptr) {}

InterpreterPause::~InterpreterPause() noexcept(false) {
    if (state) PyEval_RestoreThread(state);
}
