// How commands read the replies to their scripts.
#pragma once

#include <string>

#include "events/EventStatus.h"
#include "xml/XML_Element.h"

/// Problems are events, not exceptions; the output argument then stays as it was.
namespace Tavo::QAVEX::CommandUtility {

/// Reports the first RESPONSE and the first COMMENT below the root that aren't a success.
EventStatus handleResponseErrors(const XML_ElementPtr& reply, const std::string& commandName);

EventStatus safelyExtractString(const XML_ElementPtr& reply, const std::string& path, std::string& value);

// Decimal numbers: no white space, unit or sign.
EventStatus safelyCastStringToValue(const std::string& text, UINT32& value);
EventStatus safelyExtractValue(const XML_ElementPtr& reply, const std::string& path, UINT32& value);

/// Removes blanks and double quotes from both ends.
void trim(std::string& text);
/// Trimmed; empty when the path matches nothing.
std::string getNodeValue(const XML_ElementPtr& element, const std::string& path);

}  // namespace Tavo::QAVEX::CommandUtility
