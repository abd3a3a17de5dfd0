/*
 * Builds properties whose texts are free of low control characters, whether they are set at
 * construction or later. The constructor that takes a FullPropertyName goes through the plain one,
 * so both refuse an empty name.
 */
#include "model/Property.h"

#include <algorithm>
#include <stdexcept>

namespace {

std::string withoutControlCharacters(std::string text) {
    // Tab (0x09) and line feed (0x0A) fall in this range: "a", a line feed and "b" become "a?b".
    // The length stays the same.
    std::replace_if(
        text.begin(), text.end(), [](char c) { return c >= 0x01 && c <= 0x1A; }, '?');
    return text;
}

}  // namespace

// Never destroyed: a command can outlive the exit.
std::string& Property::INVALID = *new std::string("(Invalid)");
std::string& Property::NOT_AVAILABLE = *new std::string("(Not Available)");

Property::Property(const std::string& name, const std::string& value, const EventStatus& status)
    : name(name), value(withoutControlCharacters(value)), status(status) {
    if (name.empty()) throw std::invalid_argument("Empty name passed to Property constructor");
}

Property::Property(const FullPropertyName& name, const std::string& value, const EventStatus& status,
                   const std::string& caption, const std::string& description)
    : Property(name.getFormattedName(), value, status) {
    this->caption = withoutControlCharacters(caption);
    this->description = withoutControlCharacters(description);
}

void Property::setValue(const std::string& newValue) {
    // Cleans the text as the constructor does, so equal inputs compare equal however they were
    // set. The events stay as they were.
    value = withoutControlCharacters(newValue);
}
