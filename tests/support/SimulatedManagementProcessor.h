// The whole simulated management processor: packets, scripts and the management library, over the real
// transports and from one state, with time that doesn't pass.
#pragma once

#include "datafiles/SysConfFileReader.h"
#include "mgmt/CommandFactory.h"
#include "smbios/SMBIOS_TableOperations.h"
#include "support/BuiltClientLibrary.h"
#include "support/FakePCI_Operations.h"
#include "support/FakeQuilbo.h"
#include "support/FakeSMBIOS_Operations.h"
#include "support/FakeTimeOperations.h"
#include "support/RunDirectory.h"
#include "support/SimulatedLibrary.h"

/// One at a time: it changes the process's environment and working directory. What it made must end before.
class SimulatedManagementProcessor {
public:
    SimulatedManagementProcessor() {
        quilbo.useBuiltProgram();
        ::setenv(simulator::State::VARIABLE, library.folder.getPath().c_str(), 1);
    }
    SimulatedManagementProcessor(const SimulatedManagementProcessor&) = delete;
    ~SimulatedManagementProcessor() { ::unsetenv(simulator::State::VARIABLE); }

    boost::shared_ptr<Tavo::Tavo_Operations> createOperations() const {
        SMBIOS_TableBuilder firmware;
        firmware.add(ServerSystemIdRecord{.serverSystemId = "SERVER00E4"});
        return boost::make_shared<Tavo::Tavo_Operations>(
            commandFactory, boost::make_shared<FakePCI_Operations>(), time, library.openSession(),
            fanSettings,
            boost::make_shared<SysConfFileReader>(
                boost::make_shared<TextFileAccessor>(getShippedFile("sysconf.xml"))),
            boost::make_shared<SMBIOS_TableOperations>(boost::make_shared<FakeSMBIOS_OperationsFactory>(
                boost::make_shared<FakeSMBIOS_Operations>(firmware))),
            false);
    }

    const SimulatedLibrary library;
    const simulator::State& state = library.state;
    FakeQuilbo quilbo;
    const boost::shared_ptr<FakeTimeOperations> time = boost::make_shared<FakeTimeOperations>();
    const boost::shared_ptr<FanPerformanceModeSettings> fanSettings =
        boost::make_shared<FanPerformanceModeSettings>();
    const Tavo::CommandFactoryPtr commandFactory =
        boost::make_shared<Tavo::CommandFactory>(time, createBuiltMessenger(time),
                                                 boost::make_shared<Tavo::QAVEX::QAVEX_TransportFactory>(
                                                     boost::make_shared<FakeInterprocessOperations>()),
                                                 TAVO_5);
};
