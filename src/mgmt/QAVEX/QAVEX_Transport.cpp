/*
 * Runs one script through quilbo and returns the reply as an XML tree. The script is checked for
 * its size, written to the exchange files under an interprocess lock and handed to the tool by a
 * shell command. The raw reply then passes through a fixed chain: the password is masked, a root
 * element is put around the text, a refusal in a comment becomes an element, and only then is it
 * logged and parsed. Refusals are not judged here but remain in the tree, where
 * CommandUtility::handleResponseErrors can find them.
 */
#include "mgmt/QAVEX/QAVEX_Transport.h"

#include <boost/algorithm/string/replace.hpp>
#include <boost/algorithm/string/trim.hpp>
#include <boost/regex.hpp>

#include "events/Errors.h"
#include "foundation/Debugger.h"
#include "foundation/Lasting.h"
#include "foundation/Utility.h"
#include "mgmt/QAVEX/ExchangeFiles.h"
#include "os/ShellWrapper.h"
#include "xml/XML_ParserStub.h"
#include "xml/XML_TextNormalizer.h"
#include "xml/XPath.h"

namespace Tavo::QAVEX {
namespace {

const char EXECUTE[] = "virtual XML_ElementPtr Tavo::QAVEX::QAVEX_Transport::execute(XML_ElementPtr)";

/// The largest script that quilbo takes, and the tags that it puts around each.
constexpr std::size_t MAXIMUM_XML_DATA_SIZE = 2048;
constexpr std::size_t ENVELOPE_SIZE = 31;
// 2048 - 31 = 2017 characters are left for the script itself.
constexpr std::size_t MAXIMUM_XML_COMMAND_SIZE = MAXIMUM_XML_DATA_SIZE - ENVELOPE_SIZE;

/// A reply is a sequence of elements and comments.
const char REPLY_START[] =
    "<?xml version=\"1.0\"?>\n"
    "<QAVEX VERSION=\"2.22\">\n"
    "<RESPONSE STATUS=\"0x0000\" MESSAGE='No error'/>\n";
const char REPLY_END[] = "</QAVEX>";

void logText(const char* kind, const std::string& text) {
    // Takes both kinds of quotes: PASSWORD = 'abc' is logged as PASSWORD = "****".
    static const auto& PASSWORD = *lasting(boost::regex("(\\bPASSWORD\\s*=\\s*)(\"[^\"]*\"|'[^']*')"));
    dbg::info(0) << "QAVEX_Transport::execute() " << kind << " string (" << text.length() << " bytes): {"
                 << std::endl
                 << boost::regex_replace(text, PASSWORD, "$1\"****\"") << std::endl
                 << "}" << std::endl
                 << std::endl;
}

/// quilbo tells a refusal in a comment, which the parser drops: the first one becomes an element.
void convertXML_CommentToNode(std::string& reply) {
    // The first group is the status, the second the message up to the end of the comment.
    static const auto& REFUSAL = *lasting(
        boost::regex("<!--\\s*ERROR\\s*:\\s*STATUS\\s*=\\s*(0x[0-9A-Fa-f]+)\\s+MESSAGE\\s*=(.*)-->"));
    const std::string end = "-->";
    for (std::size_t from = reply.find("<!--"); from != std::string::npos; from = reply.find("<!--", from)) {
        std::size_t to = reply.find(end, from);
        // A comment without an end is left as it is, for the parser to judge.
        if (to == std::string::npos) return;
        to += end.length();
        boost::smatch parts;
        // The match is confined to a single comment, from its start to the nearest end. Otherwise
        // the greedy message could swallow everything up to the last comment of the reply.
        if (boost::regex_match(reply.cbegin() + from, reply.cbegin() + to, parts, REFUSAL) &&
            parts[1] != "0x0000") {
            // The message moves into an attribute, where its quotes and special characters have to
            // be escaped.
            const std::string message = XML_TextNormalizer::normalizeOutputText(
                boost::trim_copy(parts[2].str()), XML_TextNormalizer::ATTRIBUTE_VALUE);
            // <!-- ERROR: STATUS=0x000A MESSAGE=Busy --> becomes <COMMENT STATUS="0x000A"
            // MESSAGE='Busy' />.
            reply.replace(from, to - from,
                          "<COMMENT STATUS=\"" + parts[1] + "\" MESSAGE='" + message + "' />");
            return;
        }
        // Other comments, and those with the status 0x0000, are stepped over unchanged.
        from = to;
    }
}

/// quilbo may quote the script when it complains.
void maskPassword(const XML_ElementPtr& script, std::string& reply) {
    const Optional<std::string> password = Utility::XML::findMatchingNodeValue(script, "LOGIN/@PASSWORD");
    if (!password.valid()) return;
    const std::string& plain = password.get();
    // The reply may quote the password escaped for an attribute, escaped for a text, or plain.
    for (const std::string& form :
         {XML_TextNormalizer::normalizeOutputText(plain, XML_TextNormalizer::ATTRIBUTE_VALUE),
          XML_TextNormalizer::normalizeOutputText(plain, XML_TextNormalizer::ELEMENT_TEXT), plain}) {
        boost::replace_all(reply, form, "****");
        // With the password "0000", the status "0x0000" has just become "0x****" and is put back
        // here.
        boost::replace_all(reply, "0x****", "0x" + form);  // a status, which must stay readable
    }
}

}  // namespace

XML_ElementPtr QAVEX_Transport::execute(const XML_ElementPtr& script) {
    if (!script) throw err::SoftwareAssertionError(EXECUTE, "NULL xmlCommandPtr given");
    const std::string text = Utility::stringify(*script);
    // Checked before the lock is taken and before a file exists, so an oversized script leaves no
    // trace.
    if (text.length() > MAXIMUM_XML_COMMAND_SIZE)
        throw err::SoftwareAssertionError(EXECUTE, "XML command size greater than allowed");

    // The names of the exchange files are fixed, so one exchange must end before the next begins.
    // Declared ahead of the files, the lock is released after their destructor has removed script
    // and reply.
    const std::unique_ptr<InterprocessScopedLock> scopedLock = lock.take(*interprocessOperations);
    logText("command", text);
    const ExchangeFiles files(text);
    const std::string commandLine = files.getCommandLine();
    dbg::info(0) << "quilbo command line: " << commandLine << std::endl;
    // Only this user may read the reply: it can quote the login.
    const int exitCode = ShellWrapper().run("umask 077; " + commandLine);
    dbg::info(0) << "quilbo complete" << std::endl;

    std::string reply = files.readReply();
    // Has to come before the log and the parser, whose error may quote the text.
    maskPassword(script, reply);
    // The added root makes one document of the sequence. The RESPONSE that comes with it is a
    // success and is always the first child, so a root with one child means that quilbo
    // contributed no element.
    reply = REPLY_START + reply + REPLY_END;
    // After parsing it would be too late, since the comments are gone by then.
    convertXML_CommentToNode(reply);
    logText("response", reply);
    const XML_ElementPtr root = XML_ParserStub().parseString(reply);
    // A refusal is in the reply, but a tool that broke off leaves nothing, or a remark: no reason to believe
    // in a success.
    if (exitCode != 0 && root->getChildElements().size() == 1)
        throw err::OperatingSystemError(
            EXECUTE, "quilbo ended with status " + Utility::stringify(exitCode) + " and without a reply.");
    // A nonzero exit status is tolerated if the reply has elements of its own: they tell more than
    // the number.
    return root;
}

QAVEX_TransportFactory::QAVEX_TransportFactory(const InterprocessOperationsPtr& interprocessOperations)
    : interprocessOperations(interprocessOperations) {
    // Refused here, since a transport would dereference the pointer only when it executes a
    // script.
    if (!interprocessOperations)
        throw err::SoftwareAssertionError(
            "void Tavo::QAVEX::QAVEX_TransportFactory::Init(boost::shared_ptr<InterprocessOperations>)",
            "NULL interprocessOperationsPtr given");
}

boost::shared_ptr<QAVEX_Transport> QAVEX_TransportFactory::create() {
    // Transports are separate objects but share the same interprocess operations, from which their
    // locks are taken.
    return boost::make_shared<QAVEX_Transport>(interprocessOperations);
}

}  // namespace Tavo::QAVEX
