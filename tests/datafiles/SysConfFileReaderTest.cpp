/*
 * Checks the reader of server settings, which picks the SYSTEM element for a hexadecimal key and
 * answers questions about its parts. The file is read at the first question, and the parsed model
 * serves later ones for the same key. Settings that are absent give defaults, while malformed
 * numbers either throw or fall back, depending on the method. The fixture keeps the file at hand
 * so that a test can swap its contents or count the reads.
 */
#include "datafiles/SysConfFileReader.h"

#include <gtest/gtest.h>

#include <boost/lexical_cast.hpp>

#include "events/Errors.h"
#include "support/DebugLogRecorder.h"
#include "support/TextFileInMemory.h"

namespace {

// Three elements stand for the number E4 and contradict each other on purpose, to show which one
// answers. The element BAD holds values that are no proper numbers for their settings.
const char SYSCONF[] = R"(<sysconf>
    <SYSTEM key="00E4"><APPARATUS name="FRUPARSING" enable="0"/></SYSTEM>
    <SYSTEM key="E4">
        <APPARATUS name="FRUPARSING" enable="01"/>
        <APPARATUS name="fanRotorHalvernInterface" enable="1"/>
        <APPARATUS name="ServerPowerSettings" HalfPowerCap="350"/>
        <APPARATUS name="ForcePowerReductionApproach" value="PowerPic"/>
        <APPARATUS type="MEZZ" slotNumber="3"/>
        <APPARATUS type="MEZZ" slotNumber="04"/>
        <APPARATUS name="RiserCheck" enable="1">
            <Byte name="b" at="7"><Riser ID="2" at="8"/></Byte>
        </APPARATUS>
        <ScanChain><Byte number="1" at="1"><Bit number="2" at="2"/></Byte></ScanChain>
        <XRegisters><Byte number="1" at="3"><Bit number="2" at="4"/></Byte></XRegisters>
    </SYSTEM>
    <SYSTEM key="E4"><APPARATUS name="RiserCheck" enable="0"/></SYSTEM>
    <SYSTEM key="0000"/>
    <SYSTEM key="FFFF"/>
    <SYSTEM key="BAD">
        <APPARATUS name="FRUPARSING" enable="true"/>
        <APPARATUS name="fanRotorHalvernInterface" enable="01"/>
        <APPARATUS name="ServerPowerSettings" HalfPowerCap="-1"/>
        <APPARATUS name="RiserCheck" enable="-1"/>
    </SYSTEM>
</sysconf>)";

class SysConfFileReaderTest : public testing::Test {
protected:
    boost::shared_ptr<TextFileInMemory> file = boost::make_shared<TextFileInMemory>(SYSCONF, "sysconf.xml");
    SysConfFileReader reader{file};
};

TEST_F(SysConfFileReaderTest, AnswersForTheServersModel) {
    const std::string key = "00E4";
    // The element written 00E4 says 0 here and the last E4 element turns RiserCheck off. Both
    // answers being true shows that the first element written E4 is used. The value "01" counts as
    // on for this setting.
    EXPECT_TRUE(reader.isFRU_ParsingEnabled(key));
    EXPECT_TRUE(reader.isRiserCheckEnabled(key));
    EXPECT_TRUE(reader.isFanRotorHalvernEnabled(key));
    EXPECT_EQ(reader.getHalfPowerCap(key), 350u);
    EXPECT_EQ(reader.getApparatusAttribute(key, "ForcePowerReductionApproach", "value"), "PowerPic");
    EXPECT_TRUE(reader.isMezzanineFRU_ParsingSupported(key, 3));
    // The slot is written "04" in the file and is not taken for 4.
    EXPECT_FALSE(reader.isMezzanineFRU_ParsingSupported(key, 4));
    // Every call adds one digit, so the string shows at once which look-up went to a wrong
    // element: 1 and 2 from the scan chain, 3 and 4 from the registers, 7 and 8 from the riser.
    EXPECT_EQ(reader.getScanChainByteAttribute(key, "1", "at") +
                  reader.getScanChainAttribute(key, "1", "2", "at") +
                  reader.getXregisterByteAttribute(key, "1", "at") +
                  reader.getXregisterAttribute(key, "1", "2", "at") +
                  reader.getApparatusByteRiserAttribute(key, "b", "at") +
                  reader.getApparatusByteRiserModelAttribute(key, "b", "2", "at"),
              "123478");
    EXPECT_EQ(reader.getScanChainElements(key, "ScanChain/Byte").size(), 1u);
    EXPECT_EQ(file->reads, 1);
    // The leading zeros are kept, although the element that answers is written E4.
    EXPECT_EQ(reader.getServerSystemId(), "00E4");

    // Starts after the calls above, so it holds the output of one call. The expected text contains
    // the method's signature as the compiler spells it and changes with the parameter types.
    DebugLogRecorder log(dbg::Debugger::getInfoDebugStreamer());
    reader.getScanChainAttribute(key, "1", "2", "at");
    EXPECT_EQ(log.take(),
              "std::__cxx11::string SysConfFileReader::getScanChainAttribute(const string&, const string&, "
              "const string&, const string&)systemKey is '00E4'\n");
}

