/*
 * Produces the properties of a processor package from its SMBIOS records. Properties that are a
 * single field are rows of constants, each pairing a name with a function that formats the field,
 * and one operation class serves them all. Clock speed, hardware path and UUID have classes of
 * their own, because they log more, derive a value or search another record type. Records are
 * fetched when getProperty() runs, not when the operation is constructed.
 */
#include "hwaccess/cpu/discovery/ProcessorRecordProperties.h"

#include <algorithm>

#include "foundation/Debugger.h"
#include "foundation/Utility.h"
#include "model/DevicePropertyNames.h"
#include "smbios/SMBIOS_Table.h"
#include "smbios/TarnexProcessorInformation.h"

namespace cpu {

namespace {

/// The code of Processor Family that refers to Processor Family 2.
constexpr UINT16 SEE_FAMILY_2 = 0xFE;

// Lets text fields go through formatIfAvailable() as numbers do, so that absent fields are treated
// alike.
std::string unchanged(const std::string& text) {
    return text;
}

std::string getFamilyName(UINT16 family) {
    switch (family) {
// The included list expands to one case per entry, so a code entered twice there doesn't compile.
#define PROCESSOR_FAMILY(code, name) \
    case code:                       \
        return name;
#include "hwaccess/cpu/discovery/ProcessorFamilies.def"
#undef PROCESSOR_FAMILY
        default:
            return "Processor Family reserved";
    }
}

std::string formatFamily(const ProcessorInformation& record) {
    return formatIfAvailable(record.getProcessorFamily(), [&](UINT16 family) {
        const Optional<UINT16> family2 = record.getProcessorFamily2();
        // The second field counts only if the first holds 0xFE and the second is present. A first
        // field of 0xFE without the second is looked up as 0xFE itself.
        return getFamilyName(family == SEE_FAMILY_2 && family2.valid() ? family2.get() : family);
    });
}

/// Empty when the designation names no place.
std::string makeHardwarePath(const std::string& designation) {
    // A path in the designation takes precedence; a bare number is used only when there is none.
    const std::string path = Utility::ExtractHardwarePath(designation);
    if (!path.empty()) return "cpusocket-" + path;
    std::string number = Utility::ExtractFirstIntegerNumber(designation);
    if (number.empty()) return "";
    // Drops leading zeros but keeps the last digit: "01" becomes "1". For "00" the search finds
    // nothing, and the limit of size - 1 = 1 leaves "0" instead of an empty text.
    number.erase(0, std::min(number.find_first_not_of('0'), number.size() - 1));
    // A bare number gives only the last part of the path, so "1" becomes "cpusocket-1/1/1".
    return "cpusocket-1/1/" + number;
}

}  // namespace

// The format member is a plain function pointer, so these lambdas can't capture anything and must
// take all they need from the record.
const RecordField RecordFields::CURRENT_SPEED = {
    "ConfiguredCurrentSpeedPropertyOperation", DevicePropertyNames::CONFIGURED_CURRENT_SPEED,
    [](const ProcessorInformation& record) {
        return formatIfAvailable(record.getCurrentSpeed(), formatMegahertz);
    }};
const RecordField RecordFields::MAXIMUM_SPEED = {
    "ConfiguredMaximumSpeedPropertyOperation", DevicePropertyNames::CONFIGURED_MAXIMUM_SPEED,
    [](const ProcessorInformation& record) {
        return formatIfAvailable(record.getMaxSpeed(), formatMegahertz);
    }};
const RecordField RecordFields::SOCKET = {
    "SocketDesignationPropertyOperation", DevicePropertyNames::SOCKET_DESIGNATION,
    [](const ProcessorInformation& record) {
        return formatIfAvailable(record.getSocketDesignation(), unchanged);
    }};
const RecordField RecordFields::SERIAL_NUMBER = {
    "SerialNumberPropertyOperation", DevicePropertyNames::SERIAL_NUMBER,
    [](const ProcessorInformation& record) {
        return formatIfAvailable(record.getSerialNumber(), unchanged);
    }};
const RecordField RecordFields::PROCESSOR_ID = {
    "CPUIDPropertyOperation", DevicePropertyNames::CPUID, [](const ProcessorInformation& record) {
        return formatIfAvailable(record.getProcessorID(), [](UINT64 id) {
            // The cast keeps the lower 32 bits of the 64-bit field: 0x12345678000306F2 is shown as
            // "0x306f2".
            return Utility::formatText("0x%x", static_cast<UINT32>(id));
        });
    }};
// Needs two fields of the record, hence a function of its own instead of a lambda around one
// getter.
const RecordField RecordFields::FAMILY = {"FamilyPropertyOperation", DevicePropertyNames::FAMILY,
                                          formatFamily};

// Both %1% take the row's operation name, so FAMILY is logged as
// "cpu::FamilyPropertyOperation::FamilyPropertyOperation(...)". The row and the SMBIOS operations
// are kept by reference and must outlive this object; the constants in RecordFields do.
RecordFieldPropertyOperation::RecordFieldPropertyOperation(const RecordField& field,
                                                           SMBIOS_Operations& smbiosOperations,
                                                           const ProcessorPackageHandle& package)
    : PackagePropertyOperation(
          Utility::formatText("cpu::%1%::%1%(SMBIOS_Operations&, const cpu::ProcessorPackageHandle&)",
                              field.operation),
          package),
      field(field),
      smbiosOperations(smbiosOperations) {}

Property RecordFieldPropertyOperation::getProperty() {
    return Property(field.name, field.format(getProcessorRecord(smbiosOperations, package)));
}

Property ExternalClockSpeedPropertyOperation::getProperty() {
    const ProcessorInformation record = getProcessorRecord(smbiosOperations, package);
    // An empty record is only logged; the property is returned all the same.
    if (record.size() == 0) dbg::info(0) << "Warning: ExternalClockSpeed Property Not Found!" << std::endl;
    return Property(DevicePropertyNames::EXTERNAL_CLOCK_SPEED,
                    formatIfAvailable(record.getExternalClock(), formatMegahertz));
}

HardwarePathPropertyOperation::HardwarePathPropertyOperation(SMBIOS_Operations& smbiosOperations,
                                                             const ProcessorPackageHandle& package)
    : PackagePropertyOperation(
          "cpu::HardwarePathPropertyOperation::HardwarePathPropertyOperation(SMBIOS_Operations&, const "
          "cpu::ProcessorPackageHandle&)",
          package),
      smbiosOperations(smbiosOperations) {}

Property HardwarePathPropertyOperation::getProperty() {
    const Optional<std::string> designation =
        getProcessorRecord(smbiosOperations, package).getSocketDesignation();
    if (designation.valid()) dbg::info(0) << " Before socket validation " << std::endl;
    // A missing designation and one without a path or number both end as an empty path, and so as
    // the same property value. Only the log line below tells them apart.
    const std::string path = designation.valid() ? makeHardwarePath(designation) : "";
    dbg::info(0) << "hwPath for CPU with handle '" << package.getSMBIOS_StructureHandle().getValue() << "': "
                 << (!designation.valid() ? "NOT AVAILABLE - invalid Handle"
                     : path.empty()       ? "NOT AVAILABLE - not found in SMBIOS"
                                          : path)
                 << std::endl;
    return Property(DevicePropertyNames::HARDWARE_PATH, path.empty() ? Property::NOT_AVAILABLE : path);
}

ProcessorUUID_PropertyOperation::ProcessorUUID_PropertyOperation(const ProcessorPackageHandle& package,
                                                                 SMBIOS_Operations& smbiosOperations)
    : PackagePropertyOperation(
          "cpu::ProcessorUUID_PropertyOperation::ProcessorUUID_PropertyOperation(const "
          "cpu::ProcessorPackageHandle&, SMBIOS_Operations&)",
          package),
      smbiosOperations(smbiosOperations) {}

Property ProcessorUUID_PropertyOperation::getProperty() {
    const SMBIOS_StructureHandle handle = package.getSMBIOS_StructureHandle();
    const SMBIOS_TablePtr table = smbiosOperations.createSMBIOS_Table();
    // These records aren't indexed by package: each names the type-4 record it belongs to, so the
    // search compares that with the package's handle.
    for (const auto& record : table->findStructuresOfType<TarnexProcessorInformation>()) {
        const Optional<UINT16> type4Handle = record.getType4Handle();
        // A default handle matches nothing, even if a record holds the same value; otherwise a
        // package without a known record could get another one's UUID.
        if (handle == SMBIOS_StructureHandle() || !type4Handle.valid() ||
            type4Handle.get() != handle.getValue())
            continue;
        const Optional<UINT64> uuid = record.getProcessorUUID();
        dbg::info(0) << "optionalProcessorUUID: " << uuid << std::endl;
        dbg::info(0) << "optionalType4Handle: " << type4Handle << std::endl;
        // A matching record without a UUID doesn't end the search, as a later one may have it.
        if (!uuid.valid()) continue;
        // Upper-case hexadecimal without prefix or padding: 0x00AB12 gives "AB12".
        const std::string text = Utility::formatText("%X", uuid.get());
        dbg::info(0) << "processorUUID: " << text << std::endl;
        return Property(DevicePropertyNames::PROCESSOR_UUID, text);
    }
    return Property(DevicePropertyNames::PROCESSOR_UUID, Property::NOT_AVAILABLE);
}

}  // namespace cpu
