#include "hwaccess/cpu/AlignedMemoryBuffer.h"

#include <gtest/gtest.h>

#include "events/Errors.h"

namespace {

using cpu::AlignedMemoryBuffer;

std::string complaintOf(const boost::function<void()>& action) {
    try {
        action();
    } catch (const err::SoftwareInvalidArgument& error) {
        return error.getReason() + ": " + error.getArgumentName() + " = " + error.getArgumentValue();
    }
    return "nothing thrown";
}

TEST(AlignedMemoryBufferTest, SegmentsAddressTheWholeMemoryAndNothingElse) {
    const auto buffer = cpu::AlignedMemoryBufferFactory().create(4096, 64);
    UINT8* const start = buffer->getAddressInSegment(0, 0);
    EXPECT_EQ(reinterpret_cast<std::uintptr_t>(start) % 64, 0u);
    EXPECT_EQ(buffer->getNumberOfSegments(), 64u);
    EXPECT_EQ(std::count(start, start + 4096, 0), 4096);
    EXPECT_EQ(buffer->getAddressInSegment(2, 5), start + 133);
    EXPECT_EQ(buffer->getAddressInSegment(0, 100), start + 100);
    EXPECT_EQ(buffer->getAddressInSegment(63, 63), start + 4095);

    const std::string complaint = "total calculated offset goes beyond buffer: calculated offset = ";
    EXPECT_EQ(complaintOf([&] { buffer->getAddressInSegment(64, 0); }), complaint + "4096");
    EXPECT_EQ(complaintOf([&] { buffer->getAddressInSegment(63, 64); }), complaint + "4096");
    EXPECT_EQ(complaintOf([&] { buffer->getAddressInSegment(1ull << 58, 0); }), complaint + "0");
    EXPECT_EQ(complaintOf([&] { buffer->getAddressInSegment(1, -64ull); }), complaint + "0");
    EXPECT_EQ(complaintOf([] { cpu::AlignedMemoryBufferFactory().create(0, 8)->getAddressInSegment(0, 0); }),
              complaint + "0");
}

TEST(AlignedMemoryBufferTest, ValuesChangeOneByteAndWrapRound) {
    const auto buffer = cpu::AlignedMemoryBufferFactory().create(16, 8);
    UINT8* const byte = buffer->getAddressInSegment(0, 3);
    for (int ii = 0; ii < 255; ++ii) buffer->incrementValue(byte);
    EXPECT_EQ(buffer->getValue(byte), 255);
    buffer->incrementValue(byte);
    EXPECT_EQ(buffer->getValue(byte), 0);
    buffer->incrementValue(byte);
    buffer->resetValue(byte);
    EXPECT_EQ(std::count(buffer->getAddressInSegment(0, 0), buffer->getAddressInSegment(1, 7) + 1, 0), 16);
}

TEST(AlignedMemoryBufferTest, UnusableSizesAndAlignmentsAreRefused) {
    struct Case {
        const char* name;
        UINT64 size;
        UINT64 alignment;
        const char* complaint;
    };
    const Case cases[] = {
        {"NoAlignment", 64, 0, "alignment is an invalid value: alignment = 0"},
        {"PartialSegment", 100, 64, "size is not perfectly divisble by alignment: size = 100"},
        {"BelowPointer", 8, 4, "alignment is not perfectly divisible by pointer size: alignment = 4"},
    };
    for (const Case& row : cases) {
        SCOPED_TRACE(row.name);
        EXPECT_EQ(complaintOf([&] { cpu::AlignedMemoryBufferFactory().create(row.size, row.alignment); }),
                  row.complaint);
    }
}

}  // namespace
