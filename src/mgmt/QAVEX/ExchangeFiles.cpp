/*
 * Passes a script to quilbo, and the reply back, through files with fixed names in the working
 * directory. The constructor clears away an old reply and lays out fresh files, getCommandLine()
 * names them to the tool, and readReply() has its place after the tool has run. Because the names
 * are fixed, two exchanges in one directory must not overlap; QAVEX_Transport::execute holds a
 * lock meanwhile.
 */
#include "mgmt/QAVEX/ExchangeFiles.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>

#include "events/Errors.h"
#include "files/FileAccessors.h"

namespace Tavo::QAVEX {
namespace {

const char SCRIPT[] = "QAVEX_Transport.in.xml";
const char REPLY[] = "QAVEX_Transport.out.xml";
const char OUTPUT[] = "quilbo.stdout";
const char ERRORS[] = "quilbo.stderr";

/// What can't be removed would be taken for the reply of this exchange.
void removeFile(const char* name) {
    if (::unlink(name) != 0 && errno != ENOENT)
        throw err::FileError("Tavo::QAVEX::removeFile(const char*)", std::strerror(errno), name);
}

/// Never writes through a link, or into a file, that somebody else has put there.
void createFile(const char* name, const std::string& contents) {
    const char* const signature = "Tavo::QAVEX::createFile(const char*, const string&)";
    removeFile(name);
    // With O_EXCL the call fails if the name has come back since the removal, even as a dangling
    // link.
    const int descriptor = ::open(name, O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0600);
    if (descriptor < 0) throw err::FileOpenError(signature, std::strerror(errno), name, err::WRITE);
    const ssize_t written = ::write(descriptor, contents.data(), contents.size());
    ::close(descriptor);
    // A failed write returns -1, which differs from the size as well; the cast keeps the
    // comparison signed.
    if (written != static_cast<ssize_t>(contents.size())) {
        ::unlink(name);
        throw err::FileError(signature, "The file can't be written whole.", name);
    }
}

std::string readOwnFile(const char* name) {
    struct stat file;
    const bool exists = ::lstat(name, &file) == 0;
    // lstat doesn't follow links, so a link is no regular file here and is refused. Files of root
    // are accepted beside the user's own.
    if (exists && (!S_ISREG(file.st_mode) || (file.st_uid != ::geteuid() && file.st_uid != 0)))
        throw err::FileOpenError("Tavo::QAVEX::readOwnFile(const char*)",
                                 "The file belongs to somebody else.", name, err::READ);
    return TextFileAccessor(name).readContents();
}

}  // namespace

ExchangeFiles::ExchangeFiles(const std::string& script) {
    removeFile(REPLY);
    createFile(OUTPUT, "");
    createFile(ERRORS, "");
    // Comes last: the destructor doesn't run when a constructor throws, so a failure in an earlier
    // step must not find the password on the disk already.
    createFile(SCRIPT, script);
}

// The files with quilbo's output and errors stay behind until the next exchange replaces them.
ExchangeFiles::~ExchangeFiles() {
    ::unlink(SCRIPT);
    ::unlink(REPLY);
}

std::string ExchangeFiles::getCommandLine() const {
    return std::string("quilbo -f ") + SCRIPT + " -l " + REPLY + " 1>" + OUTPUT + " 2>" + ERRORS;
}

std::string ExchangeFiles::readReply() const {
    return readOwnFile(REPLY);
}

}  // namespace Tavo::QAVEX
