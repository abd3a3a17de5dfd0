// What a register command has read; nobody sees it before a read has succeeded.
#pragma once

#include "events/Errors.h"
#include "foundation/ByteBuffer.h"

namespace cpu {

/// `Record` is a bit-field record of the register's width, laid over its little-endian bytes.
template <typename Record>
class RegisterImage {
public:
    /// A failing read leaves the earlier image as it was.
    template <typename Transport>
    const Record& read(Transport& transport, UINT32 registerNumber) {
        Record fresh = Record();
        WrappingByteBuffer buffer(fresh);
        transport.executeRead(registerNumber, buffer);
        record = fresh;
        valid = true;
        return record;
    }
    void invalidate() { valid = false; }

    /// `accessor` is the signature of the caller's accessor, named by the error.
    const Record& get(const char* accessor) const {
        if (!valid) throw err::SoftwareAssertionError(accessor, "no valid data available");
        return record;
    }

private:
    Record record = Record();
    bool valid = false;
};

}  // namespace cpu
