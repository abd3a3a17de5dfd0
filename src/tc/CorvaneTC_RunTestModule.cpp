#include "tc/CorvaneTC_RunTestModule.h"

#include <algorithm>
#include <limits>

#include "datafiles/DiscoveryRepositoryDataSource.h"
#include "descriptors/DeviceDescriptorManager.h"
#include "events/Canceled.h"
#include "events/OperationGuard.h"
#include "files/FileSystemOperations.h"
#include "foundation/Debugger.h"
#include "foundation/Utility.h"
#include "hwaccess/cpu/tests/OwedSettings.h"
#include "hwaccess/cpu/tests/TestBuilder.h"
#include "model/DiscoveryRepository.h"
#include "model/SelectedTestGeneratingTestParametersVisitor.h"
#include "model/TestParameterNames.h"
#include "os/TimeOperations.h"
#include "tc/AvailableTestParameterValueTransformer.h"
#include "tc/CorvaneTC_AdapterUtility.h"
#include "tc/CorvaneTC_TestParameterValidator.h"
#include "tc/CorvaneTC_UI_Facade.h"
#include "tc/CorvaneTC_XML_Converter.h"
#include "tc/TestCatalog.h"
#include "tc/TestParametersOutput.h"
#include "tc/TestResultXMLifier.h"

namespace {

const char PASSED[] = "passed";
const char FAILED[] = "failed";
const char CANCELED[] = "canceled";
const int DEFAULT_RETRY_DELAY_TIME = 1;

void log(const std::string& text) {
    dbg::info(0) << "CorvaneTC_RunTestModule: " << text << std::endl;
}

/// An unreadable number is no reason not to test.
int readNumber(const TestParameters& parameters, const std::string& name, int fallback) {
    try {
        return Utility::our_lexical_cast<int>(
            parameters.getParameterValue(TestParameterNames::TEST_ALGORITHM, name));
    } catch (const std::exception& exception) {
        log(name + " can't be read: " + exception.what());
        return fallback;
    }
}

int getNumberOfRetries(const TestParameters& parameters) {
    return readNumber(parameters, TestParameterNames::TestAlgorithm::RETRIES, 0);
}

int getDelayTime(const TestParameters& parameters) {
    return readNumber(parameters, TestParameterNames::TestAlgorithm::RETRY_DELAY_IN_MILLISECONDS,
                      DEFAULT_RETRY_DELAY_TIME);
}

/// Adds the failures that `events` don't tell yet. Equal ones, of several processors, count each.
void addNewFailures(EventStatus& events, const EventStatus& others) {
    std::vector<Event> known = events.getAllEvents();
    for (const Event& failure : others.getEventsByCategory(EventCategorySet(FAILURE))) {
        const auto same = std::find(known.begin(), known.end(), failure);
        if (same == known.end())
            events.append(failure);
        else
            known.erase(same);
    }
}

}  // namespace

std::string CorvaneTC_RunTestModule::run(const std::string& xmlCommand) {
    log("run beginning with xmlCommand=\n" + xmlCommand);
    // Nothing but a test that ran can say that a device is sound.
    RunResult result = {FAILED, CorvaneTC_AdapterUtility::REALLY_SHORT_TIME, DEFAULT_RETRY_DELAY_TIME,
                        EventStatus()};
    std::string testName;
    std::string deviceIdentifier;
    std::string location;
    TestParameters parameters;
    TestPtr test;

    guardOperation("virtual std::__cxx11::string CorvaneTC_RunTestModule::run(const string&)", result.events,
                   [&] {
                       std::string loadFilename;
                       TestParameters userParameters;
                       CorvaneTC_XML_Converter().parseRunTestCommand(xmlCommand, loadFilename, testName,
                                                                     deviceIdentifier, userParameters);
                       loadDiscoveryRepository(loadFilename);
                       const DiscoveredDevice device = repository.getDiscoveredDevice(deviceIdentifier);
                       parameters = getTestParameters(testName, userParameters, device);
                       location = deviceDescriptors.getLocation(device);
                       test = buildTest(parameters);
                       log("the test is built");
                   });
    if (test) {
        const std::string caption = testName + " - " + deviceIdentifier;
        log("running " + caption);
        result = runTest(test, getDelayTime(parameters), getNumberOfRetries(parameters), caption);
        log(caption + ": " + result.currentState);
    }
    owedSettings.pay();
    // Ahead of the other events: their advice can be to restart the diagnostics, which alone know what was.
    EventStatus events = owedSettings.getReport();
    events.append(result.events);

    const std::string reply = Utility::stringify(*testResultXMLifier.createTestResultXML(
        result.currentState, result.testTime, result.delayTime, events, location));
    log("run ending, returning:\n" + reply);
    return reply;
}

