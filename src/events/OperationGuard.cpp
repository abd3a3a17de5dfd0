#include "events/OperationGuard.h"

#include <atomic>
#include <typeinfo>

#include "events/Canceled.h"
#include "events/Errors.h"
#include "events/Evt.h"
#include "events/Msg.h"
#include "foundation/Debugger.h"

namespace {

constinit std::atomic<ForeignExceptionArm> foreignExceptionArm{nullptr};

}  // namespace

std::string describeException(const std::string& signature, const std::exception& exception) {
    return describeException(signature, typeid(exception).name(), exception.what());
}

std::string describeException(const std::string& signature, const std::string& type,
                              const std::string& message) {
    return signature + " has caught an exception of type '" + type + "' with message of: " + message;
}

void setForeignExceptionArm(ForeignExceptionArm arm) {
    foreignExceptionArm = arm;
}

Event eventOfCurrentException(const char* signature) {
    try {
        throw;
    } catch (const Canceled&) {
        throw;
    } catch (const err::Exception& exception) {
        dbg::err(0) << exception << std::endl;
        return exception.getFailureEvent();
    } catch (const std::exception& exception) {
        dbg::err(0) << std::endl << describeException(signature, exception) << std::endl;
        return Evt::operationException + Msg::exceptionMessage % exception.what();
    } catch (...) {
        if (const ForeignExceptionArm arm = foreignExceptionArm) {
            if (const std::optional<Event> event = arm(signature)) return *event;
        }
        dbg::err(0) << signature << " has caught an unknown exception" << std::endl;
        return Evt::operationException;
    }
}

void guardOperation(const char* signature, EventStatus& status, const boost::function<void()>& body) {
    try {
        body();
    } catch (...) {
        status.append(eventOfCurrentException(signature));
    }
}

EventStatus guardOperation(const char* signature, const boost::function<void(EventStatus&)>& body) {
    EventStatus status;
    guardOperation(signature, status, [&] { body(status); });
    return status;
}
