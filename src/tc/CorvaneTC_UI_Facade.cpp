#include "tc/CorvaneTC_UI_Facade.h"

#include <cxxabi.h>
#include <unistd.h>

#include <boost/make_shared.hpp>
#include <boost/thread/lock_guard.hpp>
#include <boost/thread/synchronized_value.hpp>
#include <boost/thread/thread.hpp>

#include <atomic>
#include <set>
#include <stdexcept>

#include "events/Canceled.h"
#include "events/Msg.h"
#include "foundation/Debugger.h"
#include "foundation/OnScopeExit.h"
#include "foundation/Utility.h"
#include "xml/XML_ElementStub.h"
#include "xml/XML_ParserStub.h"
#include "xml/XML_TextNormalizer.h"

namespace {

constexpr char DIAG_UPDATE_TAG[] = "diagUpdate";
constexpr char OPERATION_CAPTION_ATTR[] = "OperationCaption";
constexpr char PERCENT_COMPLETE_ATTR[] = "percentComplete";
constexpr char DIAG_PROMPT_TAG[] = "diagPrompt";
constexpr char CAPTION_ATTR[] = "caption";
constexpr char TYPE_ATTR[] = "type";
constexpr char TYPE_TEXT_VALUE[] = "text";
constexpr char TYPE_BUTTON_VALUE[] = "button";
constexpr char OPTION_TAG[] = "option";
constexpr char PROMPT_RESPONSE_TAG[] = "promptResponse";
constexpr char VALUE_ATTR[] = "value";

typedef boost::lock_guard<boost::recursive_mutex> Lock;

typedef boost::synchronized_value<std::multiset<boost::thread::id>> ThreadList;

/// The threads that run a callback, each as often as it does. A thread_local variable would be simpler, but
/// in a library that is loaded at run time the sanitizers' leak check can't bear one. Never destroyed: a
/// command can outlive the exit.
ThreadList& callbackThreads = *new ThreadList;

std::atomic<bool> haveEnded = false;

/// Python, when it ends, unwinds a thread that is in its code. The process wouldn't survive that here, where
/// all exceptions are caught: the thread stops instead.
const char* callHost(HostCallback callback, const std::string& text) {
    try {
        return callback(text.c_str());
    } catch (const abi::__forced_unwind&) {
        while (true) ::pause();
    }
}

}  // namespace

CorvaneTC_UI_Facade::CorvaneTC_UI_Facade(const std::string& title, const UserMessageStringifier& stringifier,
                                         HostCallback callback, EventStatus& eventStatus)
    : title(title), stringifier(stringifier), callback(callback), eventStatus(eventStatus) {}

XML_ElementPtr CorvaneTC_UI_Facade::doCallback(const XML_Element& document) {
    const Lock lock(callbackMutex);
    if (haveEnded) throw Canceled();
    if (!callback) return XML_ElementPtr();
    const std::string text = XML_TextNormalizer::replaceForeignCharacters(Utility::stringify(document));
    callbackThreads->insert(boost::this_thread::get_id());
    const OnScopeExit end([] { callbackThreads->extract(boost::this_thread::get_id()); });
    const char* const reply = callHost(callback, text);
    return reply ? XML_ParserStub().parseString(reply) : XML_ElementPtr();
}

bool CorvaneTC_UI_Facade::isInCallback() {
    return callbackThreads->contains(boost::this_thread::get_id());
}

void CorvaneTC_UI_Facade::endCallbacks() {
    haveEnded = true;
}

bool CorvaneTC_UI_Facade::haveCallbacksEnded() {
    return haveEnded;
}

void CorvaneTC_UI_Facade::checkForCancelation() {
    doCallback(XML_ElementStub("bogus"));
}

void CorvaneTC_UI_Facade::reportCurrentOperation(const UserMessage& operation) {
    XML_ElementStub update(DIAG_UPDATE_TAG);
    update.setAttribute(OPERATION_CAPTION_ATTR, stringifier.getString(operation));
    doCallback(update);
}

void CorvaneTC_UI_Facade::sendProgress() {
    const UINT64 percentage =
        completedIntervals < totalIntervals ? UINT64(completedIntervals) * 100 / totalIntervals : 100;
    XML_ElementStub update(DIAG_UPDATE_TAG);
    update.setAttribute(PERCENT_COMPLETE_ATTR, std::to_string(percentage));
    doCallback(update);
}

