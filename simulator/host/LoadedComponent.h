// The component as a host sees it: a library, loaded at run time, with eight functions. TestSession.cpp shows
// the commands. To catch `Canceled`, a host links src/events/Canceled.cpp, and neither -static-libgcc nor
// -static-libstdc++: no exception passes between two copies of these libraries.
#pragma once

#include <boost/noncopyable.hpp>

#include <filesystem>
#include <string>

/// For commands and answers: ` name="value"`, the value escaped.
std::string makeAttribute(const std::string& name, const std::string& value);

/// The library stays loaded until the process ends. It reads its data files from the working directory.
class LoadedComponent : boost::noncopyable {
public:
    /// Gets `diagUpdate` (progress), `diagPrompt` (a question) or a tag that only lets it cancel. Returns
    /// null; to a question, `<promptResponse value="..."/>`, a text that stays the host's own.
    typedef char* (*Callback)(char const* xml);

    /// The one that was built together with the running program.
    static std::filesystem::path builtLibrary();

    /// Throws std::runtime_error when the library or one of its functions is missing.
    explicit LoadedComponent(const std::string& path);

    void (*InitializeTCTranslator)(const char* language);
    void (*Initialize)(const char* configXml);
    void (*Uninitialize)(const char* configXmlOrNull);
    bool (*IsInitialized)();
    /// One at a time. Only the callback may send others: `<cancelTest/>` throws `Canceled` there, which must
    /// pass through it. A test still gives its reply; out of `id`, `Canceled` comes to the host again.
    const char* (*ExecuteXMLCommand)(const char* xml);
    /// Several threads call back, one at a time: a lock that the host holds around its command stops them.
    char* (*SetCallback)(Callback callback);
    void (*FreeLastExecuteXMLCommandResult)();
    void (*FreeLastSetCallbackResult)();

    /// Runs a command and releases its reply.
    std::string execute(const std::string& xml) const;
};
