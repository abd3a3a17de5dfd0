#include "files/FileAccessors.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <stdexcept>

#include "events/Errors.h"
#include "foundation/OnScopeExit.h"

namespace {

constexpr std::size_t BLOCK_SIZE = 64 * 1024;

template <typename Stream>
void open(Stream& stream, const char* caller, const std::string& filename, std::ios_base::openmode mode,
          BinaryFileAccessor::BufferMode bufferMode, err::FileOpenDirection direction) {
    if (bufferMode == BinaryFileAccessor::UNBUFFERED) stream.rdbuf()->pubsetbuf(nullptr, 0);
    stream.open(filename, mode | std::ios_base::binary);
    if (!stream) throw err::FileOpenError(caller, std::strerror(errno), filename, direction);
}

/// The path behind a file's links. The system follows them: in a shared folder it refuses those that other
/// users have put there. A link stays a link where no path leads to its file, such as a pipe.
std::string followLinks(const std::string& filename) {
    const int descriptor = ::open(filename.c_str(), O_PATH | O_CLOEXEC);
    if (descriptor < 0) return filename;
    const OnScopeExit closing([&] { ::close(descriptor); });
    const std::string opened = "/proc/self/fd/" + std::to_string(descriptor);
    std::error_code error;
    const std::string path = std::filesystem::read_symlink(opened, error);
    return std::filesystem::equivalent(opened, path, error) ? path : filename;
}

/// Makes an empty file with the mode and the owner of another, beside it. Gives its path, or nothing where
/// the other can only be written in place: a device, a file in /sys, one in a folder that isn't ours, one
/// with further hard links, which would keep the old contents. So is an empty file: whoever has made it may
/// read it through a descriptor that is open already.
std::string createBeside(const std::string& filename) {
    struct stat file;
    const bool exists = ::lstat(filename.c_str(), &file) == 0;
    if (exists && (!S_ISREG(file.st_mode) || file.st_nlink > 1 || file.st_size == 0)) return "";
    // Only by opening it we learn whether we may write it.
    if (exists && !std::ofstream(filename, std::ios_base::app)) return "";
    const mode_t mode = exists ? file.st_mode & 07777 : 0666;

    const std::string beside = filename + "." + std::to_string(::gettid());
    const int descriptor = ::open(beside.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, mode);
    if (descriptor < 0) return "";
    const bool isAlike =
        !exists || (::fchown(descriptor, file.st_uid, file.st_gid) == 0 && ::fchmod(descriptor, mode) == 0);
    ::close(descriptor);
    if (isAlike) return beside;
    ::unlink(beside.c_str());
    return "";
}

/// Whoever reads the file meanwhile finds all of the old contents or all of the new.
template <typename Contents>
void writeFile(const char* caller, const std::string& filename, const Contents& contents,
               BinaryFileAccessor::BufferMode bufferMode) {
    const auto write = [&](const std::string& path) {
        std::ofstream file;
        open(file, caller, path, std::ios_base::out | std::ios_base::trunc, bufferMode, err::WRITE);
        file.write(reinterpret_cast<const char*>(contents.data()),
                   static_cast<std::streamsize>(contents.size()));
        // A full disk shows here at the earliest.
        file.close();
        if (!file) throw err::FileError(caller, std::strerror(errno), filename);
    };

    const std::string target = followLinks(filename);
    const std::string beside = createBeside(target);
    if (beside.empty()) return write(filename);
    const OnScopeExit removal([&] { ::unlink(beside.c_str()); });
    write(beside);
    // What is mounted, such as a container's single file, can't be replaced.
    if (std::rename(beside.c_str(), target.c_str()) != 0) write(filename);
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
