// The client library of the management processor's channel interface, opened when it is first needed.
//
// The library comes with the server. Every call is repeated until its status is 0 (success), with a pause
// after each; the last status is the answer.
#pragma once

#include <boost/scoped_ptr.hpp>

#include <string>

#include "foundation/ByteBuffer.h"
#include "os/DynamicLibraryConnection.h"
#include "os/OwningProcess.h"
#include "os/TimeOperations.h"

namespace Tavo {

/// Throws err::OperatingSystemError when the library, or a function in it, is missing. Wait times are
/// milliseconds; 0 leaves the wait to the library.
class ChannelInterfaceConnection : boost::noncopyable {
public:
    ChannelInterfaceConnection();
    ChannelInterfaceConnection(const boost::shared_ptr<DynamicLibraryConnectionFactory>& libraryFactory,
                               const TimeOperationsPtr& timeOperations);
    virtual ~ChannelInterfaceConnection();

    virtual std::string getLibraryName() const;
    virtual int initialize();
    /// Whoever creates a channel closes it. In a forked child, which has a copy, `close` does nothing.
    virtual int create(void*& channel, long sendPackets, long sendPacketSize, long receivePackets,
                       long receivePacketSize, int option, long waitTime);
    virtual int close(void* channel);
    virtual long send(void* channel, ByteBuffer& packet, long length, int& status, long waitTime);
    virtual long recv(void* channel, ByteBuffer& packet, long capacity, int& status, long waitTime);

private:
    class Implementation;
    typedef int TransferFunction(void* channel, UINT8* packet, long length, int* status, long* waitTime);

    /// Opens the library and calls until the status is 0.
    template <typename Call>
    void callRepeatedly(int& status, const Call& call);
    long transfer(TransferFunction* Implementation::*function, void* channel, ByteBuffer& packet, long length,
                  int& status, long waitTime);

    boost::scoped_ptr<Implementation> implementation;
    OwningProcess creator;  // of the last channel
    TimeOperationsPtr timeOperations;
};

typedef boost::shared_ptr<ChannelInterfaceConnection> ChannelInterfaceConnectionPtr;

}  // namespace Tavo
