// A user interface that records reports. Its user enters nothing and takes the first of choices.
#pragma once

#include <boost/thread/lock_guard.hpp>
#include <boost/thread/mutex.hpp>

#include <string>
#include <vector>

#include "events/Canceled.h"
#include "events/UI_Facade.h"

/// Any thread may call it; read the records when the run is over.
class RecordingFacade : public UI_Facade {
public:
    /// When the user cancels. Calls count from 1 over all operations; 0: never.
    unsigned int cancelAtCall = 0;

    // What was reported.
    unsigned int calls = 0;
    unsigned int progressTotal = 100;
    unsigned int completedIntervals = 0;
    std::vector<UserMessage> operations;
    EventStatus events;

    void reportCurrentOperation(const UserMessage& operation) override {
        record([&] { operations.push_back(operation); });
    }
    void reportProgress(unsigned int completed) override {
        record([&] { completedIntervals = completed; });
    }
    void incrementProgress(unsigned int intervals) override {
        record([&] { completedIntervals += intervals; });
    }
    void setProgressTotal(unsigned int total) override {
        record([&] { progressTotal = total; });
    }
    std::string getStringFromUser(const UserMessage&) override {
        record([] {});
        return "";
    }
    std::vector<UserMessage>::const_iterator getChoiceFromUser(
        const UserMessage&, const std::vector<UserMessage>& choices) override {
        record([] {});
        return choices.begin();
    }
    void sendMessageToUser(const UserMessage&) override {
        record([] {});
    }
    void reportEvent(const Event& event) override {
        record([&] { events.append(event); });
    }
    void reportEventStatus(const EventStatus& status) override {
        record([&] { events.append(status); });
    }
    void beginRun() override {
        record([&] {
            completedIntervals = 0;
            events = EventStatus();
        });
    }

private:
    template <typename Action>
    void record(const Action& action) {
        boost::lock_guard<boost::mutex> lock(mutex);
        action();
        if (++calls == cancelAtCall) throw Canceled();
    }

    boost::mutex mutex;
};
