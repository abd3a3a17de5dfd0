// The exceptions of the component. Each renders itself for the debug log and as a failure event.
#pragma once

#include <exception>
#include <ostream>
#include <string>

#include "foundation/Types.h"

class Event;

namespace err {

class Exception : public std::exception {
public:
    /// `caller` names the throwing function; a literal, not __PRETTY_FUNCTION__, which changes with the
    /// compiler.
    Exception(const std::string& caller, const std::string& reason) : caller(caller), reason(reason) {}

    /// The debugging text, fixed by the first call.
    const char* what() const noexcept override;
    virtual std::string getCaller() const { return caller; }
    virtual std::string getReason() const { return reason; }
    virtual std::string getAdditionalDebugDetails() const { return additionalDebugDetails; }
    virtual Event getFailureEvent() const = 0;
    virtual void setAdditionalDebugDetails(const std::string& details) { additionalDebugDetails = details; }
    virtual std::ostream& streamDetailsForDebugging(std::ostream& out) const = 0;

protected:
    /// The form that nearly all kinds share: a head, the reason, and the additional details on a new line.
    std::ostream& streamWithDetails(std::ostream& out, const std::string& text) const;

private:
    std::string caller;
    std::string reason;
    mutable std::string whatText;
    std::string additionalDebugDetails;
};

std::ostream& operator<<(std::ostream& out, const Exception& exception);

/// A programming fault found at run time.
class SoftwareAssertionError : public Exception {
public:
    using Exception::Exception;
    Event getFailureEvent() const override;
    std::ostream& streamDetailsForDebugging(std::ostream& out) const override;
};

/// An argument outside its allowed values.
class SoftwareInvalidArgument : public SoftwareAssertionError {
public:
    SoftwareInvalidArgument(const std::string& caller, const std::string& reason,
                            const std::string& argumentName, const std::string& argumentValue);
    std::ostream& streamDetailsForDebugging(std::ostream& out) const override;
    virtual std::string getArgumentName() const { return argumentName; }
    virtual std::string getArgumentValue() const { return argumentValue; }

private:
    std::string argumentName;
    std::string argumentValue;
};

/// A value that can't occur.
class UnexpectedValueError : public Exception {
public:
    UnexpectedValueError(const std::string& caller, const std::string& reason, UINT64 value);
    Event getFailureEvent() const override;
    std::ostream& streamDetailsForDebugging(std::ostream& out) const override;

private:
    UINT64 value;
};

class InputValidationError : public Exception {
public:
    using Exception::Exception;
};

/// An XML text that can't be parsed. `filename` is empty when the text didn't come from a file.
class XML_ParsingError : public InputValidationError {
public:
    XML_ParsingError(const std::string& caller, const std::string& reason, const std::string& lineText,
                     unsigned int lineNumber, unsigned int columnNumber, const std::string& filename);
    Event getFailureEvent() const override;
    std::ostream& streamDetailsForDebugging(std::ostream& out) const override;
    virtual std::string getLineText() const { return lineText; }
    virtual unsigned int getLineNumber() const { return lineNumber; }
    virtual unsigned int getColumnNumber() const { return columnNumber; }
    virtual std::string getFilename() const { return filename; }

private:
    std::string lineText;
    unsigned int lineNumber;
    unsigned int columnNumber;
    std::string filename;
};

/// Hardware can't be accessed as required.
class HardwareAccessError : public Exception {
public:
    using Exception::Exception;
    Event getFailureEvent() const override;
    std::ostream& streamDetailsForDebugging(std::ostream& out) const override;
};

/// Hardware answered with data that can't be right.
class HardwareError : public HardwareAccessError {
public:
    using HardwareAccessError::HardwareAccessError;
    Event getFailureEvent() const override;
    std::ostream& streamDetailsForDebugging(std::ostream& out) const override;
};

class FirmwareError : public HardwareAccessError {
public:
    using HardwareAccessError::HardwareAccessError;
    Event getFailureEvent() const override;
    std::ostream& streamDetailsForDebugging(std::ostream& out) const override;
};

/// A device driver or its client library failed.
class DeviceDriverError : public HardwareAccessError {
public:
    DeviceDriverError(const std::string& caller, const std::string& reason,
                      const std::string& driverIdentifier);
    Event getFailureEvent() const override;
    std::ostream& streamDetailsForDebugging(std::ostream& out) const override;
    virtual std::string getDriverIdentifier() const { return driverIdentifier; }

private:
    std::string driverIdentifier;
};

/// An operating-system service failed.
class OperatingSystemError : public Exception {
public:
    using Exception::Exception;
    Event getFailureEvent() const override;
    std::ostream& streamDetailsForDebugging(std::ostream& out) const override;
};

class FileError : public OperatingSystemError {
public:
    FileError(const std::string& caller, const std::string& reason, const std::string& filename);
    Event getFailureEvent() const override;
    std::ostream& streamDetailsForDebugging(std::ostream& out) const override;
    virtual std::string getFilename() const { return filename; }

private:
    std::string filename;
};

enum FileOpenDirection : int { READ = 0, WRITE = 1, BOTH = 2 };
std::ostream& operator<<(std::ostream& out, const FileOpenDirection& direction);

class FileOpenError : public FileError {
public:
    FileOpenError(const std::string& caller, const std::string& reason, const std::string& filename,
                  FileOpenDirection direction);
    Event getFailureEvent() const override;
    std::ostream& streamDetailsForDebugging(std::ostream& out) const override;
    virtual FileOpenDirection getOpenDirection() const { return direction; }

private:
    FileOpenDirection direction;
};

/// The file name is the directory's path.
class DirectoryOpenError : public FileError {
public:
    using FileError::FileError;
    Event getFailureEvent() const override;
    std::ostream& streamDetailsForDebugging(std::ostream& out) const override;
};

class DeviceOrDriverFileDoesNotExistError : public FileError {
public:
    using FileError::FileError;
    Event getFailureEvent() const override;
    std::ostream& streamDetailsForDebugging(std::ostream& out) const override;
};

}  // namespace err
