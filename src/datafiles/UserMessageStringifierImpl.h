// The texts of the messages file, which must be the one that the component was built with.
#pragma once

#include <map>
#include <string>

#include "events/UserMessageStringifier.h"
#include "files/FileAccessors.h"
#include "xml/XML_Element.h"

class UserMessageStringifierImpl : public UserMessageStringifier {
public:
    /// Reads the file. Throws std::invalid_argument for another checksum and for contents that make no sense.
    UserMessageStringifierImpl(TextFileAccessor& messagesFile, unsigned int expectedChecksum);

    std::string getString(const UserMessage& message) const override;
    void setLanguage(const std::string& language) override;

private:
    typedef std::map<std::string, std::string> TextsByLanguage;

    void handleMsgXML_Element(XML_ElementPtr msg);
    static bool isLanguageValid(const std::string& language);
    const std::string& findText(const TextsByLanguage& texts, UINT64 key) const;

    std::map<UINT64, TextsByLanguage> messages;
    std::string language;
};
