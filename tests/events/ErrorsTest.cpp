#include "events/Errors.h"

#include <gtest/gtest.h>

#include <sstream>

#include "events/Event.h"
#include "events/Evt.h"
#include "events/Msg.h"
#include "support/GroupedNumbers.h"

namespace {

struct Case {
    const char* name;
    boost::shared_ptr<err::Exception> exception;
    const char* text;
    Event event;
};

std::vector<Case> cases() {
    using boost::make_shared;
    const auto fileOpenError = [](int direction) {
        return make_shared<err::FileOpenError>("f()", "gone", "a.txt",
                                               static_cast<err::FileOpenDirection>(direction));
    };
    const UserMessage reason = Msg::exceptionMessage % "bad";
    const UserMessage file = Msg::filename % "a.txt";
    return {
        {"Assertion", make_shared<err::SoftwareAssertionError>("f()", "bad"),
         "SoftwareAssertionError thrown by f(): bad", Evt::internalSoftwareError + reason},
        {"Argument", make_shared<err::SoftwareInvalidArgument>("h()", "bad", "nodeID", "9"),
         "SoftwareInvalidArgument thrown by h(): argumentName=nodeID, argumentValue=9, bad",
         Evt::internalSoftwareError + reason},
        {"Value", make_shared<err::UnexpectedValueError>("g()", "bad", 0), "thrown by g(): bad value:0",
         Evt::unexpectedValueException + reason},
        {"Access", make_shared<err::HardwareAccessError>("f()", "bad"),
         "HardwareAccessError thrown by f(): bad", Evt::unexpectedHardwareAccessProblem + reason},
        {"Hardware", make_shared<err::HardwareError>("f()", "bad"), "HardwareError thrown by f(): bad",
         Evt::unexpectedHardwareProblem + reason},
        {"Firmware", make_shared<err::FirmwareError>("f()", "bad"), "FirmwareError thrown by f(): bad",
         Evt::unexpectedFirmwareProblem + reason},
        {"Driver", make_shared<err::DeviceDriverError>("f()", "bad", "msr"),
         "DeviceDriverError thrown by f(): driverIdentifier=msr, bad",
         Evt::unexpectedDeviceDriverProblem + Msg::deviceX % "msr"},
        {"System", make_shared<err::OperatingSystemError>("f()", "bad"),
         "OperatingSystemError thrown by f(): bad", Evt::unexpectedSystemError + reason},
        {"File", make_shared<err::FileError>("f()", "bad", "a.txt"),
         "FileError thrown by f(): filename=a.txt, bad", Evt::unexpectedFileOperationError + file},
        {"Reading", fileOpenError(err::READ),
         "FileOpenError thrown by f(): filename=a.txt, direction=READ, gone",
         Evt::fileCouldNotBeOpenedForReading + file},
        {"Writing", fileOpenError(err::WRITE),
         "FileOpenError thrown by f(): filename=a.txt, direction=WRITE, gone",
         Evt::fileCouldNotBeOpenedForWriting + file},
        {"Both", fileOpenError(err::BOTH),
         "FileOpenError thrown by f(): filename=a.txt, direction=BOTH, gone",
         Evt::fileCouldNotBeOpenedForReadingAndWriting + file},
        {"NoDirection", fileOpenError(7),
         "FileOpenError thrown by f(): filename=a.txt, direction=UNKNOWN, gone",
         Evt::fileCouldNotBeOpened + file},
        {"Directory", make_shared<err::DirectoryOpenError>("f()", "bad", "/x"),
         "DirectoryOpenError thrown by f(): directory=/x, bad",
         Evt::directoryCouldNotBeOpened + Msg::directory % "/x"},
        {"DeviceFile", make_shared<err::DeviceOrDriverFileDoesNotExistError>("f()", "bad", "a.txt"),
         "DeviceOrDriverFileDoesNotExistError thrown by f(): filename=a.txt, bad",
         Evt::deviceOrDriverFileDoesNotExist + file},
        {"XML", make_shared<err::XML_ParsingError>("f()", "bad", "abc", 2, 10, ""),
         "XML_ParsingError thrown by f(): line=2, column=10, filename=, bad\nabc\n  ^\n",
         Evt::malformedXML_Detected},
        {"XML_File", make_shared<err::XML_ParsingError>("f()", "bad", "abc", 2, 0, "a.txt"),
         "XML_ParsingError thrown by f(): line=2, column=0, filename=a.txt, bad\nabc\n^\n",
         Evt::malformedXML_Detected + file},
    };
}

TEST(ErrorsTest, EachKindHasItsTextAndItsEvent) {
    for (const Case& row : cases()) {
        SCOPED_TRACE(row.name);
        std::ostringstream text;
        text << *row.exception;
        EXPECT_EQ(text.str(), row.text);
        EXPECT_STREQ(row.exception->what(), row.text);
        EXPECT_EQ(row.exception->getFailureEvent(), row.event);
    }
}

TEST(ErrorsTest, WhatIsAlikeInEveryLocaleOfTheHost) {
    const GroupedNumbers host;
    EXPECT_STREQ(err::XML_ParsingError("f()", "bad", "", 1234, 1514, "").what(),
                 "XML_ParsingError thrown by f(): line=1234, column=1514, filename=, bad\n\n^\n");
}

TEST(ErrorsTest, DetailsFollowOnTheirOwnLineButDontChangeWhat) {
    err::FirmwareError error("f()", "bad");
    const std::string first = error.what();
    error.setAdditionalDebugDetails("more");
    std::ostringstream text;
    text << error;
    EXPECT_EQ(text.str(), "FirmwareError thrown by f(): bad\nmore");
    EXPECT_EQ(error.what(), first);
}

}  // namespace
