// The entries of the tables that give each device type its name and its description.
#pragma once

#include <functional>
#include <string>

#include "descriptors/DeviceDescriptorManagerImpl.h"

typedef DeviceDescriptorManagerImpl Texts;
typedef std::function<std::string(const Texts&, const DiscoveredDevice&)> DeviceText;

inline DeviceText fixed(const std::string& text) {
    return [text](const Texts&, const DiscoveredDevice&) { return text; };
}

inline DeviceText message(const UserMessage& text) {
    return [text](const Texts& texts, const DiscoveredDevice&) { return texts.render(text); };
}
