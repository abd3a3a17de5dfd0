#include "events/Errors.h"

#include "events/Event.h"
#include "events/Evt.h"
#include "events/Msg.h"
#include "foundation/Utility.h"

namespace err {

const char* Exception::what() const noexcept {
    if (whatText.empty()) {
        try {
            whatText = Utility::stringify(*this);
        } catch (...) {
            // The text stays empty and the next call tries again.
        }
    }
    return whatText.c_str();
}

std::ostream& Exception::streamWithDetails(std::ostream& out, const std::string& text) const {
    out << text;
    const std::string details = getAdditionalDebugDetails();
    if (!details.empty()) out << std::endl << details;
    return out;
}

std::ostream& operator<<(std::ostream& out, const Exception& exception) {
    return exception.streamDetailsForDebugging(out);
}

// --- The plain kinds: a class name, the caller and the reason.

Event SoftwareAssertionError::getFailureEvent() const {
    return Evt::internalSoftwareError + Msg::exceptionMessage % getReason();
}
std::ostream& SoftwareAssertionError::streamDetailsForDebugging(std::ostream& out) const {
    return streamWithDetails(out, "SoftwareAssertionError thrown by " + getCaller() + ": " + getReason());
}

Event HardwareAccessError::getFailureEvent() const {
    return Evt::unexpectedHardwareAccessProblem + Msg::exceptionMessage % getReason();
}
std::ostream& HardwareAccessError::streamDetailsForDebugging(std::ostream& out) const {
    return streamWithDetails(out, "HardwareAccessError thrown by " + getCaller() + ": " + getReason());
}

Event HardwareError::getFailureEvent() const {
    return Evt::unexpectedHardwareProblem + Msg::exceptionMessage % getReason();
}
std::ostream& HardwareError::streamDetailsForDebugging(std::ostream& out) const {
    return streamWithDetails(out, "HardwareError thrown by " + getCaller() + ": " + getReason());
}

Event FirmwareError::getFailureEvent() const {
    return Evt::unexpectedFirmwareProblem + Msg::exceptionMessage % getReason();
}
std::ostream& FirmwareError::streamDetailsForDebugging(std::ostream& out) const {
    return streamWithDetails(out, "FirmwareError thrown by " + getCaller() + ": " + getReason());
}

Event OperatingSystemError::getFailureEvent() const {
    return Evt::unexpectedSystemError + Msg::exceptionMessage % getReason();
}
std::ostream& OperatingSystemError::streamDetailsForDebugging(std::ostream& out) const {
    return streamWithDetails(out, "OperatingSystemError thrown by " + getCaller() + ": " + getReason());
}

// --- The kinds that carry data of their own.

SoftwareInvalidArgument::SoftwareInvalidArgument(const std::string& caller, const std::string& reason,
                                                 const std::string& argumentName,
                                                 const std::string& argumentValue)
    : SoftwareAssertionError(caller, reason), argumentName(argumentName), argumentValue(argumentValue) {}

std::ostream& SoftwareInvalidArgument::streamDetailsForDebugging(std::ostream& out) const {
    return streamWithDetails(out, "SoftwareInvalidArgument thrown by " + getCaller() + ": argumentName=" +
                                      argumentName + ", argumentValue=" + argumentValue + ", " + getReason());
}

UnexpectedValueError::UnexpectedValueError(const std::string& caller, const std::string& reason, UINT64 value)
    : Exception(caller, reason), value(value) {}

Event UnexpectedValueError::getFailureEvent() const {
    return Evt::unexpectedValueException + Msg::exceptionMessage % getReason();
}
std::ostream& UnexpectedValueError::streamDetailsForDebugging(std::ostream& out) const {
    return streamWithDetails(
        out, "thrown by " + getCaller() + ": " + getReason() + " value:" + std::to_string(value));
}

XML_ParsingError::XML_ParsingError(const std::string& caller, const std::string& reason,
                                   const std::string& lineText, unsigned int lineNumber,
                                   unsigned int columnNumber, const std::string& filename)
    : InputValidationError(caller, reason),
      lineText(lineText),
      lineNumber(lineNumber),
      columnNumber(columnNumber),
      filename(filename) {}

Event XML_ParsingError::getFailureEvent() const {
    return filename.empty() ? Evt::malformedXML_Detected
                            : Evt::malformedXML_Detected + Msg::filename % filename;
}
std::ostream& XML_ParsingError::streamDetailsForDebugging(std::ostream& out) const {
    out << "XML_ParsingError thrown by " << getCaller() << ": line=" << lineNumber
        << ", column=" << columnNumber << ", filename=" << filename << ", " << getReason() << std::endl
        << lineText << std::endl;
    for (unsigned int column = 1; column < columnNumber && column < lineText.length(); ++column) out << ' ';
    return out << '^' << std::endl;
}

DeviceDriverError::DeviceDriverError(const std::string& caller, const std::string& reason,
                                     const std::string& driverIdentifier)
    : HardwareAccessError(caller, reason), driverIdentifier(driverIdentifier) {}

Event DeviceDriverError::getFailureEvent() const {
    return Evt::unexpectedDeviceDriverProblem + Msg::deviceX % driverIdentifier;
}
std::ostream& DeviceDriverError::streamDetailsForDebugging(std::ostream& out) const {
    return streamWithDetails(out, "DeviceDriverError thrown by " + getCaller() +
                                      ": driverIdentifier=" + driverIdentifier + ", " + getReason());
}

// --- Files.

FileError::FileError(const std::string& caller, const std::string& reason, const std::string& filename)
    : OperatingSystemError(caller, reason), filename(filename) {}

Event FileError::getFailureEvent() const {
    return Evt::unexpectedFileOperationError + Msg::filename % filename;
}
std::ostream& FileError::streamDetailsForDebugging(std::ostream& out) const {
    return streamWithDetails(
        out, "FileError thrown by " + getCaller() + ": filename=" + filename + ", " + getReason());
}

std::ostream& operator<<(std::ostream& out, const FileOpenDirection& direction) {
    switch (direction) {
        case READ:
            return out << "READ";
        case WRITE:
            return out << "WRITE";
        case BOTH:
            return out << "BOTH";
    }
    return out << "UNKNOWN";
}

FileOpenError::FileOpenError(const std::string& caller, const std::string& reason,
                             const std::string& filename, FileOpenDirection direction)
    : FileError(caller, reason, filename), direction(direction) {}

Event FileOpenError::getFailureEvent() const {
    const UserMessage detail = Msg::filename % getFilename();
    switch (direction) {
        case READ:
            return Evt::fileCouldNotBeOpenedForReading + detail;
        case WRITE:
            return Evt::fileCouldNotBeOpenedForWriting + detail;
        case BOTH:
            return Evt::fileCouldNotBeOpenedForReadingAndWriting + detail;
    }
    return Evt::fileCouldNotBeOpened + detail;
}
std::ostream& FileOpenError::streamDetailsForDebugging(std::ostream& out) const {
    return streamWithDetails(out, "FileOpenError thrown by " + getCaller() + ": filename=" + getFilename() +
                                      ", direction=" + Utility::stringify(direction) + ", " + getReason());
}

Event DirectoryOpenError::getFailureEvent() const {
    return Evt::directoryCouldNotBeOpened + Msg::directory % getFilename();
}
std::ostream& DirectoryOpenError::streamDetailsForDebugging(std::ostream& out) const {
    return streamWithDetails(out, "DirectoryOpenError thrown by " + getCaller() +
                                      ": directory=" + getFilename() + ", " + getReason());
}

Event DeviceOrDriverFileDoesNotExistError::getFailureEvent() const {
    return Evt::deviceOrDriverFileDoesNotExist + Msg::filename % getFilename();
}
std::ostream& DeviceOrDriverFileDoesNotExistError::streamDetailsForDebugging(std::ostream& out) const {
    return streamWithDetails(out, "DeviceOrDriverFileDoesNotExistError thrown by " + getCaller() +
                                      ": filename=" + getFilename() + ", " + getReason());
}

}  // namespace err
