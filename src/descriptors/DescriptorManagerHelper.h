// Captions and descriptions by name. Shared by the tables of tests and of test parameters.
#pragma once

#include <boost/noncopyable.hpp>

#include <map>
#include <string>

#include "events/UserMessage.h"

class UserMessageStringifier;

/// The first message that is registered for a name stays. Texts are rendered at each call.
class DescriptorManagerHelper : boost::noncopyable {
public:
    explicit DescriptorManagerHelper(const UserMessageStringifier& stringifier) : stringifier(stringifier) {}
    virtual ~DescriptorManagerHelper() {}

    /// The name itself when nothing is registered.
    virtual std::string getFriendlyName(const std::string& name) const;
    /// Empty when nothing is registered.
    virtual std::string getDescription(const std::string& name) const;
    virtual void insert(const std::string& name, const UserMessage& friendlyName);
    virtual void insert(const std::string& name, const UserMessage& friendlyName,
                        const UserMessage& description);

private:
    typedef std::map<std::string, UserMessage> Messages;

    std::string render(const Messages& messages, const std::string& name, const std::string& fallback) const;

    const UserMessageStringifier& stringifier;
    Messages friendlyNames;
    Messages descriptions;
};
