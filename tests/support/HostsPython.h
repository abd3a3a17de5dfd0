// Python, as a host knows it that runs it: the interpreter of the process, once the component has started it.
#pragma once

#include <dlfcn.h>

struct HostsPython {
    int (*takeLock)() = find<int (*)()>("PyGILState_Ensure");
    void (*releaseLock)(int) = find<void (*)(int)>("PyGILState_Release");
    int (*holdsLock)() = find<int (*)()>("PyGILState_Check");
    int (*run)(const char* script) = find<int (*)(const char*)>("PyRun_SimpleString");
    int (*end)() = find<int (*)()>("Py_FinalizeEx");

private:
    template <typename Function>
    static Function find(const char* name) {
        return reinterpret_cast<Function>(dlsym(RTLD_DEFAULT, name));
    }
};
