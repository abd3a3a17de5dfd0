/*
 * Checks the helpers that turn numbers, bytes and text into one another, mostly by comparing whole
 * results with literals. Some tests also change what surrounds the helpers, namely the rounding
 * mode, the locale or the memory that can be had, and expect the same results as before. The
 * failures of conversions are compared by their full message, so a change of wording must be made
 * here too.
 */
#include "foundation/Utility.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cfenv>
#include <set>

#include "support/FailingAllocations.h"
#include "support/GroupedNumbers.h"
#include "support/MessageOf.h"

namespace {

using namespace Utility;

TEST(UtilityTest, PrefixesFollowTheValue) {
    struct Case {
        std::string actual;
        const char* expected;
    };
    // The prefix is chosen before the number is rounded: 999999999999999 is below 10^15, so it
    // stays with THz and is rounded to 1000, and 1048575, one below 1024 * 1024, becomes 1024 kB.
    // The binary texts drop a zero after the point unless FIXED_DECIMAL_PLACES is given, so 32768
    // is "32 kB" or "32.0 kB".
    const Case cases[] = {
        {applyMetricPrefix(2100000000, HERTZ, 2), "2.10 GHz"},
        {applyMetricPrefix(999, HERTZ), "999 Hz"},
        {applyMetricPrefix(1000, HERTZ), "1 kHz"},
        {applyMetricPrefix(7200, RPM), "7k RPM"},
        {applyMetricPrefix(1, BYTES), "1 byte"},
        {applyMetricPrefix(2000, BYTES), "2 kB"},
        {applyMetricPrefix(1500, NO_UNIT, 1), "1.5k"},
        {applyMetricPrefix(999999999999999ull, HERTZ), "1000 THz"},
        {applyMetricPrefix(1000000000000000ull, HERTZ), "1 PHz"},
        {applyBinaryPrefix(0), "0 bytes"},
        {applyBinaryPrefix(1), "1 byte"},
        {applyBinaryPrefix(1023), "1023 bytes"},
        {applyBinaryPrefix(1536, 1), "1.5 kB"},
        {applyBinaryPrefix(32768, 1), "32 kB"},
        {applyBinaryPrefix(32768, 1, FIXED_DECIMAL_PLACES), "32.0 kB"},
        {applyBinaryPrefix(1048575, 1), "1024 kB"},
        {applyBinaryPrefix(100 * 1024), "100 kB"},
    };
    for (const Case& row : cases) EXPECT_EQ(row.actual, row.expected);
}

TEST(UtilityTest, RoundsToTheNearestWhateverTheHostHasSet) {
    for (const int rounding : {FE_UPWARD, FE_DOWNWARD, FE_TOWARDZERO}) {
        std::fesetround(rounding);
        // 46635 Hz are 46.635 kHz, which a double holds as slightly less, so the nearest text is
        // 46.63, while rounding upward would give 46.64. 2560 / 1024 is exactly 2.5 and becomes 3.
        const std::string texts[] = {applyMetricPrefix(2100000000, HERTZ, 2),
                                     applyMetricPrefix(46635, HERTZ, 2), applyBinaryPrefix(2560)};
        EXPECT_EQ(std::fegetround(), rounding);
        // The usual mode is set again before the texts are compared, and so that later tests don't
        // inherit the changed one.
        std::fesetround(FE_TONEAREST);
        EXPECT_THAT(texts, testing::ElementsAre("2.10 GHz", "46.63 kHz", "3 kB"));
    }
}

TEST(UtilityTest, CastsWholeNumbersByTheirPrefix) {
    EXPECT_EQ(our_lexical_cast<UINT16>("0x1F"), 31);
    // A leading 0 means octal, so "010" is 8, just as 0x means hexadecimal. A blank in front is
    // skipped, but one at the end is refused below.
    EXPECT_EQ(our_lexical_cast<UINT16>("010"), 8);
    EXPECT_EQ(our_lexical_cast<UINT16>(" 12"), 12);
    EXPECT_EQ(our_lexical_cast<UINT8>("255"), 255);
    EXPECT_EQ(our_lexical_cast<int>("-5"), -5);

    // The first argument serves only to name the target type; its value isn't used.
    const auto failure = [](auto type, const std::string& text) {
        return messageOf<std::invalid_argument>([&] { our_lexical_cast<decltype(type)>(text); });
    };
    const std::string base = "Utility::our_lexical_cast: bad cast while converting input '";
    const std::string rest = ": entire string was not converted -- remaining in buffer: '";
    // The 0 makes the text octal, where 8 is no digit: the conversion stops after the 0, and "8"
    // remains.
    EXPECT_EQ(failure(UINT16(), "08"), base + "08'" + rest + "8'");
    EXPECT_EQ(failure(UINT16(), "12 "), base + "12 '" + rest + "'");
    EXPECT_EQ(failure(UINT16(), "-1"),
              base + "-1': negative value detected while converting to an unsigned type");
    EXPECT_EQ(failure(UINT16(), "70000"), base + "70000'");
    EXPECT_EQ(failure(UINT16(), ""), base + "'");
    // 256 gets a message that names the type, whereas 70000 for a UINT16 gives no more than the
    // common beginning.
    EXPECT_EQ(failure(UINT8(), "256"), base + "256': value is out of range for UINT8");
}

TEST(UtilityTest, NumbersDontFollowTheLocaleOfTheHost) {
    const GroupedNumbers host;
    EXPECT_EQ(stringify(4096), "4096");
    EXPECT_EQ(formatText("%d", 4096), "4096");
    EXPECT_EQ(hexify(UINT32(0x12345678), false), "12345678");
    EXPECT_EQ(applyBinaryPrefix(1536, 1), "1.5 kB");
    // Reading stops at the blank and keeps the 1. The cast below refuses the same text, since it
    // must use up all of its input.
    EXPECT_EQ(hexStringToInt("1 000"), 1u);
    EXPECT_THROW(our_lexical_cast<int>("1 000"), std::invalid_argument);
}

/// Longer than the first buffer of any stream.
struct Numbers {
    friend std::ostream& operator<<(std::ostream& out, const Numbers&) {
        // A thousand numbers of four digits make 4000 characters, which the test below relies on.
        for (int i = 1000; i < 2000; ++i) out << i;
        return out;
    }
};

TEST(UtilityTest, NoTextIsCutWhenMemoryRunsOut) {
    typedef std::set<std::string> Results;
    const std::string whole = stringify(Numbers());
    ASSERT_EQ(whole.length(), 4000u);
    // The set must hold the whole text and nothing else, so a single shortened result makes the
    // test fail.
    EXPECT_EQ(getResultsOf([] { return stringify(Numbers()); }), Results{whole});
    // "%%" stands for one percent sign, while "%2%%1%" is two placeholders side by side: the 5,
    // then the long text again.
    EXPECT_EQ(getResultsOf([] { return formatText("%1%, 100%%, %2%%1%", Numbers(), 5); }),
              Results{whole + ", 100%, 5" + whole});
    EXPECT_EQ(getResultsOf([] { return hexify(UINT64(1), false); }), Results{"0000000000000001"});
}

TEST(UtilityTest, DumpsBytes) {
    ByteVector letters;
    for (UINT8 letter = 'A'; letter <= 'T'; ++letter) letters.push_back(letter);
    // A full row takes 48 columns for its bytes: 16 pairs of digits, 15 gaps and one more blank in
    // the middle. The four bytes of the second row take 11, which leaves 37, and 3 blanks separate
    // the bytes from the letters.
    EXPECT_EQ(hexdump(letters.begin(), letters.end(), true, 16),
              "00000000:  41 42 43 44 45 46 47 48  49 4A 4B 4C 4D 4E 4F 50   ABCDEFGH IJKLMNOP\n"
              "00000010:  51 52 53 54" +
                  std::string(37 + 3, ' ') + "QRST\n");
    const ByteVector bytes = {0x01, 0xAB, 0x00};
    // The zero byte is shown as "__" here, and the missing fourth byte as blanks. simpleHexdump
    // writes the same zero as "00".
    EXPECT_EQ(hexdump(bytes.begin(), bytes.end(), true, 4), "00000000:  01 AB __      ...\n");
    EXPECT_EQ(simpleHexdump(bytes.begin(), bytes.end(), " "), "01 AB 00");
    EXPECT_THROW(hexdump(bytes.begin(), bytes.end(), true, 0), std::out_of_range);
    // The number of digits follows from the type: four for a UINT16, two for a UINT8.
    EXPECT_EQ(hexify(UINT16(0x1F), true), "0x001F");
    EXPECT_EQ(hexify(UINT8(10), false), "0A");
}

TEST(UtilityTest, ReadsFieldsOfAnyWidthAsSignedNumbers) {
    EXPECT_EQ(TwosComplement(0xFF, 8), -1);
    EXPECT_EQ(TwosComplement(0x80, 8), -128);
    // The highest bit of the field is the sign. In 10 bits that is 0x200, so 0x1FF stays 511,
    // while 0x3FF is 1023 - 1024 = -1.
    EXPECT_EQ(TwosComplement(0x1FF, 10), 511);
    EXPECT_EQ(TwosComplement(0x3FF, 10), -1);
    // The smallest int is written as a difference because 2147483648 doesn't fit into an int. A
    // field of 32 bits fills the whole int, and one of 0 bits gives 0.
    EXPECT_EQ(TwosComplement(-2147483647 - 1, 32), -2147483647 - 1);
    EXPECT_EQ(TwosComplement(0xFF, 0), 0);
}

TEST(UtilityTest, HandlesText) {
    // Empty pieces are dropped, and without separators the text stays whole.
    EXPECT_EQ(tokenize("a,,b,", ","), (std::vector<std::string>{"a", "b"}));
    EXPECT_EQ(tokenize("a b", ""), std::vector<std::string>{"a b"});
    EXPECT_TRUE(tokenize(",,", ",").empty());
    std::string text = "\t a b \n";
    trimWhitespace(text);
    EXPECT_EQ(text, "a b");
    EXPECT_EQ(findStringCaseInsensitive("Fan OK", "ok"), 4u);
    EXPECT_EQ(findStringCaseInsensitive("Fan", "x"), std::string::npos);
    EXPECT_EQ(findStringCaseInsensitive("", ""), 0u);
    // Only the first word is converted; the blank before it and all that follows it are left out.
    EXPECT_EQ(convert_ToUpper(" ok now"), "OK");
    EXPECT_EQ(hexStringToInt("0x1Fz"), 0x1Fu);
    for (const char* text : {"z", "", "0x", "-1"}) EXPECT_EQ(hexStringToInt(text), 0u) << text;
    // Nine digits need more than 32 bits. The result is the largest UINT32 instead of the 0 that
    // cutting off the upper bits would give.
    EXPECT_EQ(hexStringToInt("100000000"), 0xFFFFFFFFu);
    EXPECT_EQ(convertBCD_ToASCII(std::string("\x01\x02", 2)), "12");
    // Each byte holds two digits, the upper half first, and the half 0xD becomes a minus sign.
    EXPECT_EQ(convertPackedBCD_ToASCII("\x12\x3D"), "123-");
}

TEST(UtilityTest, FindsTheFirstNumberAndPathWhole) {
    EXPECT_EQ(ExtractFirstIntegerNumber("Proc 12 of 34"), "12");
    EXPECT_EQ(ExtractFirstIntegerNumber("Proc"), "");
    // A path needs at least one slash, and its parts may contain letters. The first path ends at
    // the comma, so "5/6" isn't part of it.
    EXPECT_EQ(ExtractHardwarePath("CPU 12/3a/4, 5/6"), "12/3a/4");
    EXPECT_EQ(ExtractHardwarePath("Proc 12"), "");
}

TEST(UtilityTest, FiltersByPredicateOrWholeMatch) {
    const std::set<std::string> names = {"cpu0", "cpu12", "cpufreq", "xcpu1"};
    // The expression must match the whole name: "xcpu1" contains a match but is left out.
    EXPECT_EQ(filterContainer(names, boost::regex("cpu[0-9]+")), (std::set<std::string>{"cpu0", "cpu12"}));
    EXPECT_EQ(filterContainer(std::vector<int>{1, 2, 3}, [](int i) { return i != 2; }),
              (std::vector<int>{1, 3}));
}

TEST(UtilityTest, ChecksumEqualsCksum) {
    EXPECT_EQ(checksum(""), 0xFFFFFFFFu);
    EXPECT_EQ(checksum("abc"), 1219131554u);
    // The checksum also covers the length of the text, and 256 is the smallest length that needs
    // two bytes.
    EXPECT_EQ(checksum(std::string(256, '\0')), 4215202376u);
}

}  // namespace
