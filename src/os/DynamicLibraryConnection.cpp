#include "os/DynamicLibraryConnection.h"

#include <dlfcn.h>

#include <boost/make_shared.hpp>

#include "events/Errors.h"

namespace {

[[noreturn]] void throwLoaderError(const char* caller) {
    const char* const text = ::dlerror();
    throw err::OperatingSystemError(caller, text ? text : "An unknown dynamic linking error has occured");
}

}  // namespace

UnixLikeDynamicLibraryConnection::UnixLikeDynamicLibraryConnection(const std::string& libraryName) {
    ::dlerror();
    handle = ::dlopen(libraryName.c_str(), RTLD_LAZY);
    if (!handle)
        throwLoaderError("UnixLikeDynamicLibraryConnection::UnixLikeDynamicLibraryConnection(const string&)");
}

UnixLikeDynamicLibraryConnection::~UnixLikeDynamicLibraryConnection() {
    ::dlclose(handle);
}

void* UnixLikeDynamicLibraryConnection::getFunctionAddress(const std::string& functionName) {
    ::dlerror();
    void* const address = ::dlsym(handle, functionName.c_str());
    if (!address)
        throwLoaderError("virtual void* UnixLikeDynamicLibraryConnection::getFunctionAddress(const string&)");
    return address;
}

DynamicLibraryConnectionPtr DynamicLibraryConnectionFactory::createDynamicLibraryConnection(
    const std::string& libraryName) {
    return boost::make_shared<UnixLikeDynamicLibraryConnection>(libraryName);
}