TEST_F(SysConfFileReaderTest, KeysAreHexadecimalNumbers) {
    // Blanks in front, a 0x prefix, lower case and trailing letters do no harm. "0000" is found
    // while a bare "0" below is not.
    for (const char* key : {"E4", " 0xe4", "0E4X", "0000", "12345"})
        EXPECT_TRUE(reader.isSystemElementsDetected(key)) << key;
    for (const char* key : {"", "0", "-1", "0x", "E5"})
        EXPECT_FALSE(reader.isSystemElementsDetected(key)) << key;
}

TEST_F(SysConfFileReaderTest, WhatIsAbsentIsNoError) {
    // E5 has no element and 0000 has an empty one; both must give the same defaults, among them
    // 500 for the power cap.
    for (const char* key : {"E5", "0000"}) {
        EXPECT_FALSE(reader.isFRU_ParsingEnabled(key));
        EXPECT_FALSE(reader.isFanRotorHalvernEnabled(key));
        EXPECT_FALSE(reader.isMezzanineFRU_ParsingSupported(key, 3));
        EXPECT_EQ(reader.getHalfPowerCap(key), 500u);
        EXPECT_EQ(reader.getApparatusAttribute(key, "FRUPARSING", "enable"), "");
    }
}

TEST_F(SysConfFileReaderTest, ABadNumberIsNeverTakenForOne) {
    // FRU parsing and RiserCheck throw on "true" and "-1". The fan setting takes "01" for off, and
    // the negative power cap gives the default of 500.
    EXPECT_THROW(reader.isFRU_ParsingEnabled("BAD"), boost::bad_lexical_cast);
    EXPECT_THROW(reader.isRiserCheckEnabled("BAD"), boost::bad_lexical_cast);
    EXPECT_FALSE(reader.isFanRotorHalvernEnabled("BAD"));
    EXPECT_EQ(reader.getHalfPowerCap("BAD"), 500u);
}

TEST_F(SysConfFileReaderTest, AFailedReadKeepsTheFormerModel) {
    ASSERT_TRUE(reader.isSystemElementsDetected("E4"));
    file->contents = "<a></b>";
    // The question about E5 goes back to the file and meets the broken contents. The model for E4
    // must outlive that, as the next line shows.
    EXPECT_THROW(reader.isSystemElementsDetected("E5"), err::XML_ParsingError);
    EXPECT_TRUE(reader.isFanRotorHalvernEnabled("E4"));

    SysConfFileReader missing(boost::make_shared<TextFileAccessor>("/none.xml"));
    // Without a file this question throws, but the power cap still falls back to its default.
    EXPECT_THROW(missing.isFRU_ParsingEnabled("E4"), std::invalid_argument);
    EXPECT_EQ(missing.getHalfPowerCap("E4"), 500u);
    EXPECT_EQ(missing.getServerSystemId(), "");
}

TEST_F(SysConfFileReaderTest, ReadsTheEncodedForm) {
    std::string text = SYSCONF;
    SysConfFileReader::encrypt(text);
    // Makes sure that the encoding changed the text; otherwise the reader below could pass on
    // plain XML.
    EXPECT_NE(text, SYSCONF);
    SysConfFileReader encoded(boost::make_shared<TextFileInMemory>(text, "sysconf.dat"));
    EXPECT_EQ(encoded.getHalfPowerCap("E4"), 350u);
}

}  // namespace
