#include "mgmt/RIS/RISManager.h"

#include <boost/algorithm/string/classification.hpp>
#include <boost/algorithm/string/split.hpp>
#include <boost/filesystem/operations.hpp>
#include <boost/lexical_cast.hpp>
#include <boost/python.hpp>

#include <unistd.h>

#include <utility>
#include <vector>

#include "events/Errors.h"
#include "events/Evt.h"
#include "events/Msg.h"
#include "events/OperationGuard.h"
#include "foundation/Debugger.h"
#include "mgmt/RIS/Conversions.h"
#include "mgmt/RIS/Interpreter.h"
#include "mgmt/RIS/PythonError.h"
#include "mgmt/RIS/ROM_Manager.h"
#include "mgmt/RIS/System.h"
#include "mgmt/RIS/Tavo_Manager.h"

namespace python = boost::python;

namespace {

constexpr const char* NO_SESSION_LOCATION = "None";
constexpr const char* CONSTRUCTOR = "RISManager::RISManager(bool, bool)";

/// No fault of the component: its event tells what kept the session from being opened.
class MissingSessionError : public err::SoftwareAssertionError {
public:
    explicit MissingSessionError(const Event& cause)
        : SoftwareAssertionError("void RISManager::checkValidSession()", "Invalid lumra session"),
          cause(cause) {}
    Event getFailureEvent() const override { return cause; }

private:
    Event cause;
};

/// Versions look like "18.2.1" or "18.2.1a3"; others throw a std::exception. Since 18 the library lets its
/// log files be moved.
bool canMoveLogFiles(const std::string& version) {
    dbg::info(0) << "RISManager:: Lumra version string is " << version << std::endl;
    dbg::info(0) << "RISManager:: Setting up version string to be split" << std::endl;
    std::vector<std::string> parts;
    boost::split(parts, version, boost::is_any_of("."));

    const std::string majorText = parts.at(0);
    const int major = boost::lexical_cast<int>(majorText);
    dbg::info(0) << "RISManager:: got mayor " << majorText << std::endl;
    const std::string minorText = parts.at(1);
    dbg::info(0) << "RISManager:: get minor " << minorText << std::endl;
    const int minor = boost::lexical_cast<int>(minorText);
    std::string patchText = parts.at(2);
    if (const std::size_t alpha = patchText.find('a'); alpha != std::string::npos) {
        patchText.resize(alpha);
        dbg::info(0) << "RISManager:: get patch_num " << patchText << std::endl;
    }
    const int patch = boost::lexical_cast<int>(patchText);
    dbg::info(0) << "RISManager:: get patch " << std::to_string(patch) << std::endl;
    dbg::info(0) << "RISManager::Found Lumra version " << std::to_string(major) << "."
                 << std::to_string(minor) << "." << std::to_string(patch) << std::endl;
    return major >= 18 && minor >= 0 && patch >= 0;
}

/// Nobody promises what a login answers, or that it does.
Event explainLogin(const python::object& answer) {
    const Event event = Evt::risInterfaceExceptionN + Msg::loginWithoutSession;
    if (answer.is_none()) return event;
    std::string text;
    try {
        text = messageOf(answer);
    } catch (const python::error_already_set&) {
        PyErr_Clear();
        text = pythonText(answer);
    }
    text = hideSecrets(text);
    dbg::err(0) << "RISManager: the login has answered " << text << std::endl;
    return event + Msg::exceptionMessage % "refused login" % text % "none";
}

}  // namespace

RISManager::RISManager(bool noSession, bool sessionFlag,
                       const InterprocessOperationsPtr& interprocessOperations)
    : noSession(noSession), interprocessOperations(interprocessOperations) {
    if (noSession) return;
    sessionLocation = NO_SESSION_LOCATION;
    guardOperation(CONSTRUCTOR, openingStatus, [&] {
        const std::unique_ptr<InterprocessScopedLock> lock = createScopedMutexLock();
        if (startInterpreter())
            open(sessionFlag);
        else
            openingStatus.append(Evt::risInterfaceExceptionN + Msg::pythonCannotStart % getStartFailure());
    });
}

