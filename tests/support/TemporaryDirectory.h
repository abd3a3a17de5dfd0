// A directory of a test's own, removed with all it holds when the object goes.
#pragma once

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <stdexcept>
#include <string>

class TemporaryDirectory {
public:
    TemporaryDirectory() {
        std::string pattern = (std::filesystem::temp_directory_path() / "cpu-test-XXXXXX").string();
        if (!::mkdtemp(pattern.data())) throw std::runtime_error("no temporary directory");
        path = pattern;
    }
    TemporaryDirectory(const TemporaryDirectory&) = delete;
    ~TemporaryDirectory() {
        std::error_code ignored;
        std::filesystem::remove_all(path, ignored);
    }
    /// The path of an entry, which needn't exist.
    std::string operator/(const std::string& name) const { return path + "/" + name; }
    const std::string& getPath() const { return path; }

    /// Writes a file, making the directories on the way, and gives its path.
    std::string write(const std::string& name, const std::string& contents) const {
        const std::filesystem::path file = *this / name;
        std::filesystem::create_directories(file.parent_path());
        std::ofstream(file, std::ios_base::binary) << contents;
        return file.string();
    }

private:
    std::string path;
};
