// Makes every command to the management processor, over the road that the command takes.
#pragma once

#include "mgmt/FanControllerRegisters.h"
#include "mgmt/QAVEX/GetEmbeddedHealthCommand.h"
#include "mgmt/QAVEX/GetOMBERLogCommand.h"
#include "mgmt/QAVEX/PowerCommands.h"
#include "mgmt/QAVEX/QAVEX_Transport.h"
#include "mgmt/SMIF/APML_Command.h"
#include "mgmt/SMIF/ConfigurationCommands.h"
#include "mgmt/SMIF/GetNVMeBackplaneInfoCommand.h"
#include "mgmt/SMIF/GetNetworkConfigurationCommand.h"
#include "mgmt/SMIF/HalvernTransactionCommand.h"
#include "mgmt/SMIF/I2C_TransactionCommands.h"
#include "mgmt/SMIF/IOBitsAccessCommand.h"
#include "mgmt/SMIF/MaintenanceCommands.h"
#include "mgmt/SMIF/MemoryModuleAccessCommand.h"
#include "mgmt/SMIF/QueryCommands.h"
#include "mgmt/SMIF/StatusCommands.h"
#include "mgmt/SMIF/UlvexCommands.h"
#include "mgmt/Tavo_VersionGetter.h"

namespace Tavo {

/// Outlives the commands it made. Its SMIF commands share one channel, opened by the first exchange.
class CommandFactory : boost::noncopyable {
public:
    explicit CommandFactory(Tavo_Version version);
    CommandFactory(const TimeOperationsPtr& timeOperations,
                   const boost::shared_ptr<ChannelInterfaceMessenger>& messenger,
                   const boost::shared_ptr<QAVEX::QAVEX_TransportFactory>& qavexTransportFactory,
                   Tavo_Version version);
    virtual ~CommandFactory() {}

    // QAVEX
    virtual boost::shared_ptr<QAVEX::GetPowerReadingsCommand> createGetPowerReadingsCommand();
    virtual boost::shared_ptr<QAVEX::GetPowerRegulatorCapabilitiesCommand>
    createGetPowerRegulatorCapabilitiesCommand();
    virtual boost::shared_ptr<QAVEX::GetMinPowerCapCommand> createGetMinPowerCapCommand();
    virtual boost::shared_ptr<QAVEX::GetPowerCapCommand> createGetPowerCapCommand();
    virtual boost::shared_ptr<QAVEX::SetPowerCapCommand> createSetPowerCapCommand(UINT32 watts);
    virtual boost::shared_ptr<QAVEX::GetHostPowerSaverCommand> createGetHostPowerSaverCommand();
    virtual boost::shared_ptr<QAVEX::SetHostPowerSaverCommand> createSetHostPowerSaverCommand(
        ProcessorPowerRegulatorSetting setting);
    virtual boost::shared_ptr<QAVEX::GetHostPWRMicroVerCommand> createGetHostPWRMicroVerCommand();
    virtual boost::shared_ptr<QAVEX::GetEmbeddedHealthCommand> createGetEmbeddedHealthCommand();
    virtual boost::shared_ptr<QAVEX::GetOMBERLogCommand> createGetOMBERLogCommand();

