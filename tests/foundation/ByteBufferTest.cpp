#include "foundation/ByteBuffer.h"

#include <gtest/gtest.h>

#include "foundation/MultiByte.h"
#include "foundation/Utility.h"
#include "support/MessageOf.h"

namespace {

TEST(ByteBufferTest, OwnsItsBytesAndTestsEveryIndex) {
    OwningByteBuffer buffer(4, 0xAA);
    EXPECT_EQ(buffer[3], 0xAA);
    EXPECT_EQ(messageOf<std::out_of_range>([&] { buffer[4]; }),
              "ByteBufferSharedImpl: index (4) must be smaller than length (4)");
    buffer.clearAll();
    OwningByteBuffer zeros(4);
    EXPECT_TRUE(buffer == zeros);

    OwningByteBuffer empty(0);
    EXPECT_TRUE(empty.empty());
    EXPECT_EQ(empty.begin(), nullptr);
    EXPECT_TRUE(empty != buffer);
    EXPECT_EQ(messageOf<std::out_of_range>([&] { empty[0]; }),
              "A ByteBuffer of length 0 has no elements to access!");
}

TEST(ByteBufferTest, WrapsAnObjectInPlace) {
    struct Record {
        UINT8 code;
        UINT8 data[3];
    } record = {1, {2, 3, 4}};
    WrappingByteBuffer buffer(record);
    ASSERT_EQ(buffer.size(), 4u);
    buffer[0] = 9;
    record.data[2] = 7;
    EXPECT_EQ(record.code, 9);
    EXPECT_EQ(buffer[3], 7);

    UINT8 byte = 0;
    EXPECT_TRUE(WrappingByteBuffer(nullptr, 0).empty());
    EXPECT_EQ(messageOf<std::invalid_argument>([] { WrappingByteBuffer(nullptr, 5); }),
              "WrappingByteBuffer: if the pointer is NULL, the length must be zero!");
    EXPECT_EQ(messageOf<std::invalid_argument>([&] { WrappingByteBuffer(&byte, 0); }),
              "WrappingByteBuffer: if the length is zero, the pointer must be NULL!");
}

TEST(ByteBufferTest, SafeCopyCutsOrFills) {
    const std::string text = "abcdef";
    UINT8 target[4] = {};
    WrappingByteBuffer destination(target);
    Utility::safeCopy(text.begin(), text.end(), destination, 0);
    EXPECT_EQ(std::string(target, target + 4), "abcd");
    Utility::safeCopy(text.begin(), text.begin() + 2, destination, 'x');
    EXPECT_EQ(std::string(target, target + 4), "abxx");
}

TEST(MultiByteTest, HoldsItsBytesInTheirOrder) {
    MultiByte<UINT16, BigEndian, 2> big(0x1234);
    MultiByte<UINT32, LittleEndian, 4> little(0x12345);
    WrappingByteBuffer bigBytes(big);
    WrappingByteBuffer littleBytes(little);
    EXPECT_EQ(Utility::simpleHexdump(bigBytes.begin(), bigBytes.end(), " "), "12 34");
    EXPECT_EQ(Utility::simpleHexdump(littleBytes.begin(), littleBytes.end(), " "), "45 23 01 00");
    EXPECT_EQ(big.getValue(), 0x1234);
    EXPECT_EQ(little.getValue(), 0x12345u);
    EXPECT_EQ(messageOf<std::out_of_range>([&] { big.getShift(2); }),
              "MultiByte::getShift: ii (2) must be < LENGTH (2)");
}

}  // namespace
