#include "foundation/DebuggerInitializer.h"

#include <boost/make_shared.hpp>
#include <boost/ref.hpp>

#include <fstream>
#include <iostream>

#include "foundation/CrashReportStream.h"
#include "foundation/Debugger.h"

namespace {

const UINT64 CRASH_REPORT_ENTRIES = 1024;

}  // namespace

StandardDebuggerInitializer::StandardDebuggerInitializer()
    : crashReport(boost::make_shared<CrashReportStream>(boost::ref(std::cerr), CRASH_REPORT_ENTRIES)) {}

StandardDebuggerInitializer::~StandardDebuggerInitializer() {
    StandardDebuggerInitializer::shutdown();
}

void StandardDebuggerInitializer::initialize(const std::string& filename, UINT16 level,
                                             bool toStandardError) {
    const boost::shared_ptr<dbg::DebugStreamer> err = dbg::Debugger::getErrDebugStreamer();
    const boost::shared_ptr<dbg::DebugStreamer> info = dbg::Debugger::getInfoDebugStreamer();
    const boost::shared_ptr<dbg::DebugStreamer> dump = dbg::Debugger::getDumpDebugStreamer();
    const auto file = boost::make_shared<std::ofstream>(filename.c_str(), std::ios_base::app);

    for (const auto& streamer : {err, info, dump}) {
        if (crashReport) streamer->addDestination(crashReport);
        if (toStandardError) streamer->addDestination(dbg::getCerrPtr());
    }
    err->addDestination(file);
    if (level > 1) info->addDestination(file);
    if (level > 2) dump->addDestination(file);
}

void StandardDebuggerInitializer::shutdown() {
    if (!crashReport) return;
    crashReport->shutdown();
    crashReport.reset();
}
