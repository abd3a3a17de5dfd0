// Between plain text and the form it takes inside XML: "a < b" and "a &lt; b". What is written reads back
// equal, whatever bytes it holds.
#pragma once

#include <string>

class XML_TextNormalizer {
public:
    enum ContentType { ELEMENT_TEXT = 0, ATTRIBUTE_VALUE = 1 };

    /// Replaces references by their characters; an unknown one stays as written. A number of more than
    /// 16 bits throws boost::bad_lexical_cast or std::invalid_argument.
    static std::string normalizeInputText(std::string text);
    /// Replaces what can't stand literally: markup, control characters, bytes that aren't valid UTF-8.
    static std::string normalizeOutputText(const std::string& text, ContentType type);
    /// For the parsers of others: "?" stands for each character of a written document that XML 1.0 can't
    /// hold, not even as a reference. They would refuse all of it.
    static std::string replaceForeignCharacters(const std::string& document);
};
