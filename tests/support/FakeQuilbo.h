// A working directory with the logins for scripts, and a quilbo that keeps the script and gives a prepared
// reply.
#pragma once

#include <cstdlib>
#include <filesystem>
#include <string>

#include "files/FileAccessors.h"
#include "support/RunDirectory.h"

/// The process works there, and finds that quilbo first, as long as the object lives.
class FakeQuilbo {
public:
    FakeQuilbo() {
        directory.write("test_components/cpu_ManagementProcessor.xml",
                        R"(<managementprocessor>
                             <login mode="read" user="reader" password="read secret"/>
                             <login mode="write" user="writer" password="write secret"/>
                           </managementprocessor>)");
        // -f script -l reply
        program(R"(cp "$2" script; [ ! -e reply ] || { cp reply "$4"; stat -c %a "$2" "$4" >modes; })");
        std::filesystem::current_path(directory.getPath());
        ::setenv("PATH", (directory.getPath() + ":" + previousPath).c_str(), 1);
    }
    FakeQuilbo(const FakeQuilbo&) = delete;
    ~FakeQuilbo() {
        ::setenv("PATH", previousPath.c_str(), 1);
        std::filesystem::current_path(previousDirectory);
    }

    /// Replaces what quilbo does by other shell commands.
    void program(const std::string& commands) {
        std::filesystem::permissions(directory.write("quilbo", "#!/bin/sh\n" + commands + "\n"),
                                     std::filesystem::perms::owner_all);
    }
    /// Lets the simulated management processor's quilbo answer, which knows the shipped logins.
    void useBuiltProgram() {
        const std::string logins = "test_components/cpu_ManagementProcessor.xml";
        directory.write(logins, TextFileAccessor(getShippedFile(logins)).readContents());
        program("exec " + getBuiltProgram() + " \"$@\"");
    }
    static std::string getBuiltProgram() { return getBuildDirectory() / "management_processor/quilbo"; }
    /// Elements and comments without a root. Before the first one there is no reply file.
    void answer(const std::string& reply) { directory.write("reply", reply); }
    /// The last script.
    std::string getScript() const { return TextFileAccessor(directory / "script").readContents(); }

    const TemporaryDirectory directory;

private:
    const std::filesystem::path previousDirectory = std::filesystem::current_path();
    const std::string previousPath = std::getenv("PATH");
};
