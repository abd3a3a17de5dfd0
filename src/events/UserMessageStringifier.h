// Turns messages into text in the user's language.
#pragma once

#include <boost/noncopyable.hpp>

#include <string>

#include "events/UserMessage.h"

class UserMessageStringifier : boost::noncopyable {
public:
    virtual ~UserMessageStringifier() {}
    /// Throws when the text expects another number of parameters than the message has.
    virtual std::string getString(const UserMessage& message) const = 0;
    /// "en", "de", "es", "fr", "it", "ja", "zh", or empty for English. Throws std::invalid_argument.
    virtual void setLanguage(const std::string& language) = 0;
};
