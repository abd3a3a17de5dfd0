// Collects what is written to one severity of the debug log from now on.
#pragma once

#include <boost/make_shared.hpp>

#include <sstream>
#include <string>

#include "foundation/Debugger.h"

/// Destinations can't be detached: keep one recorder for a severity and a test, and read it with take().
class DebugLogRecorder {
public:
    explicit DebugLogRecorder(const boost::shared_ptr<dbg::DebugStreamer>& streamer)
        : text(boost::make_shared<std::ostringstream>()) {
        streamer->addDestination(text);
    }
    std::string take() {
        const std::string taken = text->str();
        text->str("");
        return taken;
    }

private:
    boost::shared_ptr<std::ostringstream> text;
};
