// The component as a host sees it: a library, loaded at run time, with eight functions.
#pragma once

#include <boost/noncopyable.hpp>

#include <filesystem>
#include <string>

/// For commands and answers: ` name="value"`, the value escaped.
std::string makeAttribute(const std::string& name, const std::string& value);

/// The library stays loaded until the process ends. It reads its data files from the working directory.
class LoadedComponent : boost::noncopyable {
public:
    /// The one that was built together with the running program.
    static std::filesystem::path builtLibrary();

    /// Throws std::runtime_error when the library or one of its functions is missing.
    explicit LoadedComponent(const std::string& path);

    void (*InitializeTCTranslator)(const char* language);
    void (*Initialize)(const char* configXml);
    void (*Uninitialize)(const char* configXmlOrNull);
    bool (*IsInitialized)();
    const char* (*ExecuteXMLCommand)(const char* xml);
    char* (*SetCallback)(char* (*callback)(char const*));
    void (*FreeLastExecuteXMLCommandResult)();
    void (*FreeLastSetCallbackResult)();

    /// Runs a command and releases its reply.
    std::string execute(const std::string& xml) const;
};
