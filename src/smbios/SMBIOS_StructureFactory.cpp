#include "smbios/SMBIOS_StructureFactory.h"

#include <boost/make_shared.hpp>

#include <map>
#include <stdexcept>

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

const std::map<UINT8, Maker*> MAKERS = {
    {0, make<BiosInformation>},
    {1, make<SystemInformation>},
    {2, make<BaseBoardInformation>},
    {3, make<SystemEnclosureChassisInformation>},
    {4, make<ProcessorInformation>},
    {7, make<CacheInformation>},
    {9, make<SystemSlot>},
    {17, make<MemoryDevice>},
    {39, make<SystemPowerSupply>},
    {195, make<ServerSystemIdInformation>},
    {197, make<TarnexProcessorInformation>},
    {202, make<DimmLocationRecord>},
    {203, make<DeviceCorrelationRecord>},
    {216, make<Version_Indicator>},
    {224, make<TPM_Information>},
    {228, make<I2CDeviceInfo>},
    {230, make<SystemPowerSupplyAdditionalInformation>},
    {234, make<I2CDeviceAdditionalInfo>},
    {236, make<BackplaneFRU_Information>},
    {242, make<HardDrive>},
    {245, make<Extension_Board_Inventory_Record_Information>},
};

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
