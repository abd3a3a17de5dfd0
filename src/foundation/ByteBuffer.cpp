/*
 * Implements the checks and accessors that owning and wrapping buffers have in common, and the way
 * each kind gets its storage. Both constructors go through setup, which records the start, length
 * and end together and tests the invariant. Later calls test it again before they touch the bytes,
 * so a damaged buffer shows up as an exception that names the method. The kinds differ in
 * ownership: OwningByteBuffer allocates and deletes, WrappingByteBuffer leaves its bytes to their
 * owner.
 */
#include "foundation/ByteBuffer.h"

#include <algorithm>
#include <cstdint>
#include <stdexcept>

#include "foundation/Utility.h"

// The one place that sets the three fields, which must change together because bufferEnd is
// derived from the other two. It doesn't release earlier storage, so it is meant for construction.
void ByteBufferSharedImpl::setup(UINT8* newBuffer, std::size_t newLength, const std::string& context) {
    buffer = newBuffer;
    length = newLength;
    bufferEnd = buffer + length;
    checkInvariants(context);
}

// Throws std::range_error with the caller's context in front, so the message tells which operation
// met the bad state.
void ByteBufferSharedImpl::checkInvariants(const std::string& context) const {
    // Both tests must agree: null with 0 and non-null with 8 pass, while null with 8 or non-null
    // with 0 go on to the throw.
    if ((buffer == nullptr) == (length == 0)) return;
    const std::string detail =
        length == 0
            ? "length is 0 but buffer is " + Utility::hexify(reinterpret_cast<std::uintptr_t>(buffer), true)
            : "buffer is NULL but length is " + std::to_string(length);
    throw std::range_error(
        context + ": invariant \"buffer == NULL if and only if length == 0\" has been violated: " + detail +
        "!");
}

// Valid indexes run from 0 to length - 1: with length 4, index 3 passes and index 4 throws. Length
// 0 has a message of its own, since no index could be right.
void ByteBufferSharedImpl::checkIndex(std::size_t index) const {
    checkInvariants("ByteBufferSharedImpl::checkIndex");
    if (length == 0) throw std::out_of_range("A ByteBuffer of length 0 has no elements to access!");
    if (index >= length)
        throw std::out_of_range("ByteBufferSharedImpl: index (" + std::to_string(index) +
                                ") must be smaller than length (" + std::to_string(length) + ")");
}

// An empty buffer has null for both ends, an empty range, so nothing is written.
void ByteBufferSharedImpl::fillAll(UINT8 value) {
    checkInvariants("ByteBufferSharedImpl::fillAll");
    std::fill(buffer, bufferEnd, value);
}

void ByteBufferSharedImpl::clearAll() {
    checkInvariants("ByteBufferSharedImpl::clearAll");
    fillAll(0);
}

UINT8* ByteBufferSharedImpl::getArray() {
    checkInvariants("ByteBufferSharedImpl::getArray");
    return buffer;
}

const UINT8* ByteBufferSharedImpl::getArray() const {
    checkInvariants("ByteBufferSharedImpl::getArray (const)");
    return buffer;
}

// Tests the invariant here and again in checkIndex, and builds the context strings each time. A
// loop over many bytes costs less through begin() and end(), which aren't checked for each
// element.
UINT8& ByteBufferSharedImpl::operator[](std::size_t index) {
    checkInvariants("ByteBufferSharedImpl::operator[]");
    checkIndex(index);
    return buffer[index];
}

const UINT8& ByteBufferSharedImpl::operator[](std::size_t index) const {
    checkInvariants("ByteBufferSharedImpl::operator[] (const)");
    checkIndex(index);
    return buffer[index];
}

// The sizes are compared first because std::equal takes no end for the other buffer and would read
// past it if that were shorter. Two empty buffers are equal.
bool ByteBufferSharedImpl::operator==(ByteBuffer& other) const {
    checkInvariants("ByteBufferSharedImpl::operator== (const)");
    return size() == other.size() && std::equal(begin(), end(), other.begin());
}

bool ByteBufferSharedImpl::operator!=(ByteBuffer& other) const {
    checkInvariants("ByteBufferSharedImpl::operator!= (const)");
    return !operator==(other);
}

std::size_t ByteBufferSharedImpl::size() const {
    checkInvariants("ByteBufferSharedImpl::size");
    return length;
}

bool ByteBufferSharedImpl::empty() const {
    checkInvariants("ByteBufferSharedImpl::empty");
    return length == 0;
}

UINT8* ByteBufferSharedImpl::begin() {
    checkInvariants("ByteBufferSharedImpl::begin");
    return buffer;
}

const UINT8* ByteBufferSharedImpl::begin() const {
    checkInvariants("ByteBufferSharedImpl::begin (const)");
    return buffer;
}

UINT8* ByteBufferSharedImpl::end() {
    checkInvariants("ByteBufferSharedImpl::end");
    return bufferEnd;
}

const UINT8* ByteBufferSharedImpl::end() const {
    checkInvariants("ByteBufferSharedImpl::end (const)");
    return bufferEnd;
}

// A length of 0 must not allocate, because new UINT8[0] gives a non-null pointer and would break
// the invariant.
OwningByteBuffer::OwningByteBuffer(std::size_t len, UINT8 defaultValue) {
    setup(len == 0 ? nullptr : new UINT8[len], len,
          "OwningByteBuffer constructor, with len = " + std::to_string(len) +
              " and defaultValue = " + std::to_string(defaultValue));
    // The array comes uninitialized from new, so this gives the bytes their first defined value.
    std::fill(buffer, bufferEnd, defaultValue);
}

// An empty buffer holds null here, which delete[] accepts.
OwningByteBuffer::~OwningByteBuffer() {
    delete[] buffer;
}

// Bad arguments are refused before setup, so the caller gets std::invalid_argument rather than the
// std::range_error of a broken invariant. There is no destructor to free the bytes, as they belong
// to the caller.
WrappingByteBuffer::WrappingByteBuffer(UINT8* pointer, std::size_t length) {
    if (!pointer && length != 0)
        throw std::invalid_argument("WrappingByteBuffer: if the pointer is NULL, the length must be zero!");
    if (pointer && length == 0)
        throw std::invalid_argument("WrappingByteBuffer: if the length is zero, the pointer must be NULL!");
    setup(pointer, length, "WrappingByteBuffer pointer/length constructor");
}
