/*
 * Turns each flush into one entry of a bounded queue, and writes the entries left at destruction
 * to the target.
 */
#include "foundation/CrashReportStream.h"

// Silent after shutdown, which empties the queue.
CrashReportStream::CrashReportBuffer::~CrashReportBuffer() {
    if (entries.empty()) return;
    std::string text;
    getBuffer(text);
    target << "Debugger is ending with data still in the logBuffer:\n" << text;
}

int CrashReportStream::CrashReportBuffer::sync() {
    entries.push_back(str());
    // Without this the next entry would repeat the text.
    str("");
    while (entries.size() > capacity) entries.pop_front();
    return 0;
}

void CrashReportStream::CrashReportBuffer::getBuffer(std::string& text) const {
    text.clear();
    for (const std::string& entry : entries) text += entry;
}
