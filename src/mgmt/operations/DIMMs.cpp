// Facts about one memory module. The index is the management processor's.
#include "events/Evt.h"
#include "foundation/Utility.h"
#include "mgmt/operations/CommandOperation.h"

namespace Tavo {

namespace {

typedef SMIF::MemoryModuleAccessCommand Access;

// What is read of a module.
constexpr UINT32 SPD = 1;
constexpr UINT32 TEMPERATURE_SENSOR = 2;
constexpr UINT32 POWER_CONTROLLER = 6;
constexpr UINT32 SPD_HUB = 7;

constexpr UINT8 DDR3 = 0x0B;
constexpr UINT8 DDR4 = 0x0C;
constexpr UINT8 DDR5 = 0x12;

/// By the low four bits of the module's density byte.
constexpr const char* DENSITIES[] = {"256 Mb", "512 Mb", "1 Gb", "2 Gb", "4 Gb", "8 Gb", "16 Gb", "32 Gb"};

/// The older generations are read in another way than the newest, and by another set of operations.
enum Generation { UP_TO_DDR4, FROM_DDR5 };

template <typename Read>
EventStatus readModule(const char* signature, CommandFactory& commandFactory, UINT32 index, UINT32 part,
                       Generation generation, const Read& read) {
    return guardOperation(signature, [&](EventStatus& status) {
        const auto command = commandFactory.createMemoryModuleAccessCommand(0, part, index);
        logRunning(signature);
        status = generation == UP_TO_DDR4 ? command->execute() : command->execute_Tavo6();
        if (!status.hasFailureEvents()) read(*command, status);
    });
}

}  // namespace

// Operations that hand out what one getter answers.
#define MODULE_TEXT(operation, type, generation, getter)                                    \
    EventStatus Tavo_Operations::operation(UINT32 index, std::string& text) {               \
        return readModule("virtual EventStatus Tavo::Tavo_Operations::" #operation "(" type \
                          ", std::__cxx11::string&)",                                       \
                          *commandFactory, index, SPD, generation,                          \
                          [&](Access& command, EventStatus&) { text = command.getter(); }); \
    }
#define MODULE_BYTES(operation, getter)                                                           \
    EventStatus Tavo_Operations::operation(UINT32 index, UINT8& first, UINT8& second) {           \
        return readModule("virtual EventStatus Tavo::Tavo_Operations::" #operation                \
                          "(uint32_t, uint8_t&, uint8_t&)",                                       \
                          *commandFactory, index, SPD, FROM_DDR5,                                 \
                          [&](Access& command, EventStatus&) { command.getter(first, second); }); \
    }
#define MODULE_DEVICE(operation, part, getter)                                                       \
    EventStatus Tavo_Operations::operation(UINT32 index, UINT16& vendor, UINT16& revision) {         \
        return readModule("virtual EventStatus Tavo::Tavo_Operations::" #operation                   \
                          "(uint32_t, uint16_t&, uint16_t&)",                                        \
                          *commandFactory, index, part, FROM_DDR5,                                   \
                          [&](Access& command, EventStatus&) { command.getter(vendor, revision); }); \
    }

MODULE_TEXT(getDimmSerialNumber, "UINT32", FROM_DDR5, getSerialNumber)
MODULE_TEXT(getDimmUniqueModuleIdentifier, "UINT32", UP_TO_DDR4, getUniqueModuleIdentifier)
MODULE_TEXT(getDimmModuleType, "UINT32", UP_TO_DDR4, getModuleType)
MODULE_TEXT(getDimmDeviceTypeStr, "uint32_t", FROM_DDR5, getDimmDeviceTypeStr)
MODULE_TEXT(getDimmRevisionCode, "uint32_t", FROM_DDR5, getModuleRevisionCode)
MODULE_BYTES(getDimmManufacturerCode, getManufacturerIdCode)
MODULE_BYTES(getDimmManufacturingDate, getModuleManufacturingDate)
MODULE_BYTES(getDimmDramManufacturerCode, getDramManufacturerIdCode)
MODULE_DEVICE(getDimmMRHubVendorIDandRevID, SPD_HUB, getMRHubVendorIDandRevID)
MODULE_DEVICE(getDimmPMICVendorIDandRevID, POWER_CONTROLLER, getPMICVendorIDandRevID)

EventStatus Tavo_Operations::getDimmTSManfIDandRevID(UINT32 index, UINT16& manufacturer, UINT16& revision,
                                                     UINT16& word) {
    return readModule(
        "virtual EventStatus Tavo::Tavo_Operations::getDimmTSManfIDandRevID(uint32_t, uint16_t&, uint16_t&, "
        "uint16_t&)",
        *commandFactory, index, TEMPERATURE_SENSOR, FROM_DDR5,
        [&](Access& command, EventStatus&) { command.getManfIDandRevID(manufacturer, revision, word); });
}

EventStatus Tavo_Operations::getDimmDeviceType(UINT32 index, UINT8& type) {
    return readModule("virtual EventStatus Tavo::Tavo_Operations::getDimmDeviceType(uint32_t, uint8_t&)",
                      *commandFactory, index, SPD, FROM_DDR5,
                      [&](Access& command, EventStatus&) { type = command.getDimmDeviceType(); });
}

EventStatus Tavo_Operations::getDimmSize(UINT32 index, std::string& size) {
    return readModule(
        "virtual EventStatus Tavo::Tavo_Operations::getDimmSize(uint32_t, std::__cxx11::string&)",
        *commandFactory, index, SPD, UP_TO_DDR4, [&](Access& command, EventStatus&) {
            // The zeros of a module that wasn't decoded would read as "256 Mb".
            const ByteVector image = command.getDimmSpd();
            const bool isDecoded = image.size() > 2 && (image[2] == DDR3 || image[2] == DDR4);
            const UINT8 density = command.getModuleTotalMemoryCapacity();
            size = isDecoded && density < std::size(DENSITIES) ? DENSITIES[density] : "Unknown";
        });
}

EventStatus Tavo_Operations::getDimmManufacturingLocation(UINT32 index, std::string& location) {
    return readModule(
        "virtual EventStatus Tavo::Tavo_Operations::getDimmManufacturingLocation(uint32_t, "
        "std::__cxx11::string&)",
        *commandFactory, index, SPD, FROM_DDR5, [&](Access& command, EventStatus&) {
            location = Utility::hexify(command.getModuleManufacturingLocation(), false);
        });
}

EventStatus Tavo_Operations::getDimmPartNumber(UINT32 index, std::string& partNumber) {
    return readModule(
        "virtual EventStatus Tavo::Tavo_Operations::getDimmPartNumber(uint32_t, std::__cxx11::string&)",
        *commandFactory, index, SPD, FROM_DDR5, [&](Access& command, EventStatus&) {
            // A module that wasn't decoded has zero bytes for a name.
            partNumber = command.getModulePartNumber().c_str();
        });
}

EventStatus Tavo_Operations::getDimmDramStepping(UINT32 index, UINT8& stepping) {
    return readModule("virtual EventStatus Tavo::Tavo_Operations::getDimmDramStepping(uint32_t, uint8_t&)",
                      *commandFactory, index, SPD, FROM_DDR5, [&](Access& command, EventStatus& status) {
                          const UINT8 type = command.getDimmDeviceType();
                          if (type == DDR4 || type == DDR5)
                              stepping = command.getDramStepping();
                          else
                              status.append(Evt::implementsOlderSpecification);
                      });
}

EventStatus Tavo_Operations::getDimmSpd(UINT32 index, ByteVector& image, UINT32& errorCode,
                                        std::string& errorText) {
    constexpr char SIGNATURE[] =
        "virtual EventStatus Tavo::Tavo_Operations::getDimmSpd(UINT32, ByteVector&, UINT32&, "
        "std::__cxx11::string&)";
    return guardOperation(SIGNATURE, [&](EventStatus& status) {
        const auto command = commandFactory->createMemoryModuleAccessCommand(0, SPD, index);
        logRunning(SIGNATURE);
        status.append(command->execute_Tavo6());
        errorCode = command->getErrorCode();
        errorText = command->getErrorString();
        if (!status.hasFailureEvents()) image = command->getDimmSpd();
    });
}

EventStatus Tavo_Operations::writeDimmSpd(UINT32 index, UINT32 offset, UINT32 length, ByteVector data,
                                          UINT32& errorCode, std::string& errorText) {
    constexpr char SIGNATURE[] =
        "virtual EventStatus Tavo::Tavo_Operations::writeDimmSpd(UINT32, UINT32, UINT32, ByteVector, "
        "UINT32&, "
        "std::__cxx11::string&)";
    constexpr UINT32 WRITE_SPD = 3;
    return guardOperation(SIGNATURE, [&](EventStatus& status) {
        const auto command =
            commandFactory->createMemoryModuleAccessCommand(0, WRITE_SPD, index, offset, length, data);
        logRunning(SIGNATURE);
        status = command->execute_Tavo6();
        errorCode = command->getErrorCode();
        errorText = command->getErrorString();
    });
}

}  // namespace Tavo
