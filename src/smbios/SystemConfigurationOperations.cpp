#include "smbios/SystemConfigurationOperations.h"

#include <algorithm>

#include "events/Evt.h"
#include "smbios/SMBIOS_Table.h"
#include "smbios/ServerSystemIdInformation.h"
#include "smbios/SystemInformation.h"

namespace {

/// The text that the first structure of class T holds.
template <typename T>
Optional<std::string> findText(SMBIOS_Operations& smbiosOperations,
                               Optional<std::string> (T::*getter)() const, EventStatus& status) {
    const SMBIOS_TablePtr table = smbiosOperations.createSMBIOS_Table();
    status.append(table->getEventStatus());
    const Optional<T> structure = table->findFirstStructureOfType<T>();
    if (!structure.valid()) return Optional<std::string>();
    const Optional<std::string> text = (structure.get().*getter)();
    if (!text.valid()) status.append(Evt::invalidSMBIOS_StringReference);
    return text;
}

}  // namespace

EventStatus SystemConfigurationOperations::getProductName(std::string& name) const {
    EventStatus status;
    const Optional<std::string> text =
        findText(*smbiosOperations, &SystemInformation::getProductName, status);
    if (text.valid()) name = text.get();
    return status;
}

EventStatus SystemConfigurationOperations::getSystemId(std::string& id) const {
    EventStatus status;
    const Optional<std::string> text =
        findText(*smbiosOperations, &ServerSystemIdInformation::getServerSystemId, status);
    if (text.valid()) id = text.get().substr(text.get().size() - std::min<std::size_t>(text.get().size(), 4));
    return status;
}
