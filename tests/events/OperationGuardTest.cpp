#include "events/OperationGuard.h"

#include <gtest/gtest.h>

#include "events/Canceled.h"
#include "events/Errors.h"
#include "events/Evt.h"
#include "events/Msg.h"
#include "support/DebugLogRecorder.h"

namespace {

struct ForeignError {};

std::optional<Event> foreignArm(const char* signature) {
    try {
        throw;
    } catch (const ForeignError&) {
        dbg::err(0) << describeException(signature, "TypeError", "bad") << " and more" << std::endl;
        return Evt::risInterfaceExceptionN + Msg::exceptionMessage % "TypeError" % "bad";
    } catch (...) {
        return std::nullopt;
    }
}

TEST(OperationGuardTest, EachKindOfExceptionHasItsEventAndItsLogLine) {
    struct Case {
        const char* name;
        boost::function<void()> body;
        Event event;
        const char* log;
    };
    const Case cases[] = {
        {"Component", [] { throw err::FirmwareError("f()", "bad"); },
         Evt::unexpectedFirmwareProblem + Msg::exceptionMessage % "bad",
         "FirmwareError thrown by f(): bad\n"},
        {"Standard", [] { throw std::runtime_error("why"); },
         Evt::operationException + Msg::exceptionMessage % "why",
         "\nT::run() has caught an exception of type 'St13runtime_error' with message of: why\n"},
        {"Foreign", [] { throw ForeignError(); },
         Evt::risInterfaceExceptionN + Msg::exceptionMessage % "TypeError" % "bad",
         "T::run() has caught an exception of type 'TypeError' with message of: bad and more\n"},
        {"Unknown", [] { throw 5; }, Evt::operationException, "T::run() has caught an unknown exception\n"},
    };
    DebugLogRecorder log(dbg::Debugger::getErrDebugStreamer());
    setForeignExceptionArm(foreignArm);
    for (const Case& row : cases) {
        SCOPED_TRACE(row.name);
        const EventStatus status = guardOperation("T::run()", [&](EventStatus& result) {
            result.append(Evt::badIndex);
            row.body();
        });
        EXPECT_EQ(status.getAllEvents(), (std::vector<Event>{Evt::badIndex, row.event}));
        EXPECT_EQ(log.take(), row.log);
    }
    setForeignExceptionArm(nullptr);
}

TEST(OperationGuardTest, LetsACancellationPass) {
    EventStatus status;
    EXPECT_THROW(guardOperation("T::run()", status, [] { throw Canceled(); }), Canceled);
    EXPECT_EQ(status.getEventCount(), 0u);
}

}  // namespace
