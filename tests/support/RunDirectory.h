// The run directory that the build stages beside the test programs.
#pragma once

#include <filesystem>
#include <string>

#include "support/TemporaryDirectory.h"

/// The path of a shipped file, given the name by which the component reads it.
inline std::string getShippedFile(const std::string& name) {
    return std::filesystem::read_symlink("/proc/self/exe").parent_path() / "run" / name;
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
