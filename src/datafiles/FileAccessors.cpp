#include "datafiles/FileAccessors.h"

#include <cerrno>
#include <cstring>
#include <fstream>
#include <stdexcept>

#include "foundation/Errors.h"

namespace {

constexpr std::size_t BLOCK_SIZE = 64 * 1024;

template <typename Stream>
void open(Stream& stream, const char* caller, const std::string& filename, std::ios_base::openmode mode,
          BinaryFileAccessor::BufferMode bufferMode, err::FileOpenDirection direction) {
    if (bufferMode == BinaryFileAccessor::UNBUFFERED) stream.rdbuf()->pubsetbuf(nullptr, 0);
    stream.open(filename, mode | std::ios_base::binary);
    if (!stream) throw err::FileOpenError(caller, std::strerror(errno), filename, direction);
}

template <typename Contents>
void writeFile(const char* caller, const std::string& filename, const Contents& contents,
               BinaryFileAccessor::BufferMode bufferMode) {
    std::ofstream file;
    open(file, caller, filename, std::ios_base::out | std::ios_base::trunc, bufferMode, err::WRITE);
    file.write(reinterpret_cast<const char*>(contents.data()), static_cast<std::streamsize>(contents.size()));
    // A full disk shows here at the earliest.
    file.close();
    if (!file) throw err::FileError(caller, std::strerror(errno), filename);
}

/// Reads to the end: the sizes that /sys and /proc tell are wrong.
template <typename Contents>
Contents readFile(const char* caller, const std::string& filename,
                  BinaryFileAccessor::BufferMode bufferMode) {
    std::ifstream file;
    open(file, caller, filename, std::ios_base::in, bufferMode, err::READ);
    Contents contents;
    std::size_t length = 0;
    while (file) {
        contents.resize(length + BLOCK_SIZE);
        file.read(reinterpret_cast<char*>(contents.data()) + length, BLOCK_SIZE);
        length += static_cast<std::size_t>(file.gcount());
    }
    if (file.bad()) throw err::FileError(caller, std::strerror(errno), filename);
    contents.resize(length);
    return contents;
}

}  // namespace

void TextFileAccessor::writeContents(const std::string& text) {
    writeFile("virtual void TextFileAccessor::writeContents(const string&)", filename, text,
              BinaryFileAccessor::BUFFERED);
}

std::string TextFileAccessor::readContents() const {
    return readFile<std::string>("virtual std::__cxx11::string TextFileAccessor::readContents() const",
                                 filename, BinaryFileAccessor::BUFFERED);
}

bool TextFileAccessor::fileExists() const {
    return std::ifstream(filename).good();
}

void BinaryFileAccessor::writeContents(const ByteVector& bytes) {
    writeFile("virtual void BinaryFileAccessor::writeContents(const ByteVector&)", filename, bytes,
              bufferMode);
}

ByteVector BinaryFileAccessor::readContents() const {
    return readFile<ByteVector>("virtual ByteVector BinaryFileAccessor::readContents() const", filename,
                                bufferMode);
}

ByteVector BinaryFileAccessor::readBytes(std::size_t offset, std::size_t numberOfBytes) const {
    if (numberOfBytes == 0)
        throw std::invalid_argument("BinaryFileAccessor::readBytes(): numberOfBytes specified is 0");
    std::ifstream file;
    open(file, "virtual ByteVector BinaryFileAccessor::readBytes(size_t, size_t) const", filename,
         std::ios_base::in, bufferMode, err::READ);
    file.seekg(static_cast<std::streamoff>(offset));
    if (!file) return ByteVector();
    ByteVector bytes(numberOfBytes);
    file.read(reinterpret_cast<char*>(bytes.data()), static_cast<std::streamsize>(numberOfBytes));
    bytes.resize(static_cast<std::size_t>(file.gcount()));
    return bytes;
}

bool BinaryFileAccessor::fileExists() const {
    return std::ifstream(filename, std::ios_base::binary).good();
}
