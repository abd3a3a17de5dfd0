// The run directory that the build stages beside the test programs.
#pragma once

#include <filesystem>
#include <string>

/// The path of a shipped file, given the name by which the component reads it.
inline std::string getShippedFile(const std::string& name) {
    return std::filesystem::read_symlink("/proc/self/exe").parent_path() / "run" / name;
}
