/*
 * Writes through the stream that a debug streamer hands out and compares what reaches an attached
 * string stream. The fixture gives each test a fresh streamer and log, but a test attaches the log
 * itself, so that it can also write while there is no destination. Each piece of text is ended by
 * a flush or a std::endl, and the log is read only after that.
 */
#include "foundation/DebugStreamer.h"

#include <gtest/gtest.h>

#include <boost/make_shared.hpp>
#include <boost/thread/thread.hpp>

#include <sstream>

#include "support/FailingAllocations.h"
#include "support/GroupedNumbers.h"

namespace {

class DebugStreamerTest : public testing::Test {
protected:
    std::ostream& stream(unsigned int indentation = 0) { return streamer.getStream(indentation, nullptr); }

    // Must stay above the streamer, which is built with a reference to it: members are built in
    // this order and destroyed in reverse.
    InstanceMutexRegistrar registrar;
    dbg::DebugStreamer streamer{registrar};
    boost::shared_ptr<std::stringstream> log = boost::make_shared<std::stringstream>();
};

TEST_F(DebugStreamerTest, WritesIndentationAndTextAsTheyAre) {
    stream() << "lost" << std::endl;
    streamer.addDestination(log);
    // The indentation is put before the piece only, so the line break inside the text is followed
    // by "b" without spaces.
    stream(4) << "a\nb" << std::endl;
    // A flush without text leaves its two spaces in front of the next piece, and UINT8(65) comes
    // out as a number instead of the letter A: "  65".
    stream(2) << std::flush;
    stream() << UINT8(65) << std::endl;
    EXPECT_EQ(log->str(), "    a\nb\n  65\n");
}

TEST_F(DebugStreamerTest, WritesNumbersAlikeInEveryLocaleOfTheHost) {
    const GroupedNumbers host;
    streamer.addDestination(log);
    stream() << 4096 << std::endl;
    EXPECT_EQ(log->str(), "4096\n");
}

TEST_F(DebugStreamerTest, GoesOnAfterMemoryHasRunOut) {
    streamer.addDestination(log);
    stream() << std::flush;
    {
        const FailingAllocations failing;
        stream() << std::string_view("lost, since it is longer than what fits into the buffer") << std::endl;
    }
    stream() << "kept" << std::endl;
    EXPECT_TRUE(log->str().ends_with("kept\n")) << log->str();
}

TEST_F(DebugStreamerTest, StopsAtTheSizeLimit) {
    streamer.addDestination(log);
    log->str(std::string(79999999, 'x'));
    // Setting the text leaves the writing position at the start, so without this step "whole"
    // would overwrite the first five letters.
    log->seekp(0, std::ios_base::end);
    // The log is one byte short of 80000000 here. This piece still goes in complete, which takes
    // the log over that size, and the next one is left out.
    stream() << "whole" << std::flush;
    stream() << "dropped" << std::flush;
    EXPECT_EQ(log->str().substr(79999999), "whole");
}

TEST_F(DebugStreamerTest, KeepsThePiecesOfThreadsApart) {
    streamer.addDestination(log);
    const auto write = [this](char letter) {
        for (int i = 0; i < 200; ++i) stream() << std::string(20, letter) << std::endl;
    };
    boost::thread other(write, 'b');
    write('a');
    // The log is read without a lock below, so the other thread must have ended.
    other.join();

    std::string line;
    int lines = 0;
    for (; std::getline(*log, line); ++lines)
        EXPECT_TRUE(line == std::string(20, 'a') || line == std::string(20, 'b')) << line;
    EXPECT_EQ(lines, 400);
}

}  // namespace
