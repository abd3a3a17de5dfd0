// The base of the management library's resources.
//
//     class LogTavo_Manager : LibraryResource {
//     public:
//         explicit LogTavo_Manager(boost::python::api::object tavo);
//         virtual bool clearTAVO_EventLog();
//     };
//
//     bool LogTavo_Manager::clearTAVO_EventLog() {
//         return call({.signature = "virtual bool LogTavo_Manager::clearTAVO_EventLog()",
//                      .method = "do_zyl_clear_log"});
//     }
#pragma once

#include <boost/noncopyable.hpp>

#include <type_traits>

#include "mgmt/RIS/LibraryCall.h"
#include "os/OwningProcess.h"

struct _object;

constexpr const char* LUMRA_MODULE_NAME = "lumra";
constexpr const char* LUMRA_RISMANAGER_CLASS_NAME = "RisManager";
constexpr const char* LUMRA_SYSTEM_CLASS_NAME = "system";
constexpr const char* LUMRA_Tavo_CLASS_NAME = "tavo";
constexpr const char* LUMRA_ROM_CLASS_NAME = "rom";
constexpr const char* LUMRA_POWER_SYSTEM_MANAGER_CLASS_NAME = "power";
constexpr const char* LUMRA_LED_SYSTEM_MANAGER_CLASS_NAME = "led";
constexpr const char* LUMRA_DIAGNOSTICS_CLASS_NAME = "diagnostics";
constexpr const char* LUMRA_MEMORY_CLASS_NAME = "memory";
constexpr const char* LUMRA_STORAGE_SYSTEM_MANAGER_CLASS_NAME = "storage";
constexpr const char* LUMRA_LOG_TAVO_MANAGER_CLASS_NAME = "log";
constexpr const char* LUMRA_NETWORK_TAVO_MANAGER_CLASS_NAME = "network";

/// Keeps one library object, None at first. Needs no interpreter until it is given one. At its end it leaves
/// the object alone if the interpreter is gone, or if a parent process made it.
class LibraryResource : boost::noncopyable {
protected:
    LibraryResource() = default;
    ~LibraryResource();

    bool ownsLibraryObject() const { return object && process.isThisOne(); }

    // Whoever calls these holds an InterpreterLock.
    /// Keeps an attribute of the parent. Python errors pass.
    void attach(const boost::python::api::object& parent, const char* attribute);
    void keep(const boost::python::api::object& libraryObject);
    boost::python::api::object libraryObject() const;

    /// Calls a method of the library object. The reader may return nothing if it takes any payload.
    template <typename Reader>
    LibraryResult call(const LibraryCall& call, const Reader& read) const {
        return callObject(call, [&](const boost::python::api::object& payload) {
            if constexpr (std::is_void_v<std::invoke_result_t<Reader, const boost::python::api::object&>>)
                return read(payload), true;
            else
                return read(payload);
        });
    }
    LibraryResult call(const LibraryCall& call) const { return callObject(call, {}); }

    typedef std::string (*TextConversion)(const boost::python::api::object& value);
    /// The payload as text, empty when the library refuses. A Python error is printed and `showMessage` gets
    /// the library's message; without an answer that is an error of its own, which is thrown as PythonError.
    std::string askText(const char* method, TextConversion convert,
                        void (*showMessage)(const std::string& message)) const;

private:
    LibraryResult callObject(const LibraryCall& call, const PayloadReader& read) const;

    const OwningProcess process;
    _object* object = nullptr;
};
