// How replies present a property: its caption, whether it is a technical detail, whether it is a hexadecimal
// dump.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include <map>
#include <set>
#include <string>

#include "events/UserMessage.h"
#include "model/PropertyName.h"

class UserMessageStringifier;

enum PresentationFlag { TECHNICAL = 0, HEX_DATA = 1 };

class PresentationFlagSet {
public:
    PresentationFlagSet() = default;
    PresentationFlagSet(const PresentationFlag& flag) : flags({flag}) {}
    bool hasFlag(const PresentationFlag& flag) const { return flags.count(flag) != 0; }

    static const PresentationFlagSet& DEFAULT;  // no flag

private:
    friend PresentationFlagSet operator|(const PresentationFlagSet& left, const PresentationFlagSet& right);

    std::set<PresentationFlag> flags;
};

PresentationFlagSet operator|(const PresentationFlagSet& left, const PresentationFlagSet& right);
PresentationFlagSet operator|(const PresentationFlag& left, const PresentationFlag& right);

/// Copies share the description, which may be missing.
class PropertyDescriptor {
public:
    PropertyDescriptor(const UserMessage& friendlyName, const PresentationFlagSet& flags)
        : flags(flags), friendlyName(friendlyName) {}
    PropertyDescriptor(const UserMessage& friendlyName, const UserMessage& description,
                       const PresentationFlagSet& flags)
        : flags(flags), friendlyName(friendlyName), description(new UserMessage(description)) {}

    PresentationFlagSet getPresentationFlagSet() const { return flags; }
    UserMessage getFriendlyName() const { return friendlyName; }
    boost::shared_ptr<UserMessage> getDescription() const { return description; }

private:
    PresentationFlagSet flags;
    UserMessage friendlyName;
    boost::shared_ptr<UserMessage> description;
};

class PropertyDescriptorManager : boost::noncopyable {
public:
    virtual ~PropertyDescriptorManager() {}
    /// The property's name when it has no caption.
    virtual std::string getFriendlyName(const PropertyName& name) const = 0;
    virtual std::string getDescription(const PropertyName& name) const = 0;
    virtual bool isTechnical(const PropertyName& name) const = 0;
    virtual bool isHexData(const PropertyName& name) const = 0;
};

class PropertyDescriptorManagerImpl : public PropertyDescriptorManager {
public:
    explicit PropertyDescriptorManagerImpl(const UserMessageStringifier& stringifier);
    std::string getFriendlyName(const PropertyName& name) const override;
    std::string getDescription(const PropertyName& name) const override;
    bool isTechnical(const PropertyName& name) const override { return hasFlag(name, TECHNICAL); }
    bool isHexData(const PropertyName& name) const override { return hasFlag(name, HEX_DATA); }

private:
    const PropertyDescriptor* find(const PropertyName& name) const;
    bool hasFlag(const PropertyName& name, PresentationFlag flag) const;

    const UserMessageStringifier& stringifier;
    std::map<std::string, PropertyDescriptor> descriptors;  // by unformatted name, whatever the index
};
