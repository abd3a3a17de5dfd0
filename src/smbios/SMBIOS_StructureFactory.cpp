#include "smbios/SMBIOS_StructureFactory.h"

#include <boost/make_shared.hpp>

#include <map>
#include <stdexcept>

#include "smbios/BaseBoardInformation.h"
#include "smbios/CacheInformation.h"
#include "smbios/ProcessorInformation.h"
#include "smbios/ServerSystemIdInformation.h"
#include "smbios/SystemEnclosureChassisInformation.h"
#include "smbios/SystemInformation.h"
#include "smbios/TarnexProcessorInformation.h"
#include "smbios/UnknownSMBIOS_Structure.h"

namespace {

template <typename T>
SMBIOS_StructurePtr make(const ByteVector& formattedArea, const std::vector<std::string>& strings,
                         const DecimalString& version) {
    return boost::make_shared<T>(formattedArea, strings, version);
}

typedef SMBIOS_StructurePtr Maker(const ByteVector&, const std::vector<std::string>&, const DecimalString&);

const std::map<UINT8, Maker*> MAKERS = {
    {1, make<SystemInformation>},
    {2, make<BaseBoardInformation>},
    {3, make<SystemEnclosureChassisInformation>},
    {4, make<ProcessorInformation>},
    {7, make<CacheInformation>},
    {195, make<ServerSystemIdInformation>},
    {197, make<TarnexProcessorInformation>},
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
