#include "hwaccess/IPMI/IPMI_OperationsFactory.h"

#include <boost/make_shared.hpp>

#include "events/Evt.h"
#include "hwaccess/IPMI/CallConventions.h"

namespace IPMI {

IPMI_OperationsFactory::IPMI_OperationsFactory()
    : IPMI_OperationsFactory(boost::make_shared<TransportFactory>(), boost::make_shared<CommandFactory>(),
                             boost::make_shared<EV_DataInterpreterFactory>()) {}

IPMI_OperationsFactory::IPMI_OperationsFactory(TransportFactoryPtr transportFactory,
                                               CommandFactoryPtr commandFactory,
                                               EV_DataInterpreterFactoryPtr interpreterFactory)
    : transportFactory(transportFactory),
      commandFactory(commandFactory),
      interpreterFactory(interpreterFactory) {
    constexpr char SIGNATURE[] =
        "void IPMI::IPMI_OperationsFactory::Init(IPMI::TransportFactoryPtr, IPMI::CommandFactoryPtr, "
        "IPMI::EV_DataInterpreterFactoryPtr)";
    requireService(transportFactory, SIGNATURE, "TransportFactoryPtr", "IPMI_OperationsFactory ctor");
    requireService(commandFactory, SIGNATURE, "CommandFactoryPtr", "IPMI_OperationsFactory ctor");
    requireService(interpreterFactory, SIGNATURE, "EV_DataInterpreterFactoryPtr",
                   "IPMI_OperationsFactory ctor");
}

boost::shared_ptr<IPMI_Operations> IPMI_OperationsFactory::create() {
    return logCall("IPMI::IPMI_OperationsFactory::create", [&] {
        boost::shared_ptr<IPMI_Operations> operations;
        try {
            operations = boost::make_shared<IPMI_Operations>(
                transportFactory, commandFactory, interpreterFactory,
                boost::make_shared<SensorReadingHelper>(), boost::make_shared<CommonTimeOperations>());
        } catch (const std::exception&) {
            status.append(Evt::ipmiNotFound);
        }
        return operations;
    });
}

}  // namespace IPMI
