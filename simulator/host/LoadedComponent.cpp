#include "LoadedComponent.h"

#include <dlfcn.h>

#include <stdexcept>

namespace {

template <typename Function>
void load(void* library, const char* name, Function& function) {
    function = reinterpret_cast<Function>(dlsym(library, name));
    if (!function) throw std::runtime_error(std::string("The library has no function ") + name);
}

}  // namespace

std::string makeAttribute(const std::string& name, const std::string& value) {
    std::string escaped;
    for (const char character : value) {
        if (character == '&')
            escaped += "&amp;";
        else if (character == '<')
            escaped += "&lt;";
        else if (character == '"')
            escaped += "&quot;";
        else
            escaped += character;
    }
    return " " + name + "=\"" + escaped + "\"";
}

std::filesystem::path LoadedComponent::builtLibrary() {
    return std::filesystem::read_symlink("/proc/self/exe").parent_path() / "run/cpu.so";
}

LoadedComponent::LoadedComponent(const std::string& path) {
    void* const library = dlopen(path.c_str(), RTLD_NOW);
    if (!library) throw std::runtime_error(dlerror());
    load(library, "InitializeTCTranslator", InitializeTCTranslator);
    load(library, "Initialize", Initialize);
    load(library, "Uninitialize", Uninitialize);
    load(library, "IsInitialized", IsInitialized);
    load(library, "ExecuteXMLCommand", ExecuteXMLCommand);
    load(library, "SetCallback", SetCallback);
    load(library, "FreeLastExecuteXMLCommandResult", FreeLastExecuteXMLCommandResult);
    load(library, "FreeLastSetCallbackResult", FreeLastSetCallbackResult);
}

std::string LoadedComponent::execute(const std::string& xml) const {
    const std::string reply = ExecuteXMLCommand(xml.c_str());
    FreeLastExecuteXMLCommandResult();
    return reply;
}
