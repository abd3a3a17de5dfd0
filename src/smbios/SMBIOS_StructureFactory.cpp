#include "smbios/SMBIOS_StructureFactory.h"

#include <boost/make_shared.hpp>

#include <map>
#include <stdexcept>

#include "foundation/Lasting.h"
#include "smbios/BackplaneFRU_Information.h"
#include "smbios/BaseBoardInformation.h"
#include "smbios/BiosInformation.h"
#include "smbios/CacheInformation.h"
#include "smbios/DeviceCorrelationRecord.h"
#include "smbios/DimmLocationRecord.h"
#include "smbios/Extension_Board_Inventory_Record_Information.h"
#include "smbios/HardDrive.h"
#include "smbios/I2CDeviceAdditionalInfo.h"
#include "smbios/I2CDeviceInfo.h"
#include "smbios/MemoryDevice.h"
#include "smbios/ProcessorInformation.h"
#include "smbios/ServerSystemIdInformation.h"
#include "smbios/SystemEnclosureChassisInformation.h"
#include "smbios/SystemInformation.h"
#include "smbios/SystemPowerSupply.h"
#include "smbios/SystemPowerSupplyAdditionalInformation.h"
#include "smbios/SystemSlot.h"
#include "smbios/TPM_Information.h"
#include "smbios/TarnexProcessorInformation.h"
#include "smbios/UnknownSMBIOS_Structure.h"
#include "smbios/Version_Indicator.h"

namespace {

template <typename T>
SMBIOS_StructurePtr make(const ByteVector& formattedArea, const std::vector<std::string>& strings,
                         const DecimalString& version) {
    return boost::make_shared<T>(formattedArea, strings, version);
}

typedef SMBIOS_StructurePtr Maker(const ByteVector&, const std::vector<std::string>&, const DecimalString&);

template <typename... Records>
std::map<UINT8, Maker*> makersOf() {
    return {{Records::TYPE, make<Records>}...};
}

const auto& MAKERS =
    *lasting(makersOf<BiosInformation, SystemInformation, BaseBoardInformation,
                      SystemEnclosureChassisInformation, ProcessorInformation, CacheInformation, SystemSlot,
                      MemoryDevice, SystemPowerSupply, ServerSystemIdInformation, TarnexProcessorInformation,
                      DimmLocationRecord, DeviceCorrelationRecord, Version_Indicator, TPM_Information,
                      I2CDeviceInfo, SystemPowerSupplyAdditionalInformation, I2CDeviceAdditionalInfo,
                      BackplaneFRU_Information, HardDrive, Extension_Board_Inventory_Record_Information>());

}  // namespace

SMBIOS_StructurePtr SMBIOS_StructureFactory::createStructure(const ByteVector& formattedArea,
                                                             const std::vector<std::string>& strings,
                                                             const DecimalString& version) const {
    if (formattedArea.empty())
        throw std::invalid_argument("SMBIOS_StructureFactory::createStructure(): empty formatted area");
    const auto maker = MAKERS.find(formattedArea[0]);
    if (maker == MAKERS.end()) return boost::make_shared<UnknownSMBIOS_Structure>(formattedArea, strings);
    return maker->second(formattedArea, strings, version);
}
