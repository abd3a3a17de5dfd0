#include "hwaccess/cpu/tests/ForcePowerReductionTestAlgorithm.h"

#include <boost/make_shared.hpp>

#include <stdexcept>

#include "foundation/Debugger.h"

namespace cpu {

namespace {

template <typename Verifier, typename... Services>
TestAlgorithmVerifierPtr create(const char* name, const Services&... services) {
    dbg::info(0) << "Creating " << name << std::endl;
    const TestAlgorithmVerifierPtr verifier = boost::make_shared<Verifier>(services...);
    dbg::info(0) << name << " Created" << std::endl;
    return verifier;
}

}  // namespace

void ForcePowerReductionTestAlgorithm::run(UI_Facade& facade) {
    constexpr char SIGNATURE[] = "virtual void cpu::ForcePowerReductionTestAlgorithm::run(UI_Facade&)";
    dbg::info(0) << SIGNATURE << "Executing test algorithm verifier" << std::endl;
    facade.reportEventStatus(verifier->execute(facade));
    dbg::info(0) << SIGNATURE << "Finished executing test algorithm verifier" << std::endl;
}

TestAlgorithmVerifierPtr ForcePowerReductionTestAlgorithmVerifierFactory::createVerifier() const {
    dbg::info(0) << "verificationMethodValue is '" << verificationMethod << "'" << std::endl;
    if (verificationMethod == "ProcHot")
        return create<ForcePowerReductionTestAlgorithmVerifierProcHot>(
            "ProcHotVerifier", stressAlgorithm, deviceOperations, tavoOperations, boost::ref(owedSettings));
    if (verificationMethod == "PowerPic")
        return create<ForcePowerReductionTestAlgorithmVerifierPowerPIC>(
            "PowerPicVerifier", stressAlgorithm, tavoOperations, threadOperations, timeOperations,
            boost::ref(owedSettings));
    throw std::runtime_error(
        verificationMethod +
        ": invalid verification method value. (Check sysconf.xml(dat) for consistency) ");
}

}  // namespace cpu
