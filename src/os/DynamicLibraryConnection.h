// A shared library that stays loaded as long as the connection lives.
#pragma once

#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include <string>

/// What can't be loaded or found is an err::OperatingSystemError with the loader's text.
class DynamicLibraryConnection : boost::noncopyable {
public:
    virtual ~DynamicLibraryConnection() {}
    virtual void* getFunctionAddress(const std::string& functionName) = 0;
};

typedef boost::shared_ptr<DynamicLibraryConnection> DynamicLibraryConnectionPtr;

class UnixLikeDynamicLibraryConnection : public DynamicLibraryConnection {
public:
    explicit UnixLikeDynamicLibraryConnection(const std::string& libraryName);
    ~UnixLikeDynamicLibraryConnection() override;
    void* getFunctionAddress(const std::string& functionName) override;

private:
    void* handle;
};

class DynamicLibraryConnectionFactory : boost::noncopyable {
public:
    virtual ~DynamicLibraryConnectionFactory() {}
    /// A bare file name is searched along the loader's usual paths.
    virtual DynamicLibraryConnectionPtr createDynamicLibraryConnection(const std::string& libraryName);
};
