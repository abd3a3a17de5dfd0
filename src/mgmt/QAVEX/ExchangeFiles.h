// The files through which scripts and replies pass between the component and quilbo.
#pragma once

#include <boost/noncopyable.hpp>

#include <string>

namespace Tavo::QAVEX {

/// The script is there as long as the object, for this user alone: it holds a password. All names are
/// relative to the working directory, where others may be able to write.
class ExchangeFiles : boost::noncopyable {
public:
    /// Throws err::FileError when a file of an earlier exchange can't be removed.
    explicit ExchangeFiles(const std::string& script);
    ~ExchangeFiles();

    std::string getCommandLine() const;
    /// Throws err::FileOpenError when quilbo left none.
    std::string readReply() const;
};

}  // namespace Tavo::QAVEX
