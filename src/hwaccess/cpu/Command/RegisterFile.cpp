/*
 * Opens the device file anew for each transfer and compares the number of bytes moved with the
 * size of the buffer, so the caller's buffer decides how wide a register is.
 */
#include "hwaccess/cpu/Command/RegisterFile.h"

#include <stdexcept>

#include "foundation/Utility.h"

namespace cpu {

RegisterFile::RegisterFile(IO_ConnectionOperations& operations, const std::string& path)
    : operations(operations), path(path) {
    open();
}

void RegisterFile::read(UINT32 registerNumber, ByteBuffer& buffer) {
    // A short read may already have changed the buffer when this throws, so the caller mustn't use
    // its content after an exception.
    checkCount(registerNumber, "read", open()->read(registerNumber, buffer), buffer.size());
}

void RegisterFile::write(UINT32 registerNumber, const ByteBuffer& buffer) {
    checkCount(registerNumber, "written", open()->write(registerNumber, buffer), buffer.size());
}

IO_ConnectionPtr RegisterFile::open() const {
    return operations.createIO_Connection(path, IO_Connection::NON_BLOCKING);
}

void RegisterFile::checkCount(UINT32 registerNumber, const char* action, std::size_t count,
                              std::size_t expected) const {
    if (count == expected) return;
    throw std::runtime_error(Utility::formatText("Register 0x%X of %s: %d of %d bytes %s", registerNumber,
                                                 path, count, expected, action));
}

}  // namespace cpu
