#include "mgmt/CommandFactory.h"

#include <boost/make_shared.hpp>

#include "events/Errors.h"

namespace Tavo {

CommandFactory::CommandFactory(Tavo_Version version)
    : CommandFactory(boost::make_shared<CommonTimeOperations>(),
                     boost::make_shared<ChannelInterfaceMessenger>(),
                     boost::make_shared<QAVEX::QAVEX_TransportFactory>(), version) {}

CommandFactory::CommandFactory(const TimeOperationsPtr& timeOperations,
                               const boost::shared_ptr<ChannelInterfaceMessenger>& messenger,
                               const boost::shared_ptr<QAVEX::QAVEX_TransportFactory>& qavexTransportFactory,
                               Tavo_Version version)
    : timeOperations(timeOperations),
      messenger(messenger),
      qavexTransportFactory(qavexTransportFactory),
      version(version) {}

QAVEX::QAVEX_Transport& CommandFactory::getQAVEX_Transport() {
    if (!qavexTransport) qavexTransport = qavexTransportFactory->create();
    if (!qavexTransport)
        throw err::SoftwareAssertionError(
            "QAVEX::QAVEX_Transport& Tavo::CommandFactory::getQAVEX_Transport()", "No QAVEX transport given");
    return *qavexTransport;
}

boost::shared_ptr<QAVEX::GetPowerReadingsCommand> CommandFactory::createGetPowerReadingsCommand() {
    return boost::make_shared<QAVEX::GetPowerReadingsCommand>(getQAVEX_Transport());
}

boost::shared_ptr<QAVEX::GetPowerRegulatorCapabilitiesCommand>
CommandFactory::createGetPowerRegulatorCapabilitiesCommand() {
    return boost::make_shared<QAVEX::GetPowerRegulatorCapabilitiesCommand>(getQAVEX_Transport());
}

boost::shared_ptr<QAVEX::GetMinPowerCapCommand> CommandFactory::createGetMinPowerCapCommand() {
    return boost::make_shared<QAVEX::GetMinPowerCapCommand>(getQAVEX_Transport());
}

boost::shared_ptr<QAVEX::GetPowerCapCommand> CommandFactory::createGetPowerCapCommand() {
    return boost::make_shared<QAVEX::GetPowerCapCommand>(getQAVEX_Transport());
}

boost::shared_ptr<QAVEX::SetPowerCapCommand> CommandFactory::createSetPowerCapCommand(UINT32 watts) {
    return boost::make_shared<QAVEX::SetPowerCapCommand>(getQAVEX_Transport(), watts);
}

boost::shared_ptr<QAVEX::GetHostPowerSaverCommand> CommandFactory::createGetHostPowerSaverCommand() {
    return boost::make_shared<QAVEX::GetHostPowerSaverCommand>(getQAVEX_Transport());
}

boost::shared_ptr<QAVEX::SetHostPowerSaverCommand> CommandFactory::createSetHostPowerSaverCommand(
    ProcessorPowerRegulatorSetting setting) {
    return boost::make_shared<QAVEX::SetHostPowerSaverCommand>(getQAVEX_Transport(), setting);
}

boost::shared_ptr<QAVEX::GetHostPWRMicroVerCommand> CommandFactory::createGetHostPWRMicroVerCommand() {
    return boost::make_shared<QAVEX::GetHostPWRMicroVerCommand>(getQAVEX_Transport());
}

boost::shared_ptr<SMIF::GetStatusCommand> CommandFactory::createGetStatusCommand() {
    return boost::make_shared<SMIF::GetStatusCommand>(*messenger, timeOperations);
}

boost::shared_ptr<SMIF::SetStatusCommand> CommandFactory::createSetStatusCommand(bool firstFlag,
                                                                                 bool secondFlag) {
    return boost::make_shared<SMIF::SetStatusCommand>(*messenger, firstFlag, secondFlag);
}

boost::shared_ptr<SMIF::GetSecurityJumperStateCommand> CommandFactory::createGetSecurityJumperStateCommand() {
    return boost::make_shared<SMIF::GetSecurityJumperStateCommand>(*messenger);
}

boost::shared_ptr<SMIF::I2C_TransactionRequestCommand> CommandFactory::createI2C_TransactionRequestCommand(
    UINT16& address, UINT8& bus, UINT8& writeCount, UINT8& readCount, ByteBuffer& writeData, bool noRetry) {
    return boost::make_shared<SMIF::I2C_TransactionRequestCommand>(
        *messenger, boost::make_shared<RandomNumberGenerator<UINT16>>(0, 0, 0xFFFF), timeOperations, address,
        bus, writeCount, readCount, writeData, noRetry);
}

boost::shared_ptr<SMIF::I2C_BlockRDWRTransactionCommand>
CommandFactory::createI2C_BlockRDWRTransactionCommand(UINT16 address, UINT8 bus, UINT32 parameter,
                                                      UINT32 unused1, UINT8 unused2, UINT8 unused3,
                                                      ByteBuffer& writeData) {
    return boost::make_shared<SMIF::I2C_BlockRDWRTransactionCommand>(*messenger, address, bus, parameter,
                                                                     unused1, unused2, unused3, writeData);
}

boost::shared_ptr<SMIF::IOBitsAccessCommand> CommandFactory::createIOBitsAccessCommand(UINT32 operation,
                                                                                       UINT32 index,
                                                                                       UINT8 value) {
    return boost::make_shared<SMIF::IOBitsAccessCommand>(*messenger, operation, index, value);
}

boost::shared_ptr<SMIF::HalvernTransactionCommand> CommandFactory::createHalvernTransactionCommand(
    UINT32 parameter1, UINT16 parameter2, UINT16 parameter3, ByteBuffer& data) {
    return boost::make_shared<SMIF::HalvernTransactionCommand>(*messenger, parameter1, parameter2, parameter3,
                                                               data);
}

boost::shared_ptr<SMIF::GetNetworkConfigurationCommand>
CommandFactory::createGetNetworkConfigurationCommand() {
    return boost::make_shared<SMIF::GetNetworkConfigurationCommand>(*messenger);
}

boost::shared_ptr<SMIF::GetSecurityConfigurationCommand>
CommandFactory::createGetSecurityConfigurationCommand() {
    return boost::make_shared<SMIF::GetSecurityConfigurationCommand>(*messenger);
}

boost::shared_ptr<SMIF::GetMiscellaneousConfigurationCommand>
CommandFactory::createGetMiscellaneousConfigurationCommand() {
    return boost::make_shared<SMIF::GetMiscellaneousConfigurationCommand>(*messenger, timeOperations);
}

boost::shared_ptr<SMIF::SetCLI_ConfigurationCommand> CommandFactory::createSetCLI_ConfigurationCommand(
    bool firstFlag, bool secondFlag, SMIF::SerialSpeed speed, bool thirdFlag) {
    return boost::make_shared<SMIF::SetCLI_ConfigurationCommand>(*messenger, firstFlag, secondFlag, speed,
                                                                 thirdFlag);
}

boost::shared_ptr<SMIF::GetTAVO_EventLogCommand> CommandFactory::createGetTAVO_EventLogCommand(UINT32 entry) {
    return boost::make_shared<SMIF::GetTAVO_EventLogCommand>(*messenger, timeOperations, entry);
}

boost::shared_ptr<SMIF::FlashCommand> CommandFactory::createFlashCommand(UINT32 function) {
    return boost::make_shared<SMIF::FlashCommand>(*messenger, timeOperations, function);
}

boost::shared_ptr<SMIF::GetPowerPicInfoCommand> CommandFactory::createGetPowerPicInfoCommand() {
    return boost::make_shared<SMIF::GetPowerPicInfoCommand>(*messenger);
}

boost::shared_ptr<SMIF::GetNVMeBackplaneInfoCommand> CommandFactory::createGetNVMeBackplaneInfoCommand() {
    return boost::make_shared<SMIF::GetNVMeBackplaneInfoCommand>(*messenger, timeOperations);
}

boost::shared_ptr<SMIF::Access_Tavo_EEPROM_Command> CommandFactory::createAccess_Tavo_EEPROM_Command(
    const ByteVector& writeData, SMIF::Access_Tavo_EEPROM_Command::Operation operation) {
    return boost::make_shared<SMIF::Access_Tavo_EEPROM_Command>(*messenger, operation, writeData);
}

boost::shared_ptr<SMIF::NetworkLoopbackTestCommand> CommandFactory::createNetworkLoopbackTestCommand(
    SMIF::NetworkLoopbackTestCommand::Mode mode, UINT32 testValue) {
    return boost::make_shared<SMIF::NetworkLoopbackTestCommand>(*messenger, mode, testValue);
}

boost::shared_ptr<SMIF::ResetToFactoryDefaultsCommand> CommandFactory::createResetToFactoryDefaultsCommand(
    SMIF::ResetToFactoryDefaultsCommand::Action action) {
    return boost::make_shared<SMIF::ResetToFactoryDefaultsCommand>(*messenger, action);
}

boost::shared_ptr<SMIF::LogoutLoginWithPasswordCommand> CommandFactory::createLogoutLoginWithPasswordCommand(
    const std::string& userName, const std::string& password,
    SMIF::LogoutLoginWithPasswordCommand::Action action) {
    return boost::make_shared<SMIF::LogoutLoginWithPasswordCommand>(*messenger, userName, password, action);
}

boost::shared_ptr<SMIF::Ulvex_AccessCommand> CommandFactory::createUlvex_AccessCommand(UINT64 address) {
    return boost::make_shared<SMIF::Ulvex_AccessCommand>(*messenger, address);
}

boost::shared_ptr<SMIF::NormalizedToPhysicalCommand> CommandFactory::createNormalizedToPhysicalCommand(
    UINT64 normalizedAddress, UINT32 processorNumber, UINT64 ipid) {
    return boost::make_shared<SMIF::NormalizedToPhysicalCommand>(*messenger, normalizedAddress,
                                                                 processorNumber, ipid);
}

boost::shared_ptr<SMIF::NormalizedToPhysicalCommandVelk10>
CommandFactory::createNormalizedToPhysicalCommandVelk10(UINT64 normalizedAddress, UINT32 processorNumber,
                                                        UINT32 extraParameter, UINT64 ipid) {
    return boost::make_shared<SMIF::NormalizedToPhysicalCommandVelk10>(*messenger, normalizedAddress,
                                                                       processorNumber, extraParameter, ipid);
}

boost::shared_ptr<QAVEX::GetEmbeddedHealthCommand> CommandFactory::createGetEmbeddedHealthCommand() {
    return boost::make_shared<QAVEX::GetEmbeddedHealthCommand>(getQAVEX_Transport());
}

boost::shared_ptr<QAVEX::GetOMBERLogCommand> CommandFactory::createGetOMBERLogCommand() {
    return boost::make_shared<QAVEX::GetOMBERLogCommand>(getQAVEX_Transport());
}

boost::shared_ptr<SMIF::APML_Command> CommandFactory::createAPML_Command(
    SMIF::APML_Command::Operation operation, UINT16 recordId, const ByteVector& data) {
    return boost::make_shared<SMIF::APML_Command>(*messenger, operation, recordId, boost::cref(data));
}

boost::shared_ptr<SMIF::FanControllerRegistersHelper> CommandFactory::createFanControllerRegistersHelper() {
    return boost::make_shared<SMIF::FanControllerRegistersHelper>(*messenger, *timeOperations);
}

boost::shared_ptr<SMIF::FanControllerAPML_RegistersHelper>
CommandFactory::createFanControllerAPML_RegistersHelper() {
    return boost::make_shared<SMIF::FanControllerAPML_RegistersHelper>(*messenger, *timeOperations);
}

boost::shared_ptr<FanControllerRegisters::SetPWM_RegistersCommand>
CommandFactory::createSetPWM_RegistersCommand(bool blowout) {
    return boost::make_shared<FanControllerRegisters::SetPWM_RegistersCommand>(
        createFanControllerRegistersHelper(), blowout);
}

boost::shared_ptr<FanControllerRegisters::SetAPML_RegistersCommand>
CommandFactory::createSetAPML_RegistersCommand(bool blowout) {
    return boost::make_shared<FanControllerRegisters::SetAPML_RegistersCommand>(
        createFanControllerAPML_RegistersHelper(), blowout);
}

boost::shared_ptr<SMIF::MemoryModuleAccessCommand> CommandFactory::createMemoryModuleAccessCommand(
    UINT32 type, UINT32 subType, UINT32 index) {
    return boost::make_shared<SMIF::MemoryModuleAccessCommand>(*messenger, timeOperations, type, subType,
                                                               index);
}

boost::shared_ptr<SMIF::MemoryModuleAccessCommand> CommandFactory::createMemoryModuleAccessCommand(
    UINT32 type, UINT32 subType, UINT32 index, UINT32 offset, UINT32 length, const ByteVector& data) {
    return boost::make_shared<SMIF::MemoryModuleAccessCommand>(*messenger, timeOperations, type, subType,
                                                               index, offset, length, data);
}

}  // namespace Tavo
