/*
 * Connects the debug log's severities to a log file, to a crash report and, on request, to
 * standard error. initialize opens the file and attaches the destinations; shutdown discards the
 * collected crash report, which marks an orderly end. The level limits only what goes to the file.
 */
#include "foundation/DebuggerInitializer.h"

#include <boost/make_shared.hpp>
#include <boost/ref.hpp>

#include <sys/stat.h>

#include <fstream>
#include <iostream>
#include <map>
#include <utility>

#include "foundation/CrashReportStream.h"
#include "foundation/Debugger.h"

namespace {

const UINT64 CRASH_REPORT_ENTRIES = 1024;

/// Destinations stay attached, and so their file stays open: however often the log starts, it is one stream.
boost::shared_ptr<std::ofstream> openLogFile(const std::string& filename) {
    // Keyed by device and inode, so different paths to one file find the same stream.
    static std::map<std::pair<dev_t, ino_t>, boost::shared_ptr<std::ofstream>> openFiles;
    // Opened before stat, because opening creates a file that doesn't exist yet.
    const auto file = boost::make_shared<std::ofstream>(filename, std::ios_base::app);
    struct stat identity;
    // A file that couldn't be opened is still returned; its stream has failed and drops what is
    // written.
    if (!*file || ::stat(filename.c_str(), &identity) != 0) return file;
    // emplace keeps an entry that is already there. The stream just opened is then closed on
    // return, and the older one is used.
    const auto& openFile = openFiles.emplace(std::pair(identity.st_dev, identity.st_ino), file).first->second;
    openFile->clear();  // the disk may have been full
    return openFile;
}

}  // namespace

StandardDebuggerInitializer::StandardDebuggerInitializer()
    : crashReport(boost::make_shared<CrashReportStream>(boost::ref(std::cerr), CRASH_REPORT_ENTRIES)) {}

StandardDebuggerInitializer::~StandardDebuggerInitializer() {
    // Named with its class because virtual dispatch doesn't reach derived classes from a
    // destructor.
    StandardDebuggerInitializer::shutdown();
}

void StandardDebuggerInitializer::initialize(const std::string& filename, UINT16 level,
                                             bool toStandardError) {
    const boost::shared_ptr<dbg::DebugStreamer> err = dbg::Debugger::getErrDebugStreamer();
    const boost::shared_ptr<dbg::DebugStreamer> info = dbg::Debugger::getInfoDebugStreamer();
    const boost::shared_ptr<dbg::DebugStreamer> dump = dbg::Debugger::getDumpDebugStreamer();
    const auto file = openLogFile(filename);

    for (const auto& streamer : {err, info, dump}) {
        // Null after shutdown, so a later initialize attaches no crash report.
        if (crashReport) streamer->addDestination(crashReport);
        if (toStandardError) streamer->addDestination(dbg::getCerrPtr());
    }
    err->addDestination(file);
    // Levels 0 and 1 put errors alone in the file, 2 adds info, and 3 or more adds dump.
    if (level > 1) info->addDestination(file);
    if (level > 2) dump->addDestination(file);
}

void StandardDebuggerInitializer::shutdown() {
    // Makes a second call harmless, such as the destructor's after an explicit shutdown.
    if (!crashReport) return;
    // Releasing the pointer wouldn't discard the entries, since the streamers share ownership of
    // the stream.
    crashReport->shutdown();
    crashReport.reset();
}
