// The user interface as the host shows it: every report and question goes through the host's callback.
#pragma once

#include <boost/thread/recursive_mutex.hpp>

#include <string>

#include "events/UI_Facade.h"
#include "events/UserMessageStringifier.h"
#include "foundation/Types.h"
#include "tc/CorvaneTC_Module.h"
#include "xml/XML_Element.h"

/// Serves one command. Events don't travel: they are collected in the command's own status. Without a
/// callback nothing is sent, and questions fail. The host may throw `Canceled` out of every call.
class CorvaneTC_UI_Facade : public UI_Facade {
public:
    CorvaneTC_UI_Facade(const std::string& title, const UserMessageStringifier& stringifier,
                        HostCallback callback, EventStatus& eventStatus);

    void reportCurrentOperation(const UserMessage& operation) override;
    void reportProgress(unsigned int completed) override;
    void incrementProgress(unsigned int intervals) override;
    void setProgressTotal(unsigned int total) override;
    std::string getStringFromUser(const UserMessage& prompt) override;
    std::vector<UserMessage>::const_iterator getChoiceFromUser(
        const UserMessage& prompt, const std::vector<UserMessage>& choices) override;
    void sendMessageToUser(const UserMessage& message) override;
    void reportEvent(const Event& event) override;
    void reportEventStatus(const EventStatus& status) override;
    void beginRun() override;
    /// The number of the attempt; questions show it from the second on.
    virtual void setRetry(int number) { retry = number; }

    /// Whether the calling thread runs the callback, for whichever command.
    static bool isInCallback();
    /// For the end of the component: from then on all calls throw `Canceled` instead.
    static void endCallbacks();
    static bool haveCallbacksEnded();

private:
    /// The host's reply, null when there is none.
    XML_ElementPtr doCallback(const XML_Element& document);
    void checkForCancelation();
    void sendProgress();
    XML_ElementPtr createPromptElement(const UserMessage& prompt, const std::string& type) const;
    std::string submitPromptAndGetResponseValue(const XML_Element& prompt);

    const std::string title;
    const UserMessageStringifier& stringifier;
    const HostCallback callback;
    EventStatus& eventStatus;
    UINT32 totalIntervals = 100;
    UINT32 completedIntervals = 0;
    int retry = 0;

    // Held while the host runs, which may come back into the facade. Always taken in the order event,
    // progress, callback.
    boost::recursive_mutex eventMutex;
    boost::recursive_mutex progressMutex;
    boost::recursive_mutex callbackMutex;
};
