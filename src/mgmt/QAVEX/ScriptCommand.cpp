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

/// A change may be refused inside the element that answers it.
EventStatus findRefusals(const XML_ElementPtr& reply, const std::string& commandName) {
    EventStatus status = CommandUtility::handleResponseErrors(reply, commandName);
    for (const XML_ElementPtr& child : reply->getChildElements())
        status.append(findRefusals(child, commandName));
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
