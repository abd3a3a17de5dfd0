// A device file in which each register is found at its number.
#pragma once

#include <boost/noncopyable.hpp>

#include "os/IO_ConnectionOperations.h"

namespace cpu {

/// Open only during a transfer: a server can have more processors than a process may have open files. A
/// transfer of fewer bytes than asked for throws std::runtime_error: a cut register is not a value.
class RegisterFile : boost::noncopyable {
public:
    /// Opens the file once, so that a missing one is known before anything begins.
    RegisterFile(IO_ConnectionOperations& operations, const std::string& path);
    void read(UINT32 registerNumber, ByteBuffer& buffer);
    void write(UINT32 registerNumber, const ByteBuffer& buffer);

private:
    IO_ConnectionPtr open() const;
    void checkCount(UINT32 registerNumber, const char* action, std::size_t count, std::size_t expected) const;

    IO_ConnectionOperations& operations;
    const std::string path;
};

}  // namespace cpu
