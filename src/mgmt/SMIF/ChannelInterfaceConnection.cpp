#include "mgmt/SMIF/ChannelInterfaceConnection.h"

#include <boost/make_shared.hpp>

namespace Tavo {

namespace {

constexpr const char* LIBRARY_NAME = "libzorviksrv-x64-1.so";
constexpr unsigned int MAXIMUM_ATTEMPTS = 10;
constexpr unsigned int RETRY_DELAY = 100;
constexpr int NOT_CALLED = 41;

}  // namespace

class ChannelInterfaceConnection::Implementation {
public:
    explicit Implementation(const boost::shared_ptr<DynamicLibraryConnectionFactory>& factory)
        : factory(factory) {}

    void open() {
        if (!library) library = factory->createDynamicLibraryConnection(LIBRARY_NAME);
        find(initialize, "TrxCiInitialize");
        find(create, "TrxCiCreate");
        find(send, "TrxCiSend");
        find(recv, "TrxCiRecv");
        find(close, "TrxCiClose");
    }

    int (*initialize)(void*) = nullptr;
    int (*create)(void*, void**, long, long, long, long, int, long*) = nullptr;
    TransferFunction* send = nullptr;
    TransferFunction* recv = nullptr;
    int (*close)(void*) = nullptr;

private:
    template <typename Function>
    void find(Function*& function, const char* name) {
        function = reinterpret_cast<Function*>(library->getFunctionAddress(name));
    }

    boost::shared_ptr<DynamicLibraryConnectionFactory> factory;
    DynamicLibraryConnectionPtr library;
};

ChannelInterfaceConnection::ChannelInterfaceConnection()
    : ChannelInterfaceConnection(boost::make_shared<DynamicLibraryConnectionFactory>(),
                                 boost::make_shared<CommonTimeOperations>()) {}

ChannelInterfaceConnection::ChannelInterfaceConnection(
    const boost::shared_ptr<DynamicLibraryConnectionFactory>& libraryFactory,
    const TimeOperationsPtr& timeOperations)
    : implementation(new Implementation(libraryFactory)), timeOperations(timeOperations) {}

ChannelInterfaceConnection::~ChannelInterfaceConnection() {}

std::string ChannelInterfaceConnection::getLibraryName() const {
    return LIBRARY_NAME;
}

template <typename Call>
void ChannelInterfaceConnection::callRepeatedly(int& status, const Call& call) {
    status = NOT_CALLED;
    implementation->open();
    for (unsigned int attempt = 0; attempt < MAXIMUM_ATTEMPTS && status != 0; ++attempt) {
        call();
        timeOperations->sleepMilliseconds(RETRY_DELAY);
    }
}

int ChannelInterfaceConnection::initialize() {
    int status;
    callRepeatedly(status, [&] { status = implementation->initialize(nullptr); });
    return status;
}

int ChannelInterfaceConnection::create(void*& channel, long sendPackets, long sendPacketSize,
                                       long receivePackets, long receivePacketSize, int option,
                                       long waitTime) {
    int status;
    long* const wait = waitTime ? &waitTime : nullptr;
    creator = OwningProcess();
    callRepeatedly(status, [&] {
        status = implementation->create(nullptr, &channel, sendPackets, sendPacketSize, receivePackets,
                                        receivePacketSize, option, wait);
    });
    return status;
}

int ChannelInterfaceConnection::close(void* channel) {
    if (!creator.isThisOne()) return 0;
    int status;
    callRepeatedly(status, [&] { status = implementation->close(channel); });
    return status;
}

long ChannelInterfaceConnection::send(void* channel, ByteBuffer& packet, long length, int& status,
                                      long waitTime) {
    return transfer(&Implementation::send, channel, packet, length, status, waitTime);
}

long ChannelInterfaceConnection::recv(void* channel, ByteBuffer& packet, long capacity, int& status,
                                      long waitTime) {
    return transfer(&Implementation::recv, channel, packet, capacity, status, waitTime);
}

long ChannelInterfaceConnection::transfer(TransferFunction* Implementation::*function, void* channel,
                                          ByteBuffer& packet, long length, int& status, long waitTime) {
    long result = 0;
    long* const wait = waitTime ? &waitTime : nullptr;
    callRepeatedly(status, [&] {
        result = ((*implementation).*function)(channel, packet.getArray(), length, &status, wait);
    });
    return result;
}

}  // namespace Tavo
