#include "events/Evt.h"
#include "events/Msg.h"
#include "mgmt/RIS/Tavo_Manager.h"
#include "mgmt/Tavo_Texts.h"
#include "mgmt/operations/CommandOperation.h"

namespace Tavo {

namespace {

/// What failed, by the bit that says so.
constexpr const char* SELF_TESTS[32] = {
    MSG_TAVO_ERR_TAVO_CRYPTO_HW_FAILURE,
    MSG_TAVO_ERR_TAVO_MEMORY_TEST_FAILURE,
    MSG_TAVO_ERR_TAVO_WEB_SERVER_CRYPTO_FAILURE,
    MSG_TAVO_ERR_TAVO_MISC_CRYPTO_FAILURE,
    MSG_TAVO_ERR_TAVO_UART_TEST_FAILURE,
    MSG_TAVO_ERR_TAVO_HOOD_REMOVED_TEST_FAILURE,
    MSG_TAVO_ERR_TAVO_BATTERY_TEST_FAILURE,
    MSG_TAVO_ERR_TAVO_NVRAM_INTERFACE_TEST_FAILURE,
    MSG_TAVO_ERR_TAVO_NVRAM_DATA_TEST_FAILURE,
    MSG_TAVO_ERR_TAVO_NVRAM_SPACE_TEST_FAILURE,
    MSG_TAVO_ERR_TAVO_PCMCIA_TEST_FAILURE,
    MSG_TAVO_ERR_TAVO_NIC_TEST_FAILURE,
    MSG_TAVO_ERR_TAVO_MOUSE_NAND_TEST_FAILURE,
    MSG_TAVO_ERR_SELF_TEST_FAILURE,  // has no name
    MSG_TAVO_ERR_TAVO_SRAM_TEST_FAILURE,
    MSG_TAVO_ERR_TAVO_EEPROM_TEST_FAILURE,
    MSG_TAVO_ERR_TAVO_I2C_TEST_FAILURE,
    MSG_TAVO_ERR_TAVO_BOOTBLOCK_TEST_FAILURE,
    MSG_TAVO_ERR_TAVO_THREAD_INIT_TEST_FAILURE,
    MSG_TAVO_ERR_TAVO_RACK_TEST_FAILURE,
    MSG_TAVO_ERR_HOST_ROM_TEST_FAILURE,
    MSG_TAVO_ERR_TAVO_OUTDATE_TEST_FAILURE,
    MSG_TAVO_ERR_EEPROM_WR_TEST_FAILURE,
    MSG_TAVO_ERR_PWR_MICRO_TEST_FAILURE,
    MSG_TAVO_ERR_CPLD_0_TEST_FAILURE,
    MSG_TAVO_ERR_CPLD_1_TEST_FAILURE,
    MSG_TAVO_ERR_CPLD_2_TEST_FAILURE,
    MSG_TAVO_ERR_CPLD_3_TEST_FAILURE,
    MSG_TAVO_ERR_CPLD_4_TEST_FAILURE,
    MSG_TAVO_ERR_CPLD_5_TEST_FAILURE,
    MSG_TAVO_ERR_SELF_TEST_FAILURE,  // has no name
    MSG_TAVO_ERR_SELF_TEST_FAILURE,
};

::Event failureOf(const std::string& test) {
    return Evt::TavoSelfTestFailureGeneric + Msg::TavoSelfTestFailureDetails % test;
}

}  // namespace

EventStatus Tavo_Operations::getTavoSelfTestResults() {
    return guardOperation(
        "virtual EventStatus Tavo::Tavo_Operations::getTavoSelfTestResults()", [&](EventStatus& status) {
            dbg::info(0) << "Tavo_Operations::getTavoSelfTestResults executing over RIS." << std::endl;
            status = getTavoSelfTestResults_RIS();
            if (!status.hasEventWithKeyOf(Evt::risInterfaceException)) return;
            dbg::err(0) << "Tavo_Operations::getTavoSelfTestResults now falling back to SMIF." << std::endl;
            status = getTavoSelfTestResults_SMIF();
        });
}

EventStatus Tavo_Operations::getTavoSelfTestResults_RIS() {
    return guardOperation(
        "EventStatus Tavo::Tavo_Operations::getTavoSelfTestResults_RIS()", [&](EventStatus& status) {
            bool hasPassed = false;
            std::vector<std::string> failures;
            const boost::shared_ptr<Tavo_Manager> manager = findTavoManager();
            if (!manager || !manager->getTavoSelfTestResults(hasPassed, failures)) {
                dbg::info(0) << "Tavo_Operations::getTavoSelfTestResults_RIS not read successfully over RIS."
                             << std::endl;
                status.append(Evt::risInterfaceException);
                return;
            }
            dbg::info(0) << "Tavo_Operations::getTavoSelfTestResults_RIS read successfully." << std::endl;
            dbg::info(0) << "Tavo_Operations::getTavoSelfTestResults_RIS pass flag was " << hasPassed << "."
                         << std::endl;
            if (hasPassed) return;
            if (failures.empty()) failures.push_back(MSG_TAVO_ERR_SELF_TEST_FAILURE);
            for (const std::string& failure : failures) status.append(failureOf(failure));
        });
}

EventStatus Tavo_Operations::getTavoSelfTestResults_SMIF() {
    constexpr char SIGNATURE[] = "EventStatus Tavo::Tavo_Operations::getTavoSelfTestResults_SMIF()";
    return guardOperation(SIGNATURE, [&](EventStatus& status) {
        const auto command = commandFactory->createGetStatusCommand();
        logRunning(SIGNATURE);
        if (!executeCommand(*command, status) || command->getErrorCode() != 0) return;
        const UINT32 errors = command->getSelfDiagnosticErrorStatus();
        dbg::info(0) << "Tavo_Operations::getTavoSelfTestResults_SMIF::selfDiagnosticErrorStatus is "
                     << errors << std::endl;
        for (std::size_t bit = 0; bit < std::size(SELF_TESTS); ++bit)
            if (errors >> bit & 1) status.append(failureOf(SELF_TESTS[bit]));
    });
}

}  // namespace Tavo
