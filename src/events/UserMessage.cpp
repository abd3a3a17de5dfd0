#include "events/UserMessage.h"

#include <utility>

namespace {

template <typename T>
UserMessage withParameter(UserMessage&& message, const T& value, UserMessage::ParameterType type) {
    message.addParameter(value, type);
    return std::move(message);
}

}  // namespace

bool UserMessage::Parameter::operator==(const Parameter& other) const {
    if (type != other.type) return false;
    bool equal = false;
    visit([&]<typename T>(const T& held) { equal = held == boost::any_cast<const T&>(other.value); });
    return equal;
}

void UserMessage::addParameter(boost::any value, ParameterType type) {
    parameters.push_back(Parameter(value, type));
}

UserMessage operator%(UserMessage message, unsigned char value) {
    return withParameter(std::move(message), value, UserMessage::UNSIGNED_CHAR);
}
UserMessage operator%(UserMessage message, unsigned short value) {
    return withParameter(std::move(message), value, UserMessage::UNSIGNED_SHORT);
}
UserMessage operator%(UserMessage message, unsigned int value) {
    return withParameter(std::move(message), value, UserMessage::UNSIGNED_INT);
}
UserMessage operator%(UserMessage message, unsigned long long value) {
    return withParameter(std::move(message), value, UserMessage::UNSIGNED_LONG_LONG);
}
UserMessage operator%(UserMessage message, char value) {
    return withParameter(std::move(message), value, UserMessage::CHAR);
}
UserMessage operator%(UserMessage message, int value) {
    return withParameter(std::move(message), value, UserMessage::INT);
}
UserMessage operator%(UserMessage message, long value) {
    return withParameter(std::move(message), value, UserMessage::LONG);
}
UserMessage operator%(UserMessage message, long long value) {
    return withParameter(std::move(message), value, UserMessage::LONG_LONG);
}
UserMessage operator%(UserMessage message, double value) {
    return withParameter(std::move(message), value, UserMessage::DOUBLE);
}
UserMessage operator%(UserMessage message, long double value) {
    return withParameter(std::move(message), value, UserMessage::LONG_DOUBLE);
}
UserMessage operator%(UserMessage message, const std::string& value) {
    return withParameter(std::move(message), value, UserMessage::STRING);
}