void RISManager::open(bool sessionFlag) {
    const InterpreterLock lock;
    guardOperation(CONSTRUCTOR, openingStatus, [&] {
        dbg::info(0) << "RISManager:: about to initialize python class " << std::endl;
        const python::object module = python::import(LUMRA_MODULE_NAME);
        dbg::info(0) << "RISManager:: collecting lumra.__version__ " << std::endl;
        const std::string version = pythonText(module.attr("__version__"));
        bool withLogFiles = false;
        try {
            withLogFiles = canMoveLogFiles(version);
        } catch (const std::exception&) {
            openingStatus.append(Evt::risInterfaceExceptionN + Msg::unknownLibraryVersion % version);
            return;
        }

        const python::object none;
        const python::object session =
            module.attr(LUMRA_RISMANAGER_CLASS_NAME)(none, none, none, sessionFlag);
        keep(session);
        if (withLogFiles) {
            const std::string folder = boost::filesystem::current_path().string();
            const auto file = [&](const char* name) {
                return python::object(python::handle<>(PyUnicode_DecodeFSDefault((folder + name).c_str())));
            };
            dbg::info(0) << "RISManager changing Lumra log destination " << std::endl;
            session.attr("set_lumra_logfile")(file("/corvane-lumra.log"));
            dbg::info(0) << "RISManager changing redfish module log destination " << std::endl;
            session.attr("set_tavorest_logfile")(file("/corvane-redfish.log"));
        }
        dbg::info(0) << "RISManager about to login " << std::endl;
        const python::object answer = callMethod(session, "login");
        watchExit(session);
        if (!readIfText(session.attr("session_location"), sessionLocation))
            dbg::info(0) << "RISManager unable to get redfish session" << std::endl;
        if (sessionLocation == NO_SESSION_LOCATION) openingStatus.append(explainLogin(answer));

        system = boost::make_shared<System>(session);
        tavo = boost::make_shared<Tavo_Manager>(session);
        rom = boost::make_shared<ROM_Manager>(session);
    });
}

void RISManager::watchExit(const python::object& session) {
    python::dict names;
    names["session"] = session;
    names["opener"] = ::getpid();
    names["getpid"] = python::import("os").attr("getpid");
    // A Python function: one of the component's own could be gone by then.
    exitHandler.install(python::eval("lambda: getpid() == opener and session.logout()", names));
}

RISManager::~RISManager() {
    logout();
}

void RISManager::logout() {
    if (!ownsLibraryObject() || !interpreterRuns() || std::exchange(hasLoggedOut, true)) return;
    try {
        const std::unique_ptr<InterprocessScopedLock> lock = createScopedMutexLock();
        printPythonErrorsOf([&] { callMethod(libraryObject(), "logout"); });
        exitHandler.uninstall();
    } catch (...) {
    }
}

boost::shared_ptr<System> RISManager::getSystem() {
    return handOut(system);
}

boost::shared_ptr<Tavo_Manager> RISManager::getTavo() {
    return handOut(tavo);
}

boost::shared_ptr<ROM_Manager> RISManager::getROM_Manager() {
    return handOut(rom);
}

template <typename Resource>
boost::shared_ptr<Resource> RISManager::handOut(const boost::shared_ptr<Resource>& resource) {
    checkValidSession();
    const std::unique_ptr<InterprocessScopedLock> lock = createScopedMutexLock();
    return resource;
}

bool RISManager::commitAllData() {
    if (noSession) return false;
    const char* const SIGNATURE = "virtual bool RISManager::commitAllData()";
    bool committed = false;
    guardOperation(SIGNATURE, [&](EventStatus&) {
        const std::unique_ptr<InterprocessScopedLock> lock = createScopedMutexLock();
        committed = call({.signature = SIGNATURE, .method = "commit_all_data"});
    });
    wasCommitRefused = !committed;
    return committed;
}

std::unique_ptr<InterprocessScopedLock> RISManager::createScopedMutexLock() {
    return managementProcessorLock.take(*interprocessOperations);
}

void RISManager::checkValidSession() {
    if (sessionLocation == NO_SESSION_LOCATION) throw MissingSessionError(openingStatus.getEventByIndex(0));
}
