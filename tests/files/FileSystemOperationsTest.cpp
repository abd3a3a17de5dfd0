#include "files/FileSystemOperations.h"

#include <gtest/gtest.h>

#include "events/Errors.h"
#include "support/DebugLogRecorder.h"
#include "support/TemporaryDirectory.h"

namespace {

typedef std::vector<std::string> Names;

class FileSystemOperationsTest : public testing::Test {
protected:
    TemporaryDirectory directory;
    const FileSystemOperationsPtr files = FileSystemOperationsFactory().create();

    std::set<std::string> below(const std::string& root, const Names& names) const {
        std::set<std::string> paths;
        for (const std::string& name : names) paths.insert(root + "/" + name);
        return paths;
    }
};

TEST_F(FileSystemOperationsTest, ListsVisibleEntriesInByteOrder) {
    for (const char* name : {"b", "a", "C", ".hidden", "d/inner"}) directory.write(name, "");
    EXPECT_EQ(files->getDirectoryEntries(directory.getPath() + "///"), (Names{"C", "a", "b", "d"}));
    EXPECT_EQ(files->getSubdirectoryEntries(directory / "d"), Names{directory / "d/inner"});
    EXPECT_EQ(files->getSubdirectoryEntries("/none"), Names());
    try {
        files->getDirectoryEntries(directory / "x//");
        ADD_FAILURE() << "listed a missing directory";
    } catch (const err::DirectoryOpenError& error) {
        EXPECT_EQ(error.getFilename(), directory / "x");
    }
    EXPECT_FALSE(files->getDirectoryEntries("/").empty());
}

TEST_F(FileSystemOperationsTest, PatternsMatchWholeNamesLevelByLevel) {
    for (const char* name : {"cpu0/cpufreq/x", "cpu12/cpufreq", "cpu1/cache", "cpufreq/cpufreq"})
        directory.write(name, "");
    EXPECT_EQ(files->getSubdirectoryEntriesRegEx(directory.getPath(), "cpu[0-9]+"),
              (Names{directory / "cpu0", directory / "cpu1", directory / "cpu12"}));
    std::set<std::string> found;
    files->gatherDirectoryEntriesRecursivelyEx(directory.getPath(), "cpu[0-9]+/cpufreq", found);
    EXPECT_EQ(found, below(directory.getPath(), {"cpu0/cpufreq", "cpu12/cpufreq"}));
}

TEST_F(FileSystemOperationsTest, WalksToTheLeavesAndEndsAtALinkBack) {
    directory.write("a/file", "");
    directory.write("out/file", "");
    std::filesystem::create_directories(directory / "a/empty");
    std::filesystem::create_symlink(directory.getPath(), directory / "a/loop");
    std::filesystem::create_symlink(directory / "a", directory / "twin");
    std::set<std::string> found;
    files->gatherDirectoryEntriesRecursively(directory.getPath(), {directory / "out"}, found);
    EXPECT_EQ(found, below(directory.getPath(),
                           {"a/empty", "a/file", "a/loop", "twin/empty", "twin/file", "twin/loop"}));
    found.clear();
    files->gatherDirectoryEntriesRecursively("/none", {}, found);
    EXPECT_EQ(found, std::set<std::string>{"/none"});
}

TEST_F(FileSystemOperationsTest, TakesTheFirstFileThatExists) {
    const std::string present = directory.write("present", "");
    EXPECT_EQ(files->createTextFileAccessor(Names{"/none", present, "/other"})->getFilename(), present);

    DebugLogRecorder log(dbg::Debugger::getErrDebugStreamer());
    const std::string caller =
        "virtual TextFileAccessorPtr CommonFileSystemOperations::createTextFileAccessor(const "
        "std::vector<std::__cxx11::basic_string<char> >&) const";
    EXPECT_EQ(files->createTextFileAccessor(Names{"/no.xml", "/no.dat"})->getFilename(),
              "__file_does_not_exist__");
    EXPECT_EQ(log.take(), caller + " missing /no.xml, /no.dat file(s).\n");
    files->createTextFileAccessor(Names());
    EXPECT_EQ(log.take(), caller + " empty file list.\n");
}

TEST_F(FileSystemOperationsTest, ReadsSmallFilesAndLinks) {
    const std::string file = directory.write("value", " \t42\n");
    std::filesystem::create_symlink("../value", directory / "link");
    EXPECT_EQ(files->readTextFileContents(file), "42");
    EXPECT_EQ(files->readTextFileContents("/none"), "");
    EXPECT_EQ(files->readLink(directory / "link"), "../value");
    EXPECT_EQ(files->readLink(file), "");
}

}  // namespace
