// A run of bytes with a length, as every register value, packet and record travels.
#pragma once

#include <boost/noncopyable.hpp>

#include <cstddef>
#include <string>

#include "foundation/Types.h"

class ByteBuffer : boost::noncopyable {
public:
    typedef UINT8 value_type;

    virtual ~ByteBuffer() {}
    virtual void fillAll(UINT8 value) = 0;
    virtual void clearAll() = 0;
    virtual UINT8* getArray() = 0;
    virtual const UINT8* getArray() const = 0;
    /// Throws std::out_of_range.
    virtual UINT8& operator[](std::size_t index) = 0;
    virtual const UINT8& operator[](std::size_t index) const = 0;
    virtual bool operator==(ByteBuffer& other) const = 0;
    virtual bool operator!=(ByteBuffer& other) const = 0;
    virtual std::size_t size() const = 0;
    virtual bool empty() const = 0;
    virtual UINT8* begin() = 0;
    virtual const UINT8* begin() const = 0;
    virtual UINT8* end() = 0;
    virtual const UINT8* end() const = 0;
};

/// What both kinds share: the storage is NULL if and only if the length is 0, tested at every call.
class ByteBufferSharedImpl : public ByteBuffer {
public:
    void fillAll(UINT8 value) override;
    void clearAll() override;
    UINT8* getArray() override;
    const UINT8* getArray() const override;
    UINT8& operator[](std::size_t index) override;
    const UINT8& operator[](std::size_t index) const override;
    bool operator==(ByteBuffer& other) const override;
    bool operator!=(ByteBuffer& other) const override;
    std::size_t size() const override;
    bool empty() const override;
    UINT8* begin() override;
    const UINT8* begin() const override;
    UINT8* end() override;
    const UINT8* end() const override;

protected:
    ByteBufferSharedImpl() = default;
    virtual void setup(UINT8* buffer, std::size_t length, const std::string& context);
    virtual void checkIndex(std::size_t index) const;
    virtual void checkInvariants(const std::string& context) const;

    UINT8* buffer = nullptr;
    std::size_t length = 0;
    UINT8* bufferEnd = nullptr;
};

/// Owns its bytes.
class OwningByteBuffer : public ByteBufferSharedImpl {
public:
    explicit OwningByteBuffer(std::size_t len, UINT8 defaultValue = 0);
    ~OwningByteBuffer() override;
};

/// Lays a buffer over bytes that belong to somebody else and must outlive it.
class WrappingByteBuffer : public ByteBufferSharedImpl {
public:
    WrappingByteBuffer(UINT8* pointer, std::size_t length);

    /// `T` is a plain type whose bytes in memory are the record's bytes.
    template <typename T>
    explicit WrappingByteBuffer(T& object) {
        setup(reinterpret_cast<UINT8*>(&object), sizeof(T), "WrappingByteBuffer object wrapping constructor");
    }
};
