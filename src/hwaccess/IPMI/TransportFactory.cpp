#include "hwaccess/IPMI/TransportFactory.h"

#include <boost/make_shared.hpp>

#include "events/Evt.h"
#include "events/Msg.h"
#include "hwaccess/IPMI/CallConventions.h"
#include "hwaccess/IPMI/UnixLikeTransports.h"

namespace IPMI {

namespace {

std::string describe(const TransportPtr& transport) {
    return std::string(" : transportPtr=<") + (transport ? "NOT " : "") + "NULL>";
}

}  // namespace

TransportFactory::TransportFactory()
    : TransportFactory(boost::make_shared<IO_ConnectionOperationsFactory>(),
                       boost::make_shared<CommandFactory>()) {}

TransportFactory::TransportFactory(
    boost::shared_ptr<IO_ConnectionOperationsFactory> connectionOperationsFactory,
    CommandFactoryPtr commandFactory)
    : connectionOperationsFactory(connectionOperationsFactory), commandFactory(commandFactory) {
    constexpr char SIGNATURE[] =
        "void IPMI::TransportFactory::Init(IO_ConnectionOperationsFactoryPtr, IPMI::CommandFactoryPtr)";
    requireService(connectionOperationsFactory, SIGNATURE, "IO_ConnectionOperationsFactory",
                   "TransportFactory::ctor");
    requireService(commandFactory, SIGNATURE, "commandFactoryPtr", "TransportFactory::ctor");
    status.append(Evt::ipmiNotFound);
}

IO_ConnectionOperations& TransportFactory::getConnectionOperations() {
    if (!connectionOperations) connectionOperations = connectionOperationsFactory->create();
    return *connectionOperations;
}

TransportPtr TransportFactory::create() {
    TransportPtr transport;
    const std::set<std::string> paths =
        getConnectionOperations().getPracticallyPossibleDevicePaths({"/dev/ipmi[0-9]"});
    for (const std::string& path : paths) {
        stringToUse = path;
        dbg::info(0) << "IPMI::TransportFactory::create(): Executing createIPMI( '" << path << "' )"
                     << std::endl;
        try {
            transport = createIPMI(path);
        } catch (const std::exception&) {
            dbg::info(0) << "IPMI::TransportFactory::create(): CreateIPMI( '" << path << "' ) NOT successful"
                         << std::endl;
            continue;
        }
        if (isSupported(transport)) break;
        transport.reset();
    }

    status = EventStatus();
    if (!transport) {
        dbg::info(0) << "IPMI::TransportFactory::create(): Could not execute GetDeviceID Command"
                     << std::endl;
        if (paths.empty())
            dbg::info(0) << "IPMI::TransportFactory::create(): IPMI Path NOT found" << std::endl;
        else
            dbg::info(0) << "IPMI::TransportFactory::create(): IPMI path found (" << stringToUse << ")"
                         << std::endl;
        status.append(Evt::ipmiNotFound + Msg::ipmiDevicePath % (paths.empty() ? "NONE" : stringToUse));
        dbg::info(0) << "TransportFactory::create(): Could not find IPMI device (using regular IPMI and IPMI "
                        "over CHIF)"
                     << std::endl;
    }
    dbg::info(0) << "<<<< IPMI::TransportFactory::create" << describe(transport) << std::endl;
    return transport;
}

TransportPtr TransportFactory::createIPMB(UINT8 sensorOwnerID, UINT8 lun, UINT8 channel) {
    return logCall(
        "IPMI::TransportFactory::createIPMB : sensorOwnerID='" + std::to_string(sensorOwnerID) + "'",
        [&] { return open<IPMB::UnixLikeIPMB_Transport>(stringToUse, sensorOwnerID, lun, channel); });
}

template <typename Kind, typename... Address>
TransportPtr TransportFactory::open(const std::string& path, Address... address) {
    return boost::make_shared<Kind>(
        getConnectionOperations().createIO_Connection(path, IO_Connection::NON_BLOCKING),
        boost::make_shared<UnixLikeIO_ControlFactory>(),
        boost::make_shared<RandomNumberGenerator<UINT8>>(0, 0, 255),
        boost::make_shared<CommonTimeOperations>(), address...);
}

TransportPtr TransportFactory::createIPMI(const std::string& path) {
    dbg::info(0) << ">>>> IPMI::TransportFactory::createIPMI : ipmiPath='" << path << "'" << std::endl;
    return open<UnixLikeIPMI_Transport>(path);
}

bool TransportFactory::isSupported(const TransportPtr& transport) {
    const std::string call = "IPMI::TransportFactory::isSupported";
    dbg::info(0) << ">>>> " << call << describe(transport) << std::endl;
    bool supported = false;
    try {
        const GetDeviceID_CommandPtr command = commandFactory->createGetDeviceID_Command(transport);
        command->execute();
        command->isDeviceSDR_Supported();  // throws unless the answer is good
        supported = true;
    } catch (const std::runtime_error& error) {
        dbg::info(0) << "TransportFactory::isSupported(): GetDeviceID Command NOT successful" << std::endl
                     << error.what() << std::endl;
    } catch (const std::exception& error) {
        dbg::info(0) << "IPMI Transport exception  " << error.what() << std::endl;
    }
    dbg::info(0) << "<<<< " << call << " : supported=" << supported << std::endl;
    return supported;
}

}  // namespace IPMI
