// What the tests that change a server have in common: whatever way they end, the server is as it was, or the
// user is told that it isn't.
#pragma once

#include <boost/function.hpp>

#include "events/OperationGuard.h"
#include "tc/UI_Facade.h"

namespace cpu {

/// Runs a test's steps, then puts the server's settings back, which may add events. When an exception ends
/// the steps, nobody sees the result: then the events are reported here.
EventStatus runAndRestore(UI_Facade& facade, const boost::function<void(EventStatus&)>& steps,
                          const boost::function<void(EventStatus&)>& restore);

/// A setting that a test changes. No operation throws.
///
/// An original that couldn't be put back stays saved, the only state that outlives a run: the next run would
/// else take the changed setting for the original, "restore" it and pass.
template <typename Value>
class SavedSetting : boost::noncopyable {
public:
    typedef boost::function<EventStatus(Value&)> Read;
    typedef boost::function<EventStatus(Value)> Write;

    SavedSetting(const Read& read, const Write& write) : read(read), write(write) {}

    EventStatus save() {
        if (isOwed) return EventStatus();
        return guard("cpu::SavedSetting::save()", [this](EventStatus& status) {
            Value value = Value();
            status = read(value);
            if (!status.hasFailureEvents()) original = value;
        });
    }
    /// From now on the original is written back.
    void owe() { isOwed = true; }
    EventStatus change(Value value) {
        owe();
        return guard("cpu::SavedSetting::change()", [&](EventStatus& status) { status = write(value); });
    }
    EventStatus restore() {
        if (!isOwed) return EventStatus();
        const EventStatus status =
            guard("cpu::SavedSetting::restore()", [this](EventStatus& status) { status = write(original); });
        isOwed = status.hasFailureEvents();
        return status;
    }

private:
    static EventStatus guard(const char* signature, const boost::function<void(EventStatus&)>& body) {
        return guardOperation(signature, body);
    }

    const Read read;
    const Write write;
    Value original = Value();
    bool isOwed = false;
};

}  // namespace cpu
