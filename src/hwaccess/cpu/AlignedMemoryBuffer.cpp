#include "hwaccess/cpu/AlignedMemoryBuffer.h"

#include <boost/make_shared.hpp>

#include <algorithm>
#include <cstdlib>

#include "events/Errors.h"

namespace cpu {

namespace {

constexpr UINT64 POINTER_SIZE = sizeof(void*);

}  // namespace

void* UnixLikeAlignedMemoryAllocator::allocate(UINT64 size, UINT64 alignment) {
    if (alignment % POINTER_SIZE != 0)
        throw err::SoftwareInvalidArgument("UnixLikeAlignedMemoryAllocator::allocate()",
                                           "alignment is not perfectly divisible by pointer size",
                                           "alignment", std::to_string(alignment));
    void* memory = nullptr;
    if (posix_memalign(&memory, alignment, size) != 0)
        throw err::OperatingSystemError("UnixLikeAlignedMemoryAllocator::allocate()",
                                        "posix_memalign did not allocate memory");
    return memory;
}

void UnixLikeAlignedMemoryAllocator::deallocate(void* memory) {
    std::free(memory);
}

AlignedMemoryBuffer::AlignedMemoryBuffer(UINT64 size, UINT64 alignment,
                                         boost::shared_ptr<AlignedMemoryAllocator> allocator)
    : allocator(allocator), size(size), alignment(alignment) {
    if (alignment == 0)
        throw err::SoftwareInvalidArgument("AlignedMemoryBuffer()", "alignment is an invalid value",
                                           "alignment", std::to_string(alignment));
    if (size % alignment != 0)
        throw err::SoftwareInvalidArgument("AlignedMemoryBuffer()",
                                           "size is not perfectly divisble by alignment", "size",
                                           std::to_string(size));
    memory = static_cast<UINT8*>(allocator->allocate(size, alignment));
    std::fill_n(memory, size, 0);
}

AlignedMemoryBuffer::~AlignedMemoryBuffer() {
    allocator->deallocate(memory);
}

UINT8* AlignedMemoryBuffer::getAddressInSegment(UINT64 segment, UINT64 offset) const {
    const UINT64 total = segment * alignment + offset;
    // The first two keep a product or sum that wraps round from looking small.
    if (segment >= getNumberOfSegments() || offset >= size || total >= size)
        throw err::SoftwareInvalidArgument("getAddressInSegment()",
                                           "total calculated offset goes beyond buffer", "calculated offset",
                                           std::to_string(total));
    return memory + total;
}

// Were these plain accesses, the compiler could do several at once and no cache line would travel.

void AlignedMemoryBuffer::incrementValue(UINT8* address) const {
    volatile UINT8* const value = address;
    *value = *value + 1;
}

void AlignedMemoryBuffer::resetValue(UINT8* address) const {
    *static_cast<volatile UINT8*>(address) = 0;
}

UINT8 AlignedMemoryBuffer::getValue(UINT8* address) const {
    return *static_cast<volatile UINT8*>(address);
}

boost::shared_ptr<AlignedMemoryBuffer> AlignedMemoryBufferFactory::create(UINT64 size,
                                                                          UINT64 alignment) const {
    return boost::make_shared<AlignedMemoryBuffer>(size, alignment,
                                                   boost::make_shared<UnixLikeAlignedMemoryAllocator>());
}

}  // namespace cpu
