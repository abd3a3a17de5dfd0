// Memory in equal segments that begin on a cache line, for threads that share cache lines on purpose.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include "foundation/Types.h"

namespace cpu {

class AlignedMemoryAllocator : boost::noncopyable {
public:
    virtual ~AlignedMemoryAllocator() {}
    virtual void* allocate(UINT64 size, UINT64 alignment) = 0;
    virtual void deallocate(void* memory) = 0;
};

/// Takes alignments that are powers of two and multiples of 8.
class UnixLikeAlignedMemoryAllocator : public AlignedMemoryAllocator {
public:
    void* allocate(UINT64 size, UINT64 alignment) override;
    void deallocate(void* memory) override;
};

/// All bytes are 0 at first. A segment is as long as the alignment.
class AlignedMemoryBuffer : boost::noncopyable {
public:
    /// Throws err::SoftwareInvalidArgument unless the size is a multiple of the alignment.
    AlignedMemoryBuffer(UINT64 size, UINT64 alignment, boost::shared_ptr<AlignedMemoryAllocator> allocator);
    virtual ~AlignedMemoryBuffer();
    virtual UINT64 getNumberOfSegments() const { return size / alignment; }
    virtual UINT64 getSize() const { return size; }
    virtual UINT64 getAlignment() const { return alignment; }
    /// The offset may reach into later segments; err::SoftwareInvalidArgument past the buffer's end.
    virtual UINT8* getAddressInSegment(UINT64 segment, UINT64 offset) const;

    // Each really reads or writes the one byte, without atomic operations or fences.
    virtual void incrementValue(UINT8* address) const;
    virtual void resetValue(UINT8* address) const;
    virtual UINT8 getValue(UINT8* address) const;

private:
    boost::shared_ptr<AlignedMemoryAllocator> allocator;
    UINT64 size;
    UINT64 alignment;
    UINT8* memory = nullptr;
};

class AlignedMemoryBufferFactory : boost::noncopyable {
public:
    virtual ~AlignedMemoryBufferFactory() {}
    virtual boost::shared_ptr<AlignedMemoryBuffer> create(UINT64 size, UINT64 alignment) const;
};

}  // namespace cpu
