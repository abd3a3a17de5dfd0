// A text for a user in language-neutral form: the key of a text in the messages file and its parameters.
#pragma once

#include <boost/any.hpp>

#include <string>
#include <vector>

#include "foundation/Types.h"

class UserMessageKey {
public:
    explicit constexpr UserMessageKey(UINT64 value) : value(value) {}
    constexpr UINT64 getValue() const { return value; }
    bool operator==(const UserMessageKey& other) const = default;
    bool operator<(const UserMessageKey& other) const { return value < other.value; }

private:
    UINT64 value;
};

class UserMessage {
public:
    /// The exact type that a parameter holds.
    enum ParameterType {
        UNSIGNED_CHAR = 0,
        UNSIGNED_SHORT = 1,
        UNSIGNED_INT = 2,
        UNSIGNED_LONG_LONG = 3,
        CHAR = 4,
        INT = 5,
        LONG = 6,
        LONG_LONG = 7,
        DOUBLE = 8,
        LONG_DOUBLE = 9,
        STRING = 10
    };

    struct Parameter {
        Parameter(const boost::any& value, ParameterType type) : value(value), type(type) {}
        bool operator==(const Parameter& other) const;
        /// Calls a function with the value as it is held; not at all for an unknown type.
        template <typename Function>
        void visit(const Function& function) const;

        boost::any value;
        ParameterType type;
    };

    explicit constexpr UserMessage(const UserMessageKey& key) : key(key) {}

    UserMessageKey getKey() const { return key; }
    std::vector<Parameter> getParameters() const { return parameters; }
    void addParameter(boost::any value, ParameterType type);
    bool operator==(const UserMessage& other) const = default;

private:
    UserMessageKey key;
    std::vector<Parameter> parameters;
};

template <typename Function>
void UserMessage::Parameter::visit(const Function& function) const {
    switch (type) {
        case UNSIGNED_CHAR:
            return function(boost::any_cast<const unsigned char&>(value));
        case UNSIGNED_SHORT:
            return function(boost::any_cast<const unsigned short&>(value));
        case UNSIGNED_INT:
            return function(boost::any_cast<const unsigned int&>(value));
        case UNSIGNED_LONG_LONG:
            return function(boost::any_cast<const unsigned long long&>(value));
        case CHAR:
            return function(boost::any_cast<const char&>(value));
        case INT:
            return function(boost::any_cast<const int&>(value));
        case LONG:
            return function(boost::any_cast<const long&>(value));
        case LONG_LONG:
            return function(boost::any_cast<const long long&>(value));
        case DOUBLE:
            return function(boost::any_cast<const double&>(value));
        case LONG_DOUBLE:
            return function(boost::any_cast<const long double&>(value));
        case STRING:
            return function(boost::any_cast<const std::string&>(value));
    }
}

// A copy of the message with one more parameter. Cast an `unsigned long` to one of these types.
UserMessage operator%(UserMessage message, unsigned char value);
UserMessage operator%(UserMessage message, unsigned short value);
UserMessage operator%(UserMessage message, unsigned int value);
UserMessage operator%(UserMessage message, unsigned long long value);
UserMessage operator%(UserMessage message, char value);
UserMessage operator%(UserMessage message, int value);
UserMessage operator%(UserMessage message, long value);
UserMessage operator%(UserMessage message, long long value);
UserMessage operator%(UserMessage message, double value);
UserMessage operator%(UserMessage message, long double value);
UserMessage operator%(UserMessage message, const std::string& value);
