/*
 * Checks the two readers of PCI lists: one finds a board by the four identifiers in a PCI header,
 * the other maps vendor numbers to names and back. Both start empty and are filled by parseFile().
 * The files lie in memory, so a test can change the contents between two calls or count the reads.
 */
#include <gtest/gtest.h>

#include "datafiles/PCI_BoardsFileReader.h"
#include "datafiles/PCI_VendorFileReader.h"
#include "events/Errors.h"
#include "support/TextFileInMemory.h"

namespace {

PCI::PCI_Header makeHeader(UINT16 vendor, UINT16 device, UINT16 subVendor, UINT16 subSystem) {
    return PCI::PCI_Header(0, 0, 0, vendor, device, subVendor, subSystem, 0, 0, 0, 0, 0);
}

// An id has 8 digits for vendor and device, or 16 when subvendor and subsystem follow. The USB
// section, the dev without an id, the bus element and the second PCI section must yield no boards.
const char BOARDS[] = R"(<SSBoardList>
    <USB><dev id="00010002"><name>not PCI</name></dev></USB>
    <PCI>
        <dev id="1A2B0001"><name>device</name><type>any</type></dev>
        <dev id="1A2B00013C4D0002"><name>subsystem</name><type>one</type></dev>
        <dev id="1A2B00013C4D0002"><name>later</name></dev>
        <dev id="abcd0001"><name>lower case</name></dev>
        <dev id="00050006"/>
        <dev><name>nameless</name></dev>
        <bus id="00070008"/>
    </PCI>
    <PCI><dev id="00090009"/></PCI>
</SSBoardList>)";

TEST(PCI_BoardsFileReaderTest, TheEntryOfASubsystemGoesFirst) {
    const auto file = boost::make_shared<TextFileInMemory>(BOARDS);
    PCI_BoardsFileReader reader(file);
    PCI_BoardsFileReader::Board board;
    EXPECT_FALSE(reader.getPCI_Board(makeHeader(0x1A2B, 1, 0, 0), board));
    reader.parseFile();
    // A second call after a good one does not read the file again, hence the single read below.
    reader.parseFile();
    EXPECT_EQ(file->reads, 1);

    EXPECT_TRUE(reader.getPCI_Board(makeHeader(0x1A2B, 1, 0x3C4D, 2), board));
    EXPECT_EQ(board.name + "/" + board.type, "subsystem/one");
    // No entry ends in 3C4D0003, so the one for 1A2B0001 alone answers.
    EXPECT_TRUE(reader.getPCI_Board(makeHeader(0x1A2B, 1, 0x3C4D, 3), board));
    EXPECT_EQ(board.name + "/" + board.type, "device/any");
    // These stand for the id in lower case, the bus element, the second PCI section and the USB
    // section. The board keeps its former values after the failures.
    for (const auto& [vendor, device] : {std::pair(0xABCD, 1), {7, 8}, {9, 9}, {1, 2}})
        EXPECT_FALSE(reader.getPCI_Board(makeHeader(vendor, device, 0, 0), board)) << vendor;
    EXPECT_EQ(board.name, "device");
    // An entry without name and type is a hit, and it clears what the board held before.
    EXPECT_TRUE(reader.getPCI_Board(makeHeader(5, 6, 0, 0), board));
    EXPECT_EQ(board.name + "/" + board.type, "/");
}

TEST(PCI_BoardsFileReaderTest, ABadFileIsReadAgain) {
    const auto file = boost::make_shared<TextFileInMemory>("");
    PCI_BoardsFileReader reader(file);
    EXPECT_THROW(reader.parseFile(), err::XML_ParsingError);
    // A failed parse does not count as done: the next call reads the new contents, and a good file
    // in the end fills the same reader. A wrong root and a list without a PCI section are errors
    // too.
    for (const char* text : {"<List><PCI/></List>", "<SSBoardList><dev/></SSBoardList>"}) {
        file->contents = text;
        EXPECT_THROW(reader.parseFile(), std::runtime_error) << text;
    }
    file->contents = BOARDS;
    reader.parseFile();
    PCI_BoardsFileReader::Board board;
    EXPECT_TRUE(reader.getPCI_Board(makeHeader(5, 6, 0, 0), board));
}

TEST(PCI_VendorFileReaderTest, TakesTheGoodLines) {
    const auto file = boost::make_shared<TextFileInMemory>("");
    PCI_VendorFileReader reader(file);
    reader.parseFile();
    // Four lines count: 5A5A, 1a2b, 2000 and the first 1000. Comments, blank lines, a 0x prefix,
    // five digits, a word that is no number and an id without a name are passed over.
    file->contents =
        "# comment\r\n\r\n5A5A  Acme Graphics Inc. \r\n 1a2b\tTab\n0x5A5A prefix\n12345 long\nXYZ word\n"
        "2000 Twice\n1000 Twice\n1000 Later\n3000\n";
    reader.parseFile();
    EXPECT_EQ(reader.getListSize(), 4u);
    EXPECT_EQ(reader.getVendorName(0x5A5A), "Acme Graphics Inc.");
    EXPECT_EQ(reader.getVendorName(0x1A2B), "Tab");
    EXPECT_EQ(reader.getVendorName(0x3000), "");
    // Two vendors have this name; the answer is the lower number, although 2000 comes first in the
    // file. The look-up minds letter case, and 0xFFFF means that no vendor was found.
    EXPECT_EQ(reader.getVendorId("Twice"), 0x1000);
    EXPECT_EQ(reader.getVendorId("twice"), 0xFFFF);
}

TEST(PCI_VendorFileReaderTest, AMissingListIsEmpty) {
    PCI_VendorFileReader reader(boost::make_shared<TextFileAccessor>("/none"));
    reader.parseFile();
    EXPECT_EQ(reader.getListSize(), 0u);
}

}  // namespace
