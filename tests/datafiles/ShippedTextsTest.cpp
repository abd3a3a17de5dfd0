// The messages and events files as they ship.
#include <gtest/gtest.h>

#include "datafiles/EventTableImpl.h"
#include "datafiles/UserMessageStringifierImpl.h"
#include "events/Evt.h"
#include "events/Msg.h"
#include "model/Checksums.h"
#include "support/RunDirectory.h"

namespace {

// The list is made by including the definitions with MSG set to yield just the constant, so a
// message added to Msg.def is tested without a change here. One that takes parameters must also be
// entered in the table below.
const UserMessage ALL_MESSAGES[] = {
#define MSG(key, name) Msg::name,
#include "events/Msg.def"
#undef MSG
};

// Made in the same way from Evt.def. Key and category are dropped here, since each Event can be
// asked for them.
const Event ALL_EVENTS[] = {
#define EVT(key, name, category) Evt::name,
#include "events/Evt.def"
#undef EVT
};

/// By the number of parameters that the code gives them; all others get none.
const std::map<int, std::vector<UserMessage>> MESSAGES_WITH_PARAMETERS = {
    {1,
     {Msg::missingEventDataMessage,
      Msg::status,
      Msg::notEnoughBytesForStructureFormattedArea,
      Msg::propertyName,
      Msg::exceptionMessage,
      Msg::tryNumber,
      Msg::filename,
      Msg::asic_N_ID,
      Msg::asic_N_Revision,
      Msg::asic_N_VendorID,
      Msg::backplaneModule_N_FirmwareRevision,
      Msg::fanControlModule_N_FirmwareRevision,
      Msg::fan_N_FirmwareRevision,
      Msg::healthMonitorModule_N_FirmwareRevision,
      Msg::ioModule_N_FirmwareRevision,
      Msg::ordex_N_FirmwareRevision,
      Msg::powerSupplyModule_N_FirmwareRevision,
      Msg::powerSupply_N_FirmwareRevision,
      Msg::sep_N_FirmwareRevision,
      Msg::sevenSegmentDisplay_N_FirmwareRevision,
      Msg::hardDriveN,
      Msg::logicalDriveN,
      Msg::storageControllerInSlotN,
      Msg::xStorageController,
      Msg::opticalDriveN,
      Msg::rdxRemovableDriveN,
      Msg::removableDriveN,
      Msg::storageEnclosureCoolingFanN,
      Msg::storageEnclosurePowerSupplyN,
      Msg::storageEnclosureProcessorN,
      Msg::storageEnclosureTemperatureSensorN,
      Msg::tapeDriveN,
      Msg::storageExpanderN,
      Msg::deviceX,
      Msg::offlineHardDriveN,
      Msg::pciSlotNumberX,
      Msg::keyboardN,
      Msg::coolingFanElementStatusN,
      Msg::powerSupplyElementStatusN,
      Msg::temperatureSensorElementStatusN,
      Msg::cacheCoherencyTest,
      Msg::mouseN,
      Msg::processorPackageN,
      Msg::Tavo_QAVEX_Expression,
      Msg::numericValueExpected,
      Msg::sensorN,
      Msg::quenbysN,
      Msg::recordID_N,
      Msg::sensorThresholdX,
      Msg::nonDiskDeviceN,
      Msg::temperatureSensorN,
      Msg::quenbyN,
      Msg::backplaneN,
      Msg::tessalyN,
      Msg::powerSupplyN,
      Msg::errorDetails,
      Msg::trustedPlatformModuleN,
      Msg::directory,
      Msg::ipmiDevicePath,
      Msg::hardDriveOtherPortN,
      Msg::command,
      Msg::quenbyResetSignalTestPartN,
      Msg::esp_N_FirmwareRevision,
      Msg::sep_N_FirmwareBuildNumber,
      Msg::esp_N_FirmwareBuildNumber,
      Msg::sasCableN,
      Msg::sasConnectorElementStatusN,
      Msg::sasConnectorElementLinkErrorStatusN,
      Msg::enclosureElementStatusN,
      Msg::portA2_sasConnectorElementStatusN,
      Msg::portA1_sasConnectorElementStatusN,
      Msg::storageEnclosurePortA1_SAS_ConnectorN,
      Msg::storageEnclosurePortA2_SAS_ConnectorN,
      Msg::portB1_sasConnectorElementStatusN,
      Msg::portB2_sasConnectorElementStatusN,
      Msg::storageEnclosurePortB1_SAS_ConnectorN,
      Msg::storageEnclosurePortB2_SAS_ConnectorN,
      Msg::smifErrorCode,
      Msg::bpNVMeN,
      Msg::ipmiNodeBusy,
      Msg::ipmiDiagsFault,
      Msg::ipmiTAVOFault,
      Msg::sdCardN,
      Msg::flashDriveN,
      Msg::nvmeDriveN,
      Msg::expressBaySwitchN,
      Msg::fanSlotN,
      Msg::TavoSelfTestFailureDetails,
      Msg::batteryModuleN,
      Msg::motherboardN,
      Msg::eepromN,
      Msg::hoodIntrutionSensorN,
      Msg::temperatureSensorGroupN,
      Msg::fanGroupN,
      Msg::powerSupplyGroupN,
      Msg::throttleChassisPower,
      Msg::quenbyOtherPortN,
      Msg::nvmeCardN,
      Msg::velmarHwKeyN,
      Msg::networkGroupN,
      Msg::portN,
      Msg::socketsWithoutProcessor,
      Msg::pythonCannotStart,
      Msg::unknownLibraryVersion,
      Msg::logicalProcessorN}},
    {2,
     {Msg::actualExpected, Msg::operands, Msg::adaptecHardDriveDeviceLocationInformation,
      Msg::Tavo_QAVEX_ErrorDetails, Msg::pstateLimitValues, Msg::sensorNumberMismatchValues,
      Msg::cpuSMBIOS_CPUID, Msg::powerCapStays, Msg::powerRegulatorStays}},
    {3,
     {Msg::invalidSMBIOS_StringReferenceDetails, Msg::pciBusDeviceFunction,
      Msg::cissHardDriveDeviceLocationInformation, Msg::networkN, Msg::governorStays, Msg::frequencyStays,
      Msg::minimumFrequencyStays, Msg::maximumFrequencyStays}},
};

// Fills a message with as many dummy parameters as the table gives for it. The argument is a copy,
// so the constants in ALL_MESSAGES stay as they are.
UserMessage giveParameters(UserMessage message) {
    for (const auto& [count, messages] : MESSAGES_WITH_PARAMETERS)
        if (std::find(messages.begin(), messages.end(), message) != messages.end()) {
            // The % operator returns a message with one more parameter, so the result has to be
            // assigned back. For Msg::networkN, listed under 3, the loop runs three times and adds
            // "x" each time.
            for (int i = 0; i < count; ++i) message = message % std::string("x");
            return message;
        }
    // A message that is not in the table goes on without parameters. If its text holds a
    // placeholder such as %1%, rendering throws, and the table needs an entry.
    return message;
}

class ShippedTexts : public testing::Test {
protected:
    // Must stay above the stringifier, which is constructed from it.
    TextFileAccessor messages{getShippedFile("test_components/cpu_UserMessages.xml")};
    // The constructor throws when the checksum of the file differs from this constant. Whoever
    // edits the shipped texts has to change the constant with them, or the tests of this fixture
    // fail before they begin.
    UserMessageStringifierImpl stringifier{messages, Checksums::test_components_cpu_UserMessagesXML_Checksum};
};

TEST_F(ShippedTexts, TakeTheParametersThatTheCodeGivesThem) {
    // Each translation has placeholders of its own, so a number that is right in English can still
    // be wrong in another language. Too few and too many parameters both make getString() throw.
    for (const char* language : {"en", "de", "es", "fr", "it", "ja", "zh"}) {
        stringifier.setLanguage(language);
        // On a failure the output names the language and the key, which lead to the text at fault.
        for (const UserMessage& message : ALL_MESSAGES)
            EXPECT_NO_THROW(stringifier.getString(giveParameters(message)))
                << language << " " << message.getKey().getValue();
    }
}

TEST_F(ShippedTexts, KeepTheWordsThatOthersCompareWith) {
    // These two words must stay English in the German rendering as well. A translator who puts
    // "Ja" and "Nein" there breaks whatever compares with them.
    stringifier.setLanguage("de");
    EXPECT_EQ(stringifier.getString(Msg::yes), "Yes");
    EXPECT_EQ(stringifier.getString(Msg::no), "No");
    stringifier.setLanguage("en");
    // The parentheses belong to the text that is compared.
    EXPECT_EQ(stringifier.getString(Msg::notAvailable), "(Not Available)");
    EXPECT_EQ(stringifier.getString(Msg::invalid), "(Invalid)");
}

TEST_F(ShippedTexts, TellEveryEventAndWhatToDo) {
    TextFileAccessor events(getShippedFile("test_components/cpu_Events.xml"));
    // The events file has a checksum constant of its own, apart from that of the messages. The
    // table yields messages, which the stringifier then turns into text, so this test needs both
    // files to agree.
    const EventTableImpl table(events, Checksums::test_components_cpu_EventsXML_Checksum);
    // Needed before the first getString(), which throws as long as no language is set.
    stringifier.setLanguage("en");
    const auto expectText = [&](const UserMessage& message, const Event& event) {
        // Compares the keys and not the messages, because missingEventDataMessage carries a
        // parameter when it is in use. An event with this title has no data of its own.
        EXPECT_NE(message.getKey(), Msg::missingEventDataMessage.getKey()) << event.getKey().getValue();
        // An unknown key does not throw but is rendered as MSG_ and its number, for instance
        // MSG_99. This prefix therefore shows that the events file names a message that the
        // messages file lacks.
        EXPECT_FALSE(stringifier.getString(message).starts_with("MSG_")) << event.getKey().getValue();
    };
    for (const Event& event : ALL_EVENTS) {
        expectText(table.getTitle(event), event);
        // Comes after the check of the title, so informational events need a title too; just their
        // repair is not looked at.
        if (event.getCategory() == INFORMATION) continue;
        const Optional<UserMessage> repair = table.getRecommendedRepair(event);
        // A repair may be absent. The value is taken out of the Optional after valid() has said
        // that there is one.
        if (repair.valid()) expectText(repair, event);
    }
}

}  // namespace