void CorvaneTC_UI_Facade::reportProgress(unsigned int completed) {
    const Lock lock(progressMutex);
    completedIntervals = completed;
    sendProgress();
}

void CorvaneTC_UI_Facade::incrementProgress(unsigned int intervals) {
    const Lock lock(progressMutex);
    completedIntervals += intervals;
    sendProgress();
}

void CorvaneTC_UI_Facade::setProgressTotal(unsigned int total) {
    const Lock lock(progressMutex);
    if (total == 0)
        throw std::invalid_argument(
            "CorvaneTC_UI_Facade::setProgressTotal: inTotalIntervals must be greater than zero");
    totalIntervals = total;
    checkForCancelation();
}

XML_ElementPtr CorvaneTC_UI_Facade::createPromptElement(const UserMessage& prompt,
                                                        const std::string& type) const {
    std::string text = stringifier.getString(prompt);
    if (retry > 1) text += " " + stringifier.getString(Msg::tryNumber % retry);
    const XML_ElementPtr element = boost::make_shared<XML_ElementStub>(DIAG_PROMPT_TAG);
    element->setAttribute(CAPTION_ATTR, title);
    element->setAttribute(TYPE_ATTR, type);
    element->addTextContent(text);
    return element;
}

std::string CorvaneTC_UI_Facade::submitPromptAndGetResponseValue(const XML_Element& prompt) {
    const std::string where = "CorvaneTC_UI_Facade::submitPromptAndGetResponseValue: ";
    const XML_ElementPtr response = doCallback(prompt);
    if (!response) throw std::range_error(where + "callback returned no response");
    if (response->getTagName() != PROMPT_RESPONSE_TAG)
        throw std::range_error(where + "callback response is not '" + PROMPT_RESPONSE_TAG + "' but is '" +
                               response->getTagName() + "'");
    const XML_Attributes attributes = response->getAttributes();
    const XML_Attributes::const_iterator value = attributes.find(VALUE_ATTR);
    if (value == attributes.end())
        throw std::range_error(where + "'" + PROMPT_RESPONSE_TAG + "' tag is missing the '" + VALUE_ATTR +
                               "' attribute");
    return value->getValue();
}

std::string CorvaneTC_UI_Facade::getStringFromUser(const UserMessage& prompt) {
    return submitPromptAndGetResponseValue(*createPromptElement(prompt, TYPE_TEXT_VALUE));
}

std::vector<UserMessage>::const_iterator CorvaneTC_UI_Facade::getChoiceFromUser(
    const UserMessage& prompt, const std::vector<UserMessage>& choices) {
    if (choices.empty())
        throw std::invalid_argument("CorvaneTC_UI_Facade::getChoiceFromUser:  choices should not be empty");
    const XML_ElementPtr element = createPromptElement(prompt, TYPE_BUTTON_VALUE);
    for (const UserMessage& choice : choices)
        element->addChildElement(OPTION_TAG)->setAttribute(CAPTION_ATTR, stringifier.getString(choice));

    const std::string value = submitPromptAndGetResponseValue(*element);
    unsigned int index;
    try {
        index = Utility::our_lexical_cast<unsigned int>(value);
    } catch (const std::invalid_argument& exception) {
        throw std::range_error(exception.what());
    }
    if (index >= choices.size())
        throw std::range_error("CorvaneTC_UI_Facade::getChoiceFromUser: value from callback: " + value +
                               " is not in range of possible choices: " + std::to_string(choices.size()));
    return choices.begin() + index;
}

void CorvaneTC_UI_Facade::sendMessageToUser(const UserMessage& message) {
    getChoiceFromUser(message, std::vector<UserMessage>(1, Msg::ok));
}

void CorvaneTC_UI_Facade::reportEvent(const Event& event) {
    const Lock lock(eventMutex);
    eventStatus.append(event);
    checkForCancelation();
}

void CorvaneTC_UI_Facade::reportEventStatus(const EventStatus& status) {
    const Lock lock(eventMutex);
    eventStatus.append(status);
    checkForCancelation();
}

void CorvaneTC_UI_Facade::beginRun() {
    const std::string where = "CorvaneTC_UI_Facade::beginRun()";
    dbg::info(0) << where << std::endl;
    const Lock lock(eventMutex);
    dbg::info(0) << where << " - mutex locked" << std::endl;
    reportProgress(0);
    dbg::info(0) << where << " - report progress" << std::endl;
    eventStatus = EventStatus();
    dbg::info(0) << where << " - event status created" << std::endl;
}
