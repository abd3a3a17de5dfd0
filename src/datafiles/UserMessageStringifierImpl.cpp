#include "datafiles/UserMessageStringifierImpl.h"

#include <algorithm>
#include <stdexcept>

#include "datafiles/DecimalNumber.h"
#include "events/Msg.h"
#include "foundation/Debugger.h"
#include "foundation/Lasting.h"
#include "foundation/Utility.h"
#include "xml/XML_ParserStub.h"

namespace {

const auto& ClassName = *lasting(std::string("UserMessageStringifierImpl"));
const auto& ENGLISH_LANGUAGE = *lasting(std::string("en"));
constexpr std::size_t LONGEST_EXCEPTION_TEXT = 300;

template <typename Exception, typename... Values>
[[noreturn]] void fail(const char* format, const Values&... values) {
    throw Exception(Utility::formatText(format, ClassName, values...));
}

/// A Python error comes as type, message and traceback. People read the beginning of its message, or the type
/// if it has none; the log has them all.
std::vector<UserMessage::Parameter> getArguments(const UserMessage& message) {
    const std::vector<UserMessage::Parameter> parameters = message.getParameters();
    if (message.getKey() != Msg::exceptionMessage.getKey() || parameters.size() < 2) return parameters;

    std::string text = boost::any_cast<std::string>(parameters[1].value);
    Utility::trimWhitespace(text);
    if (text.empty()) return {parameters[0]};
    std::size_t length = std::min({text.find('\n'), text.size(), LONGEST_EXCEPTION_TEXT});
    while (length < text.size() && (text[length] & 0xC0) == 0x80) --length;  // in the middle of a character
    text.resize(length);
    return {UserMessage::Parameter(text, UserMessage::STRING)};
}

}  // namespace

UserMessageStringifierImpl::UserMessageStringifierImpl(TextFileAccessor& messagesFile,
                                                       unsigned int expectedChecksum) {
    const std::string text = messagesFile.readContents();
    const XML_ElementPtr root =
        XML_ParserStub().parseContents(text, messagesFile.getFilename(), XML_Parser::REJECT_EMPTY_FILE);
    const unsigned int checksum = Utility::checksum(text);
    if (checksum != expectedChecksum)
        fail<std::invalid_argument>("%1%::%2%: Incorrect checksum of file '%3%'; actual: %4%, expected: %5%",
                                    "initialize", messagesFile.getFilename(), checksum, expectedChecksum);
    const std::string expectedTag = "userMessages";
    if (root->getTagName() != expectedTag)
        fail<std::invalid_argument>(
            "%1%::%2%: Incorrect root tag in file '%3%'; actual: <%4%>, expected: <%5%>", "initialize",
            messagesFile.getFilename(), root->getTagName(), expectedTag);
    for (const XML_ElementPtr& child : root->getChildElements())
        if (child->getTagName() == "msg") handleMsgXML_Element(child);
}

void UserMessageStringifierImpl::handleMsgXML_Element(XML_ElementPtr msg) {
    const char* const function = "handleMsgXML_Element";
    const std::string id = msg->getAttributes()["id"];
    if (!isDecimalNumber(id))
        fail<std::invalid_argument>("%1%::%2%: Invalid id attribute: '%3%'", function, id);

    TextsByLanguage texts;
    for (const XML_ElementPtr& child : msg->getChildElements()) {
        const std::string code = child->getTagName();
        if (!isLanguageValid(code))
            fail<std::invalid_argument>("%1%::%2%: Unexpected language tag: '%3%'", function, code);
        texts[code] = child->getTextContent();
    }
    if (texts[ENGLISH_LANGUAGE].empty())
        fail<std::invalid_argument>("%1%::%2%: Empty or missing English string for message with key '%3%'",
                                    function, id);
    if (!messages.emplace(parseDecimalNumber<UINT64>(id), std::move(texts)).second)
        fail<std::invalid_argument>("%1%::%2%: A message with key '%3%' already exists!", function, id);
}

bool UserMessageStringifierImpl::isLanguageValid(const std::string& language) {
    static const char* const LANGUAGES[] = {"en", "de", "es", "fr", "it", "ja", "zh"};
    return std::find(std::begin(LANGUAGES), std::end(LANGUAGES), language) != std::end(LANGUAGES);
}

void UserMessageStringifierImpl::setLanguage(const std::string& chosen) {
    if (!chosen.empty() && !isLanguageValid(chosen))
        fail<std::invalid_argument>("%1%::%2%: Invalid language: '%3%'", "setLanguage", chosen);
    language = chosen.empty() ? ENGLISH_LANGUAGE : chosen;
}

const std::string& UserMessageStringifierImpl::findText(const TextsByLanguage& texts, UINT64 key) const {
    for (const std::string& code : {language, ENGLISH_LANGUAGE}) {
        const auto text = texts.find(code);
        if (text != texts.end() && !text->second.empty()) return text->second;
    }
    fail<std::domain_error>("%1%::%2%: Empty or missing English string for message with key %3%", "getString",
                            key);
}

std::string UserMessageStringifierImpl::getString(const UserMessage& message) const {
    const std::string location = ClassName + "::getString";
    if (language.empty())
        throw std::domain_error(location + ": language has not yet been set (via setLanguage())");

    const UINT64 key = message.getKey().getValue();
    const auto found = messages.find(key);
    if (found == messages.end()) {
        const std::string substitute = "MSG_" + std::to_string(key);
        dbg::err(0) << "UserMessage key " << substitute << " was not found. Panic." << std::endl;
        return substitute;
    }

    const std::string& text = findText(found->second, key);
    const std::vector<UserMessage::Parameter> arguments = getArguments(message);
    boost::format format;
    const auto getCounts = [&] {
        return " parameters given; actual: " + std::to_string(arguments.size()) +
               ", expected: " + std::to_string(format.expected_args());
    };
    try {
        format = Utility::createFormat(text);
        for (const UserMessage::Parameter& argument : arguments)
            argument.visit([&](const auto& value) { format % value; });
        return format.str();
    } catch (const boost::io::too_many_args&) {
        throw std::invalid_argument(location + ": Too many" + getCounts());
    } catch (const boost::io::too_few_args&) {
        throw std::invalid_argument(location + ": Too few" + getCounts());
    } catch (const boost::io::format_error&) {
        throw std::domain_error(location + ": format string '" + text + "' was ill-formed.");
    }
}
