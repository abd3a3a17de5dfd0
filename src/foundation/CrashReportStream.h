// Keeps the last pieces written to it and reports them when it is destroyed with any left.
#pragma once

#include <deque>
#include <ostream>
#include <sstream>
#include <string>

#include "foundation/Types.h"

class CrashReportStream : public std::ostream {
public:
    CrashReportStream(std::ostream& target, UINT64 capacity)
        : std::ostream(nullptr), buffer(target, capacity) {
        rdbuf(&buffer);
    }
    void shutdown() { buffer.shutdown(); }

private:
    class CrashReportBuffer : public std::stringbuf {
    public:
        CrashReportBuffer(std::ostream& target, UINT64 capacity)
            : std::stringbuf(std::ios_base::in | std::ios_base::out), target(target), capacity(capacity) {}
        ~CrashReportBuffer() override;

        int sync() override;
        void shutdown() { entries.clear(); }
        /// All entries joined, oldest first.
        void getBuffer(std::string& text) const;

    private:
        std::ostream& target;
        std::deque<std::string> entries;
        UINT64 capacity;
    };

    CrashReportBuffer buffer;
};
