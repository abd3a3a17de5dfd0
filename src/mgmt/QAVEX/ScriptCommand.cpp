#include "mgmt/QAVEX/ScriptCommand.h"

#include "events/Errors.h"
#include "mgmt/QAVEX/CommandUtility.h"
#include "mgmt/QAVEX/Login.h"
#include "xml/XML_ElementStub.h"

namespace Tavo::QAVEX {
namespace {

XML_ElementPtr makeScript(const ScriptElement& element) {
    const XML_ElementPtr root = boost::make_shared<XML_ElementStub>("QAVEX");
    root->setAttribute("VERSION", "2.0");
    const Login login = readLogin(element.mode);
    const XML_ElementPtr session = root->addChildElement("LOGIN");
    session->setAttribute("USER_LOGIN", login.userName);
    session->setAttribute("PASSWORD", login.password);
    const XML_ElementPtr server = session->addChildElement("SERVER_INFO");
    server->setAttribute("MODE", element.mode);
    const XML_ElementPtr command = server->addChildElement(element.name);
    if (element.attribute) command->setAttribute(element.attribute, element.value);
    return root;
}

/// A change may be refused inside the element that answers it. Doesn't recurse: a reply nests as deep as it
/// likes.
EventStatus findRefusals(const XML_ElementPtr& reply, const std::string& commandName) {
    EventStatus status;
    std::vector<XML_ElementPtr> pending = {reply};  // the next one last
    while (!pending.empty()) {
        const XML_ElementPtr element = pending.back();
        pending.pop_back();
        status.append(CommandUtility::handleResponseErrors(element, commandName));
        const std::vector<XML_ElementPtr> children = element->getChildElements();
        pending.insert(pending.end(), children.rbegin(), children.rend());
    }
    return status;
}

}  // namespace

EventStatus ScriptCommand::execute() {
    const XML_ElementPtr reply = transport.execute(makeScript(element));
    EventStatus status = std::string(element.mode) == "write"
                             ? findRefusals(reply, element.nameInReports)
                             : CommandUtility::handleResponseErrors(reply, element.nameInReports);
    if (!status.hasFailureEvents()) readReply(reply, status);
    return status;
}

void ScriptCommand::checkAccess(const char* where) const {
    if (!valid) throw err::SoftwareAssertionError(where, "accessor called when data is not valid");
}

}  // namespace Tavo::QAVEX
