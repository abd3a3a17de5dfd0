// Made once at start-up; opens the way to the management controller whenever somebody needs it.
#pragma once

#include "hwaccess/IPMI/IPMI_Operations.h"

namespace IPMI {

class IPMI_OperationsFactory : boost::noncopyable {
public:
    IPMI_OperationsFactory();
    /// Throws err::SoftwareAssertionError for a null factory.
    IPMI_OperationsFactory(TransportFactoryPtr transportFactory, CommandFactoryPtr commandFactory,
                           EV_DataInterpreterFactoryPtr interpreterFactory);
    virtual ~IPMI_OperationsFactory() {}

    /// Searches the device anew each time. Empty when there is none that answers.
    virtual boost::shared_ptr<IPMI_Operations> create();
    /// A failure for each search in vain; never cleared.
    virtual EventStatus getEventStatus() const { return status; }

private:
    TransportFactoryPtr transportFactory;
    CommandFactoryPtr commandFactory;
    EV_DataInterpreterFactoryPtr interpreterFactory;
    EventStatus status;
};

}  // namespace IPMI
