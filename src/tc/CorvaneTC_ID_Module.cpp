#include "tc/CorvaneTC_ID_Module.h"

#include <boost/make_shared.hpp>

#include "datafiles/DiscoveryRepositoryDataSource.h"
#include "events/Evt.h"
#include "events/Msg.h"
#include "events/OperationGuard.h"
#include "files/FileSystemOperations.h"
#include "foundation/Debugger.h"
#include "foundation/Utility.h"
#include "hwaccess/cpu/discovery/DiscoveryAlgorithm.h"
#include "model/DiscoveryRepositoryImpl.h"
#include "tc/CorvaneTC_ExceptionReportHelper.h"
#include "tc/CorvaneTC_UI_Facade.h"
#include "tc/CorvaneTC_XML_Converter.h"
#include "tc/EventXMLifier.h"
#include "tc/ID_ResultXMLifier.h"
#include "xml/XML_ElementStub.h"

namespace {

constexpr char FUNCTION[] = "CorvaneTC_ID_Module::run";

/// The command goes on after a failed step. Anything but a std::exception passes, `Canceled` above all.
template <typename Step>
void attempt(const std::string& operation, EventStatus& status, const Step& step) {
    try {
        step();
    } catch (const std::exception& exception) {
        dbg::err(0) << std::endl
                    << describeException(
                           "virtual std::__cxx11::string CorvaneTC_ID_Module::run(const string&)", exception)
                    << std::endl;
        status.append(Evt::operationException +
                      Msg::exceptionMessage % (std::string(FUNCTION) + ": caught exception from " +
                                               operation + " - " + exception.what()));
    }
}

}  // namespace

std::string CorvaneTC_ID_Module::run(const std::string& xmlCommand) {
    dbg::info(0) << FUNCTION << " beginning with xmlCommand=\n" << xmlCommand << std::endl;
    const XML_ElementPtr result = boost::make_shared<XML_ElementStub>("idResult");
    std::string saveFilename;
    CorvaneTC_XML_Converter().parseID_Command(xmlCommand, saveFilename);
    EventStatus status;
    CorvaneTC_UI_Facade facade("Hardware Discovery", stringifier, callback, status);

    attempt("discoveryAlgorithm.run()", status, [&] {
        // Devices of an earlier command, or of a loaded file, aren't this machine's.
        DiscoveryRepositoryImpl empty;
        repository.swap(empty);
        algorithm.run(facade);
    });
    if (!saveFilename.empty())
        attempt("discoveryRepositoryDataSource.saveRepository( discoveryRepository, textFileAccessor )",
                status, [&] {
                    dataSource.saveRepository(repository,
                                              *fileSystemOperations.createTextFileAccessor(saveFilename));
                });
    attempt("ID_ResultXMLifier::addID_ResultContent()", status,
            [&] { idResultXMLifier.addID_ResultContent(result); });

    try {
        const CorvaneTC_EventXMLifier eventXMLifier(stringifier, eventTable);
        for (const Event& event : status) eventXMLifier.appendEvent(event, result);
    } catch (const std::exception& exception) {
        CorvaneTC_ExceptionReportHelper().appendException(FUNCTION, "eventXMLifier.appendEvent()",
                                                          exception.what(), result);
    }

    const std::string reply = Utility::stringify(*result);
    dbg::info(0) << FUNCTION << " ending, returning:\n" << reply << std::endl;
    return reply;
}
