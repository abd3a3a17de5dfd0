// What answers a command of the host.
#pragma once

#include <boost/noncopyable.hpp>

#include <string>

/// Takes an XML document that is valid during the call. Returns null or an XML document that stays the
/// host's.
typedef char* (*HostCallback)(char const*);

class CorvaneTC_Module : boost::noncopyable {
public:
    virtual ~CorvaneTC_Module() {}
    /// The whole command text in, the reply text out.
    virtual std::string run(const std::string& xmlCommand) = 0;
    virtual void setCallback(HostCallback callback) = 0;
};
