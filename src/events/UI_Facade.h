// How discovery and tests talk to the user. Any thread of a test may call it.
//
// Every operation may throw `Canceled`, which ends the run: let it pass.
#pragma once

#include <boost/noncopyable.hpp>

#include <string>
#include <vector>

#include "events/EventStatus.h"

class UI_Facade : boost::noncopyable {
public:
    virtual ~UI_Facade() {}
    virtual void reportCurrentOperation(const UserMessage& operation) = 0;
    virtual void reportProgress(unsigned int completedIntervals) = 0;
    virtual void incrementProgress(unsigned int intervals) = 0;
    virtual void setProgressTotal(unsigned int totalIntervals) = 0;
    virtual std::string getStringFromUser(const UserMessage& prompt) = 0;
    /// The position of the chosen message in `choices`.
    virtual std::vector<UserMessage>::const_iterator getChoiceFromUser(
        const UserMessage& prompt, const std::vector<UserMessage>& choices) = 0;
    virtual void sendMessageToUser(const UserMessage& message) = 0;
    virtual void reportEvent(const Event& event) = 0;
    virtual void reportEventStatus(const EventStatus& status) = 0;
    /// Starts an attempt: no progress, and the events so far are forgotten.
    virtual void beginRun() = 0;
};
