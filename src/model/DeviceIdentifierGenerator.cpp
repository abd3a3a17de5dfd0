/*
 * Joins a type's name with a number, which comes either from a counter kept for each type or from
 * the caller.
 */
#include "model/DeviceIdentifierGenerator.h"

#include <stdexcept>

std::string DeviceIdentifierGenerator::generateIdentifier(const DeviceType& type) {
    if (type == DeviceType::UNSUPPORTED)
        throw std::invalid_argument(
            "DeviceIdentifierGenerator::generateIdentifier() Attempting to generate identifier for an "
            "unsupported device type");
    // A new type's counter starts at 0, so incrementing before use gives its first device 1.
    return DeviceType::toString(type) + std::to_string(++counters[type]);
}

std::string DeviceIdentifierGenerator::generateIdentifierFromIndex(const DeviceType& type, UINT8 index) {
    if (type == DeviceType::UNSUPPORTED)
        throw std::invalid_argument(
            "DeviceIdentifierGenerator::setIdentifier() Attempting to set identifier for an unsupported "
            "device type");
    // Leaves the counters alone: index 1 gives the same text as the type's first generated
    // identifier.
    return DeviceType::toString(type) + std::to_string(index);
}
