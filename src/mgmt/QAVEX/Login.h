#pragma once

#include <string>

namespace Tavo::QAVEX {

/// As whom a script runs on the management processor.
struct Login {
    std::string userName;
    std::string password;
};

/// The login of the shipped data file for scripts of a mode: "read" or "write". Throws an err::FileError that
/// quotes nothing of the file.
Login readLogin(const std::string& mode);

}  // namespace Tavo::QAVEX