void CorvaneTC_RunTestModule::loadDiscoveryRepository(const std::string& loadFilename) {
    const auto loaded = dataSource.loadRepository(*fileSystemOperations.createTextFileAccessor(loadFilename));
    repository.swap(*loaded);
}

TestParameters CorvaneTC_RunTestModule::getTestParameters(const std::string& testName,
                                                          const TestParameters& userParameters,
                                                          const DiscoveredDevice& device) const {
    const CorvaneTC_TestParameterValidator validator;
    SelectedTestGeneratingTestParametersVisitor merger(validator, userParameters);
    resolveTestParameters(catalog.getTemplate(device, testName).getTestParameters(), device)
        .acceptVisitor(merger);
    return merger.getResult();
}

TestPtr CorvaneTC_RunTestModule::buildTest(const TestParameters& parameters) {
    dbg::info(0) << "CorvaneTC_RunTestModule: building a test of\n" << parameters << std::endl;
    return testBuilder.build(parameters);
}

CorvaneTC_RunTestModule::RunResult CorvaneTC_RunTestModule::runTest(const TestPtr& test, const int& delayTime,
                                                                    const int& retries,
                                                                    const std::string& caption) {
    EventStatus attemptEvents;
    CorvaneTC_UI_Facade facade(caption, stringifier, callback, attemptEvents);
    const boost::shared_ptr<ElapsedTimer> timer = timeOperations.createElapsedTimer();
    RunResult result = {FAILED, "", delayTime, EventStatus()};

    for (int attempt = 1; attempt <= retries + 1 && result.currentState == FAILED; ++attempt) {
        log("attempt " + std::to_string(attempt) + " of " + caption);
        attemptEvents = EventStatus();  // the host can cancel before the facade has emptied it
        bool completed = true;
        try {
            guardOperation(
                "virtual CorvaneTC_RunTestModule::RunResult CorvaneTC_RunTestModule::runTest(TestPtr, const "
                "int&, const int&, const string&)",
                attemptEvents, [&] {
                    facade.setRetry(attempt);
                    facade.beginRun();
                    log("the algorithm begins");
                    completed = test->run(facade);
                    log("the algorithm has ended");
                });
        } catch (const Canceled&) {
            completed = false;
        }
        if (!completed) {
            // What it found, or couldn't put back, joins the events of the attempt before it.
            result.currentState = CANCELED;
            addNewFailures(result.events, attemptEvents);
            break;
        }
        result.events = attemptEvents;
        result.currentState = attemptEvents.hasFailureEvents() ? FAILED : PASSED;
        if (result.currentState == FAILED) timeOperations.sleepMilliseconds(delayTime);
    }
    result.testTime = CorvaneTC_AdapterUtility::formatElapsedTime(timer->getElapsedDuration());

    // The verdict stands, whatever becomes of the report that the run is over.
    try {
        facade.reportProgress(std::numeric_limits<unsigned int>::max());
    } catch (const std::exception& exception) {
        dbg::err(0) << "CorvaneTC_RunTestModule: the last progress report failed: " << exception.what()
                    << std::endl;
    } catch (...) {
        dbg::err(0) << "CorvaneTC_RunTestModule: the last progress report failed" << std::endl;
    }
    return result;
}
