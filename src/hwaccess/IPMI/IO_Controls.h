// The two controls of the kernel's IPMI device: send a request, fetch an answer.
#pragma once

#include "os/IO_ConnectionOperations.h"

class IO_Control : boost::noncopyable {
public:
    virtual ~IO_Control() {}
    virtual void execute() = 0;
};

typedef boost::shared_ptr<IO_Control> IO_ControlPtr;

namespace IPMI {

/// Both keep references. Throws err::SoftwareAssertionError for an empty block.
class UnixLikeSendCommandIO_Control : public IO_Control {
public:
    UnixLikeSendCommandIO_Control(IO_Connection& connection, const ByteBuffer& sendRequest);
    void execute() override;

private:
    IO_Connection& connection;
    const ByteBuffer& sendRequest;
};

class UnixLikeReceiveMsgIO_Control : public IO_Control {
public:
    UnixLikeReceiveMsgIO_Control(IO_Connection& connection, ByteBuffer& receiveBlock);
    void execute() override;

private:
    IO_Connection& connection;
    ByteBuffer& receiveBlock;
};

class UnixLikeIO_ControlFactory : boost::noncopyable {
public:
    virtual ~UnixLikeIO_ControlFactory() {}
    virtual IO_ControlPtr createSendCommandIO_Control(IO_Connection& connection,
                                                      const ByteBuffer& sendRequest);
    virtual IO_ControlPtr createReceiveMsgIO_Control(IO_Connection& connection, ByteBuffer& receiveBlock);
};

typedef boost::shared_ptr<UnixLikeIO_ControlFactory> UnixLikeIO_ControlFactoryPtr;

}  // namespace IPMI