    // SMIF
    virtual boost::shared_ptr<SMIF::GetStatusCommand> createGetStatusCommand();
    virtual boost::shared_ptr<SMIF::SetStatusCommand> createSetStatusCommand(bool firstFlag, bool secondFlag);
    virtual boost::shared_ptr<SMIF::GetSecurityJumperStateCommand> createGetSecurityJumperStateCommand();
    /// `writeData` is read when the command runs.
    virtual boost::shared_ptr<SMIF::I2C_TransactionRequestCommand> createI2C_TransactionRequestCommand(
        UINT16& address, UINT8& bus, UINT8& writeCount, UINT8& readCount, ByteBuffer& writeData,
        bool noRetry);
    virtual boost::shared_ptr<SMIF::I2C_BlockRDWRTransactionCommand> createI2C_BlockRDWRTransactionCommand(
        UINT16 address, UINT8 bus, UINT32 parameter, UINT32 unused1, UINT8 unused2, UINT8 unused3,
        ByteBuffer& writeData);
    virtual boost::shared_ptr<SMIF::IOBitsAccessCommand> createIOBitsAccessCommand(UINT32 operation,
                                                                                   UINT32 index, UINT8 value);
    virtual boost::shared_ptr<SMIF::HalvernTransactionCommand> createHalvernTransactionCommand(
        UINT32 parameter1, UINT16 parameter2, UINT16 parameter3, ByteBuffer& data);
    virtual boost::shared_ptr<SMIF::GetNetworkConfigurationCommand> createGetNetworkConfigurationCommand();
    virtual boost::shared_ptr<SMIF::GetSecurityConfigurationCommand> createGetSecurityConfigurationCommand();
    virtual boost::shared_ptr<SMIF::GetMiscellaneousConfigurationCommand>
    createGetMiscellaneousConfigurationCommand();
    virtual boost::shared_ptr<SMIF::SetCLI_ConfigurationCommand> createSetCLI_ConfigurationCommand(
        bool firstFlag, bool secondFlag, SMIF::SerialSpeed speed, bool thirdFlag);
    virtual boost::shared_ptr<SMIF::GetTAVO_EventLogCommand> createGetTAVO_EventLogCommand(UINT32 entry);
    virtual boost::shared_ptr<SMIF::FlashCommand> createFlashCommand(UINT32 function);
    virtual boost::shared_ptr<SMIF::GetPowerPicInfoCommand> createGetPowerPicInfoCommand();
    virtual boost::shared_ptr<SMIF::GetNVMeBackplaneInfoCommand> createGetNVMeBackplaneInfoCommand();
    virtual boost::shared_ptr<SMIF::Access_Tavo_EEPROM_Command> createAccess_Tavo_EEPROM_Command(
        const ByteVector& writeData, SMIF::Access_Tavo_EEPROM_Command::Operation operation);
    virtual boost::shared_ptr<SMIF::NetworkLoopbackTestCommand> createNetworkLoopbackTestCommand(
        SMIF::NetworkLoopbackTestCommand::Mode mode, UINT32 testValue);
    virtual boost::shared_ptr<SMIF::ResetToFactoryDefaultsCommand> createResetToFactoryDefaultsCommand(
        SMIF::ResetToFactoryDefaultsCommand::Action action);
    virtual boost::shared_ptr<SMIF::LogoutLoginWithPasswordCommand> createLogoutLoginWithPasswordCommand(
        const std::string& userName, const std::string& password,
        SMIF::LogoutLoginWithPasswordCommand::Action action);
    virtual boost::shared_ptr<SMIF::Ulvex_AccessCommand> createUlvex_AccessCommand(UINT64 address);
    virtual boost::shared_ptr<SMIF::NormalizedToPhysicalCommand> createNormalizedToPhysicalCommand(
        UINT64 normalizedAddress, UINT32 processorNumber, UINT64 ipid);
    virtual boost::shared_ptr<SMIF::NormalizedToPhysicalCommandVelk10>
    createNormalizedToPhysicalCommandVelk10(UINT64 normalizedAddress, UINT32 processorNumber,
                                            UINT32 extraParameter, UINT64 ipid);
    /// The data must outlive the command.
    virtual boost::shared_ptr<SMIF::APML_Command> createAPML_Command(SMIF::APML_Command::Operation operation,
                                                                     UINT16 recordId, const ByteVector& data);
    virtual boost::shared_ptr<SMIF::FanControllerRegistersHelper> createFanControllerRegistersHelper();
    virtual boost::shared_ptr<SMIF::FanControllerAPML_RegistersHelper>
    createFanControllerAPML_RegistersHelper();
    virtual boost::shared_ptr<FanControllerRegisters::SetPWM_RegistersCommand> createSetPWM_RegistersCommand(
        bool blowout);
    virtual boost::shared_ptr<FanControllerRegisters::SetAPML_RegistersCommand>
    createSetAPML_RegistersCommand(bool blowout);
    virtual boost::shared_ptr<SMIF::MemoryModuleAccessCommand> createMemoryModuleAccessCommand(UINT32 type,
                                                                                               UINT32 subType,
                                                                                               UINT32 index);
    virtual boost::shared_ptr<SMIF::MemoryModuleAccessCommand> createMemoryModuleAccessCommand(
        UINT32 type, UINT32 subType, UINT32 index, UINT32 offset, UINT32 length, const ByteVector& data);

private:
    /// Made by the first QAVEX command.
    QAVEX::QAVEX_Transport& getQAVEX_Transport();

    const TimeOperationsPtr timeOperations;
    const boost::shared_ptr<ChannelInterfaceMessenger> messenger;
    const boost::shared_ptr<QAVEX::QAVEX_TransportFactory> qavexTransportFactory;
    boost::shared_ptr<QAVEX::QAVEX_Transport> qavexTransport;
    const Tavo_Version version;
};

typedef boost::shared_ptr<CommandFactory> CommandFactoryPtr;

}  // namespace Tavo
