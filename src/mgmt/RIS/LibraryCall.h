// One call of the management library: the frame that all operations of its resources share.
//
// A library method answers a sequence. Its first element tells the status code, 0 for success, and a message;
// its last one is the payload. A refused call, which is any other code, is no error unless the operation says
// so.
#pragma once

#include <boost/function.hpp>

#include <string>
#include <variant>

#include "events/EventStatus.h"

namespace boost::python::api {
class object;
}

typedef std::variant<std::monostate, bool, int, std::string> LibraryArgument;

/// What an operation asks, and the lines that it writes to the info log. A leading "%s" in them stands for
/// the signature; empty ones aren't written.
struct LibraryCall {
    /// The operation's pretty-function text, under which exceptions are logged.
    const char* signature;
    const char* method;
    LibraryArgument argument = {};
    std::string entryLine = {};
    /// Throws what forbids the call.
    boost::function<void()> precondition = {};
    std::string answerLine = {};
    /// Followed by the status code.
    std::string statusLine = {};
    /// Written before the payload is read.
    std::string successLine = {};
    std::string refusalLine = {};
    int otherSuccessCode = 0;
    /// Prints a pending Python error, and logs the library's message.
    bool reportsRefusal = false;
    /// Adds Evt::risInterfaceException.
    bool refusalIsFailure = false;
};

/// Serves operations that return a `bool` and those that return an `EventStatus`.
struct LibraryResult {
    EventStatus status;
    bool succeeded = false;
    operator EventStatus() const { return status; }
    operator bool() const { return succeeded; }
};

/// Tells whether the payload is of the kind wanted: if not, the call counts as refused.
typedef boost::function<bool(const boost::python::api::object& payload)> PayloadReader;

/// Everything thrown on the way becomes an event. Without a reader the payload isn't looked at.
LibraryResult callLibrary(const boost::python::api::object& target, const LibraryCall& call,
                          const PayloadReader& read = {});

// The steps, for operations that call more than one method or catch errors otherwise. Python errors pass;
// whoever calls them holds an InterpreterLock.
boost::python::api::object callMethod(const boost::python::api::object& target, const char* method,
                                      const LibraryArgument& argument = {});
int statusCodeOf(const boost::python::api::object& answer);
std::string messageOf(const boost::python::api::object& answer);
boost::python::api::object payloadOf(const boost::python::api::object& answer);
