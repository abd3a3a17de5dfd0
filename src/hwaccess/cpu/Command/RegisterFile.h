// A device file in which each register is found at its number.
#pragma once

#include <boost/noncopyable.hpp>

#include "os/IO_ConnectionOperations.h"

namespace cpu {

/// Open from construction to destruction. A transfer of fewer bytes than asked for throws
/// std::runtime_error: a cut register is not a value.
class RegisterFile : boost::noncopyable {
public:
    RegisterFile(IO_ConnectionOperations& operations, const std::string& path);
    void read(UINT32 registerNumber, ByteBuffer& buffer);
    void write(UINT32 registerNumber, const ByteBuffer& buffer);

private:
    void checkCount(UINT32 registerNumber, const char* action, std::size_t count, std::size_t expected) const;

    std::string path;
    IO_ConnectionPtr connection;
};

}  // namespace cpu
