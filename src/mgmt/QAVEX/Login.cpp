/*
 * Looks up the user and password for a script's mode in an XML data file. Whether the XML is
 * malformed or the mode is missing, the error names the file and the reason but not the contents.
 */
#include "mgmt/QAVEX/Login.h"

#include "events/Errors.h"
#include "files/FileAccessors.h"
#include "xml/XML_ParserStub.h"
#include "xml/XPath.h"

namespace Tavo::QAVEX {
namespace {

const char SIGNATURE[] = "Tavo::QAVEX::Login Tavo::QAVEX::readLogin(const string&)";
const char LOGIN_FILE[] = "test_components/cpu_ManagementProcessor.xml";

/// The parser's own error shows the line, and with it a password, in the log.
XML_ElementPtr parseWithoutQuoting(const std::string& text) {
    try {
        return XML_ParserStub().parseString(text);
    } catch (const err::XML_ParsingError& error) {
        // The line number is all that is taken over from the parser's error.
        throw err::FileError(SIGNATURE, "Malformed XML in line " + std::to_string(error.getLineNumber()),
                             LOGIN_FILE);
    }
}

}  // namespace

Login readLogin(const std::string& mode) {
    const XML_ElementPtr root = parseWithoutQuoting(TextFileAccessor(LOGIN_FILE).readContents());
    // For "write" the path is login[@mode='write'], so a mode must not contain a single quote.
    const auto logins = Utility::XML::findMatchingElements(root, "login[@mode='" + mode + "']");
    if (logins.empty()) throw err::FileError(SIGNATURE, "No login for mode " + mode, LOGIN_FILE);
    // Of several logins for one mode, the first counts.
    const XML_Attributes attributes = logins.front()->getAttributes();
    return {attributes["user"], attributes["password"]};
}

}  // namespace Tavo::QAVEX
