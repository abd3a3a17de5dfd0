// The run directory that the build stages beside the test programs.
#pragma once

#include <filesystem>
#include <string>

#include "support/TemporaryDirectory.h"

/// Programs, libraries and the run directory are built beside the test programs.
inline std::filesystem::path getBuildDirectory() {
    return std::filesystem::read_symlink("/proc/self/exe").parent_path();
}

/// The path of a shipped file, given the name by which the component reads it.
inline std::string getShippedFile(const std::string& name) {
    return getBuildDirectory() / "run" / name;
}

/// A copy of the data files, for whoever changes them or writes there.
struct RunDirectory : TemporaryDirectory {
    RunDirectory() {
        namespace fs = std::filesystem;
        for (const fs::directory_entry& entry : fs::directory_iterator(getShippedFile("")))
            if (entry.path().extension() != ".so")
                fs::copy(entry.path(), *this / entry.path().filename(), fs::copy_options::recursive);
    }
};
