#include "mgmt/RIS/LibraryCall.h"

#include <gtest/gtest.h>

#include "events/Errors.h"
#include "events/Evt.h"
#include "events/Msg.h"
#include "mgmt/RIS/Conversions.h"
#include "mgmt/RIS/PythonObjects.h"
#include "mgmt/RIS/RecordReader.h"
#include "support/DebugLogRecorder.h"

namespace {

namespace python = boost::python;

constexpr const char* SIGNATURE = "bool T::ask()";

LibraryResult ask(const char* answer, LibraryCall call = {SIGNATURE, "ask"}) {
    const std::string code = std::string("library = Object(ask=method(") + answer + "))";
    return callLibrary(pythonObject(code.c_str()), call,
                       [](const python::object& payload) { return !payload.is_none(); });
}

TEST(LibraryCallTest, WritesItsLinesInOrder) {
    const LibraryCall call = {.signature = SIGNATURE,
                              .method = "ask",
                              .entryLine = "%s",
                              .answerLine = "answered",
                              .statusLine = "%s statusCode = ",
                              .successLine = "%s done",
                              .refusalLine = "not done",
                              .otherSuccessCode = 31,
                              .reportsRefusal = true,
                              .refusalIsFailure = true};
    struct Case {
        const char* name;
        const char* answer;
        bool succeeds;
        const char* log;
    };
    const std::string start = "bool T::ask()\nanswered\nbool T::ask() statusCode = ";
    const Case cases[] = {
        {"Success", "answer(5)", true, "0\nbool T::ask() done\n"},
        {"OtherSuccess", "answer(5, 31)", true, "31\nbool T::ask() done\n"},
        {"Refused", "answer(5, 32)", false, "32\nnot done\nrefused\n"},
        {"WrongPayload", "answer(None)", false, "0\nbool T::ask() done\nnot done\nrefused\n"},
    };
    DebugLogRecorder log(dbg::Debugger::getInfoDebugStreamer());
    for (const Case& row : cases) {
        SCOPED_TRACE(row.name);
        const LibraryResult result = ask(row.answer, call);
        EXPECT_EQ(result.succeeded, row.succeeds);
        EXPECT_EQ(result.status.hasEventWithKeyOf(Evt::risInterfaceException), !row.succeeds);
        EXPECT_EQ(log.take(), start + row.log);
    }
    EXPECT_EQ(ask("answer(5, 7)").status.getEventCount(), 0u) << "A refusal is no failure by itself";
}

TEST(LibraryCallTest, WhateverTheLibraryDoesBecomesAnEvent) {
    struct Case {
        const char* name;
        const char* answer;
        const char* type;
        const char* message;
    };
    const Case cases[] = {
        {"NoSequence", "None", "<class 'TypeError'>", "'NoneType' object is not subscriptable"},
        {"EmptySequence", "[]", "<class 'IndexError'>", "list index out of range"},
        {"NoStatusCode", "[1, 2]", "<class 'AttributeError'>", "'int' object has no attribute 'status_code'"},
        {"Exception", "ValueError('why')", "<class 'ValueError'>", "why"},
        {"Exit", "SystemExit(3)", "<class 'SystemExit'>", "3"},
        {"UnreadableMessage", "ValueError(type('Bad', (), {'__str__': method(SystemExit())})())",
         "<class 'ValueError'>", "Unparseable boost::python error reading Exception Message."},
    };
    for (const Case& row : cases) {
        SCOPED_TRACE(row.name);
        const EventStatus status = ask(row.answer);
        ASSERT_EQ(status.getEventCount(), 1u);
        const UserMessage detail = status.getEventByIndex(0).getDetails().at(0);
        EXPECT_EQ(Evt::risInterfaceExceptionN + detail, status.getEventByIndex(0));
        EXPECT_EQ(boost::any_cast<std::string>(detail.getParameters().at(0).value), row.type);
        EXPECT_EQ(boost::any_cast<std::string>(detail.getParameters().at(1).value), row.message);
    }
    EXPECT_TRUE(ask("answer(5, 1 << 40)").status.hasEventWithKeyOf(Evt::operationException));
    EXPECT_FALSE(PyErr_Occurred());
}

TEST(LibraryCallTest, PassesItsArgument) {
    const python::object library = pythonObject("library = Object(ask=lambda argument: answer(argument))");
    const std::pair<LibraryArgument, const char*> cases[] = {
        {true, "True"}, {-5, "-5"}, {"gr\u00fcn", "gr\u00fcn"}};
    for (const auto& [argument, text] : cases) {
        std::string payload;
        EXPECT_TRUE(callLibrary(library, {.signature = SIGNATURE, .method = "ask", .argument = argument},
                                [&](const python::object& value) {
                                    payload = pythonText(value);
                                    return true;
                                }));
        EXPECT_EQ(payload, text);
    }
}

TEST(LibraryCallTest, APreconditionKeepsTheCallFromBeingMade) {
    const auto refuse = [] { throw err::SoftwareAssertionError("f()", "no"); };
    const LibraryResult result =
        ask("SystemExit()", {.signature = SIGNATURE, .method = "ask", .precondition = refuse});
    EXPECT_TRUE(result.status.hasEventWithKeyOf(Evt::internalSoftwareError));
}

}  // namespace
