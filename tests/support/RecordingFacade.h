// A user interface that records what discovery and tests report, and answers their questions.
#pragma once

#include <boost/thread/lock_guard.hpp>
#include <boost/thread/mutex.hpp>

#include <string>
#include <vector>

#include "events/Canceled.h"
#include "tc/UI_Facade.h"

/// Any thread may call it; read the records when the run is over.
class RecordingFacade : public UI_Facade {
public:
    // What the user does. Calls count from 1 over all operations; 0: never cancels.
    unsigned int cancelAtCall = 0;
    std::string enteredText;
    std::size_t chosenIndex = 0;

    // What was reported.
    unsigned int calls = 0;
    unsigned int progressTotal = 100;
    unsigned int completedIntervals = 0;
    std::vector<UserMessage> operations;
    std::vector<UserMessage> prompts;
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
    std::string getStringFromUser(const UserMessage& prompt) override {
        record([&] { prompts.push_back(prompt); });
        return enteredText;
    }
    std::vector<UserMessage>::const_iterator getChoiceFromUser(
        const UserMessage& prompt, const std::vector<UserMessage>& choices) override {
        record([&] { prompts.push_back(prompt); });
        return choices.begin() + static_cast<std::ptrdiff_t>(chosenIndex);
    }
    void sendMessageToUser(const UserMessage& message) override {
        record([&] { prompts.push_back(message); });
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
