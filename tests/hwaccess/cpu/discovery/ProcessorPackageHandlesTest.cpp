/*
 * Checks the text form of package lists and processor sets, and the lookup of a package by logical
 * processor. Most cases go through readAndWrite(), which parses a text and writes the result
 * again, so a single string shows what was kept, changed or refused.
 */
#include "hwaccess/cpu/discovery/ProcessorPackageHandles.h"

#include <gtest/gtest.h>

#include "foundation/Utility.h"

namespace cpu {
namespace {

/// The list as it is written again, or the complaint.
std::string readAndWrite(const std::string& text) {
    ProcessorPackageHandles packages;
    std::istringstream input(text);
    try {
        input >> packages;
    } catch (const std::invalid_argument& error) {
        return error.what();
    }
    return Utility::stringify(packages);
}

std::string complaint(const std::string& piece) {
    return "Utility::our_lexical_cast: bad cast while converting input '" + piece + "'";
}

TEST(ProcessorPackageHandlesTest, ListsAreReadAsTheyWereWritten) {
    // A group with fewer than three numbers becomes a default package instead of a complaint.
    const std::string empty = "{0 0 }";
    struct Case {
        const char* name;
        std::string text;
        std::string result;
    };
    // The handle has 16 bits and wraps, 65541 - 65536 = 5, whereas a processor number of 2^32 is
    // refused. A complaint quotes the whole piece, and text outside the braces, such as a line
    // end, is a piece too.
    const Case cases[] = {
        {"TwoPackages", "{0 196 0 2 4 6}{1 197 1 3 5 7}", "{0 196 0 2 4 6}{1 197 1 3 5 7}"},
        {"NoPackage", "", ""},
        {"WithoutBraces", "0 196 0 2", "{0 196 0 2}"},
        {"TooFewNumbers", "{7}{7 8}", empty + empty},
        {"Unsorted", "{1 2 3 1 3}", "{1 2 1 3}"},
        {"LongHandle", "{1 65541 0}", "{1 5 0}"},
        {"WithoutProcessors", "{0 196 }", complaint("0 196 ")},
        {"LineEnd", "{0 196 0}\n", complaint("\n")},
        {"BlankBetween", "{0 196 0} {1 197 1}", complaint(" ")},
        {"Word", "{0 196 x}", complaint("0 196 x")},
        {"TooLarge", "{0 196 4294967296}", complaint("0 196 4294967296")},
        {"Negative", "{0 196 -1}", complaint("0 196 -1")},
    };
    for (const Case& row : cases) EXPECT_EQ(readAndWrite(row.text), row.result) << row.name;
}

TEST(ProcessorPackageHandlesTest, SetsKeepWhatTheyHoldAndTakeNumbersUpToTheFirstOtherText) {
    LogicalProcessorSet processors{7};
    std::istringstream("") >> processors;
    // Reading adds to the set, so 7 stays. The x ends it, so 5 is not taken.
    std::istringstream("2 0 1 x 5") >> processors;
    EXPECT_EQ(Utility::stringify(processors), "0 1 2 7");
}

TEST(ProcessorPackageHandlesTest, FindsTheFirstPackageOfAProcessor) {
    const ProcessorPackageHandles packages{{1, 10, {0, 1}}, {2, 11, {1, 2}}};
    ProcessorPackageHandle found;
    EXPECT_TRUE(packages.findProcessorPackageContainingLogicalProcessor(1, found));
    EXPECT_EQ(Utility::stringify(found), "1 10 0 1");
    // A search without success also resets found to an empty package.
    EXPECT_FALSE(packages.findProcessorPackageContainingLogicalProcessor(3, found));
    EXPECT_EQ(Utility::stringify(found), "0 0 ");
}

}  // namespace
}  // namespace cpu
