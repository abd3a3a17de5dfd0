#include "mgmt/operations/CommandOperation.h"

namespace Tavo {

EventStatus Tavo_Operations::translateMemoryAddress(UINT64 address, SMIF::ulvex_pkt_01_0a& translation) {
    return readValue(
        "virtual EventStatus Tavo::Tavo_Operations::translateMemoryAddress(UINT64, ulvex_pkt_01_0a&)",
        [&] { return commandFactory->createUlvex_AccessCommand(address); },
        &SMIF::Ulvex_AccessCommand::getStructure, translation);
}

EventStatus Tavo_Operations::normalizedToPhysicalMemoryAddressVelk10(
    UINT64 normalizedAddress, UINT32 processorNumber, UINT32 extraParameter, UINT64 ipid,
    SMIF::NormalizedToPhysicalAddressTranslationVelk10& translation) {
    return readValue(
        "virtual EventStatus Tavo::Tavo_Operations::normalizedToPhysicalMemoryAddressVelk10(UINT64, UINT32, "
        "UINT32, UINT64, NormalizedToPhysicalAddressTranslationVelk10&)",
        [&] {
            return commandFactory->createNormalizedToPhysicalCommandVelk10(normalizedAddress, processorNumber,
                                                                           extraParameter, ipid);
        },
        &SMIF::NormalizedToPhysicalCommandVelk10::getStructure, translation);
}

EventStatus Tavo_Operations::normalizedToPhysicalMemoryAddress(
    UINT64 normalizedAddress, UINT32 processorNumber, UINT64 ipid,
    SMIF::NormalizedToPhysicalAddressTranslation& translation) {
    return readValue(
        "virtual EventStatus Tavo::Tavo_Operations::normalizedToPhysicalMemoryAddress(UINT64, UINT32, "
        "UINT64, NormalizedToPhysicalAddressTranslation&)",
        [&] {
            return commandFactory->createNormalizedToPhysicalCommand(normalizedAddress, processorNumber,
                                                                     ipid);
        },
        &SMIF::NormalizedToPhysicalCommand::getStructure, translation);
}

}  // namespace Tavo
