// What the exported functions call.
#pragma once

#include <boost/noncopyable.hpp>

#include <string>

#include "tc/CorvaneTC_Module.h"

class TC_Adapter : boost::noncopyable {
public:
    virtual ~TC_Adapter() {}
    /// The language of all texts. Throws std::invalid_argument for one that the messages file can't hold.
    virtual void initializeTC_Translator(const std::string& language) = 0;
    virtual void initialize(const std::string& configurationXML) = 0;
    virtual void uninitialize(const std::string& configurationXML) = 0;
    virtual bool isInitialized() = 0;
    /// Gives the reply. Only `Canceled` comes out as an exception.
    virtual std::string executeXML_Command(const std::string& xmlCommand) = 0;
    /// Where the reply stays until it is freed.
    virtual const std::string& keepReply(const std::string& reply) = 0;
    /// Frees the newest reply.
    virtual void freeLastExecuteXML_CommandResult() = 0;
    virtual void setCallback(HostCallback callback) = 0;
};
