#include "files/FileAccessors.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/resource.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <iterator>

#include "events/Errors.h"
#include "support/TemporaryDirectory.h"

namespace {

const std::string BYTES("a\r\nb\0\xFF\n", 7);

TEST(FileAccessorsTest, WhatIsWrittenReadsBackByteForByte) {
    TemporaryDirectory directory;
    for (const std::string& contents : {std::string(200000, 'x'), BYTES, std::string()}) {
        TextFileAccessor text(directory / "text");
        text.writeContents(contents);
        EXPECT_EQ(text.readContents(), contents);
        for (const auto mode : {BinaryFileAccessor::BUFFERED, BinaryFileAccessor::UNBUFFERED}) {
            BinaryFileAccessor binary(directory / "binary", mode);
            binary.writeContents(ByteVector(contents.begin(), contents.end()));
            EXPECT_EQ(binary.readContents(), ByteVector(contents.begin(), contents.end()));
        }
    }
}

std::string readAll(std::istream& file) {
    return std::string(std::istreambuf_iterator<char>(file), {});
}

TEST(FileAccessorsTest, WhoeverReadsMeanwhileFindsTheOldContentsWhole) {
    const TemporaryDirectory directory;
    const std::string file = directory.write("folder/file", BYTES), link = directory / "link";
    std::filesystem::create_symlink("folder/file", link);
    std::filesystem::permissions(file, std::filesystem::perms(0751));
    std::ifstream reader(file);

    TextFileAccessor(link).writeContents("new");
    EXPECT_EQ(readAll(reader), BYTES);
    EXPECT_EQ(TextFileAccessor(file).readContents(), "new");
    EXPECT_TRUE(std::filesystem::is_symlink(link));
    EXPECT_EQ(std::filesystem::status(file).permissions(), std::filesystem::perms(0751));
}

TEST(FileAccessorsTest, AWriteThatFailsLeavesTheOldContentsAndNothingElse) {
    const TemporaryDirectory directory;
    TextFileAccessor file(directory.write("file", "old"));
    rlimit before;
    ::getrlimit(RLIMIT_FSIZE, &before);
    const rlimit small = {100, before.rlim_max};
    const auto handler = std::signal(SIGXFSZ, SIG_IGN);
    ::setrlimit(RLIMIT_FSIZE, &small);
    EXPECT_THROW(file.writeContents(std::string(1000, 'x')), err::FileError);
    ::setrlimit(RLIMIT_FSIZE, &before);
    std::signal(SIGXFSZ, handler);

    EXPECT_EQ(file.readContents(), "old");
    const std::filesystem::directory_iterator entries(directory.getPath());
    EXPECT_EQ(std::distance(begin(entries), end(entries)), 1);
}

TEST(FileAccessorsTest, WritesInPlaceWhatNoNewFileCanReplace) {
    TextFileAccessor name("/proc/thread-self/comm");
    const std::string before = name.readContents();
    name.writeContents("new");
    EXPECT_EQ(name.readContents(), "new\n");
    name.writeContents(before);

    const TemporaryDirectory directory;
    std::filesystem::create_symlink("file", directory / "link");  // whose file is missing
    TextFileAccessor(directory / "link").writeContents("new");
    EXPECT_EQ(TextFileAccessor(directory / "file").readContents(), "new");

    std::filesystem::create_hard_link(directory / "file", directory / "second");
    TextFileAccessor(directory / "second").writeContents("both");
    EXPECT_EQ(TextFileAccessor(directory / "file").readContents(), "both");

    // A host makes the file, and keeps it open.
    std::ifstream reader(directory.write("empty", ""));
    TextFileAccessor(directory / "empty").writeContents("new");
    EXPECT_EQ(readAll(reader), "new");
}

TEST(FileAccessorsTest, TheSystemFollowsLinksAndNotTheirText) {
    const TemporaryDirectory directory;
    const std::string path = directory.write("file", "old");
    const int descriptor = ::open(path.c_str(), O_RDONLY);
    const std::string link = "/proc/self/fd/" + std::to_string(descriptor);
    std::filesystem::remove(path);
    const TextFileAccessor other(directory.write("file (deleted)", "other"));
    ASSERT_EQ(std::filesystem::read_symlink(link), other.getFilename());

    TextFileAccessor(link).writeContents("new");
    EXPECT_EQ(TextFileAccessor(link).readContents(), "new");
    EXPECT_EQ(other.readContents(), "other");
    ::close(descriptor);
}

TEST(FileAccessorsTest, ReadsPartsUpToTheEndOfTheFile) {
    TemporaryDirectory directory;
    std::string contents(256, '\0');
    for (std::size_t ii = 0; ii < contents.size(); ++ii) contents[ii] = static_cast<char>(ii);
    const BinaryFileAccessor file(directory.write("config", contents), BinaryFileAccessor::UNBUFFERED);
    EXPECT_EQ(file.readBytes(16, 3), (ByteVector{16, 17, 18}));
    EXPECT_EQ(file.readBytes(250, 64), (ByteVector{250, 251, 252, 253, 254, 255}));
    EXPECT_EQ(file.readBytes(300, 4), ByteVector());
    EXPECT_THROW(file.readBytes(0, 0), std::invalid_argument);
}

TEST(FileAccessorsTest, AFileThatCannotBeOpenedIsReportedWithItsNameAndDirection) {
    TemporaryDirectory directory;
    const std::string missing = directory / "no/file";
    const ByteVector bytes;
    const std::pair<err::FileOpenDirection, boost::function<void()>> operations[] = {
        {err::READ, [&] { TextFileAccessor(missing).readContents(); }},
        {err::WRITE, [&] { TextFileAccessor(missing).writeContents("x"); }},
        {err::READ, [&] { BinaryFileAccessor(missing).readContents(); }},
        {err::READ, [&] { BinaryFileAccessor(missing).readBytes(0, 1); }},
        {err::WRITE, [&] { BinaryFileAccessor(missing).writeContents(bytes); }},
    };
    for (const auto& [direction, operation] : operations) {
        try {
            operation();
            ADD_FAILURE() << "opened a missing file";
        } catch (const err::FileOpenError& error) {
            EXPECT_EQ(error.getFilename(), missing);
            EXPECT_EQ(error.getReason(), "No such file or directory");
            EXPECT_EQ(error.getOpenDirection(), direction);
        }
    }
    EXPECT_FALSE(TextFileAccessor(missing).fileExists());
    EXPECT_FALSE(BinaryFileAccessor(missing).fileExists());
}

TEST(FileAccessorsTest, ATransferThatFailsIsNeverACutFile) {
    TemporaryDirectory directory;
    const std::string text(100000, 'x');
    const std::pair<const char*, boost::function<void()>> operations[] = {
        {"No space left on device", [&] { TextFileAccessor("/dev/full").writeContents("x"); }},
        {"No space left on device", [&] { TextFileAccessor("/dev/full").writeContents(text); }},
        {"No space left on device",
         [&] {
             BinaryFileAccessor("/dev/full", BinaryFileAccessor::UNBUFFERED).writeContents(ByteVector(1));
         }},
        {"Is a directory", [&] { TextFileAccessor(directory.getPath()).readContents(); }},
        {"Is a directory", [&] { BinaryFileAccessor(directory.getPath()).readContents(); }},
    };
    for (const auto& [reason, operation] : operations) {
        try {
            operation();
            ADD_FAILURE() << "no error: " << reason;
        } catch (const err::FileError& error) {
            EXPECT_EQ(error.getReason(), reason);
        }
    }
}

}  // namespace
