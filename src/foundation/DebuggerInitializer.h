// Attaches the debug log's destinations: the log file, the standard error stream and the crash report.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include <string>

#include "foundation/Types.h"

class CrashReportStream;

/// Both operations run while nobody writes to the log.
class DebuggerInitializer : boost::noncopyable {
public:
    virtual ~DebuggerInitializer() {}
    virtual void initialize(const std::string& filename, UINT16 level) = 0;
    virtual void shutdown() = 0;
};

/// The file takes errors at every level, information from level 2 and dumps from level 3.
class StandardDebuggerInitializer : public DebuggerInitializer {
public:
    StandardDebuggerInitializer();
    ~StandardDebuggerInitializer() override;

    void initialize(const std::string& filename, UINT16 level) override { initialize(filename, level, true); }
    /// Attaches a further set of destinations; nothing detaches them.
    virtual void initialize(const std::string& filename, UINT16 level, bool toStandardError);
    /// Forgets what the crash report holds; the destinations stay.
    void shutdown() override;

private:
    boost::shared_ptr<CrashReportStream> crashReport;
};
