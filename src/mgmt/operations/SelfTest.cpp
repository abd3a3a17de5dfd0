#include "events/Evt.h"
#include "events/Msg.h"
#include "mgmt/RIS/Tavo_Manager.h"
#include "mgmt/operations/CommandOperation.h"

namespace Tavo {

namespace {

constexpr const char* SELF_TEST_ERROR = "A self test error has been reported";

/// What failed, by the bit that says so.
constexpr const char* SELF_TESTS[32] = {
    "Cryptographic Hardware Test Error",
    "Memory Test Error",
    "Web Server Cryptography Test Error",
    "Misc. Cryptography Test Error",
    "UART Error",
    "Hood Removed Error",
    "Battery Error",
    "NVRAM Interface Error",
    "NVRAM Data Error",
    "NVRAM Space Error",
    "PCMCIA Error",
    "NIC Error",
    "Mouse or NAND Error",
    SELF_TEST_ERROR,  // has no name
    "SRAM Error",
    "EEPROM Error",
    "I2C Error",
    "BootBlock Error",
    "Thread Initialization Error",
    "Rack Infrastructure Error",
    "Host ROM is old for Tavo",
    "TAVO is out of date for the host",
    "TAVO EEPROM Read/Write Data Error",
    "Power Microcontroller is out of date",
    "CPLD PAL0 Error",
    "CPLD PAL1 Error",
    "CPLD PAL2 Error",
    "CPLD PAL3 Error",
    "CPLD PAL4 Error",
    "CPLD PAL5 Error",
    SELF_TEST_ERROR,  // has no name
    SELF_TEST_ERROR,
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
            if (failures.empty()) failures.push_back(SELF_TEST_ERROR);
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
