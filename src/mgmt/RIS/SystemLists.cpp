/*
 * Fills the caller's records with what the library tells about firmware, health, USB ports, fan
 * rotors, devices, expanders and backplane controllers. Constant tables tie attribute names to
 * record fields, and shared readers walk through them; the tables for expanders and backplanes
 * also carry labels, because their values are logged while they are read. Each query gives call()
 * the name of a library method and a lambda for the payload, and all lambdas but the one for
 * health return the reader's result. For backplanes the location must be read before
 * splitLocation() can take it apart.
 */
#include <boost/python.hpp>
#include <boost/regex.hpp>

#include "foundation/Debugger.h"
#include "foundation/Lasting.h"
#include "mgmt/RIS/RecordReader.h"
#include "mgmt/RIS/System.h"

namespace python = boost::python;

namespace {

/// The entry has a method for each value, which answers like all methods of the library.
template <auto field>
void callInto(const python::object& method, FirmwareRecord& record) {
    // What arrives here is the method found under the attribute's name, not a value. It is called
    // without arguments, payloadOf() unwraps the answer, and into<field> then stores the payload
    // as it would a plain attribute.
    into<field>(payloadOf(method()), record);
}

// These names belong to methods, so the rows need callInto; a plain into would be handed the
// method object itself.
constexpr Attribute<FirmwareRecord> FIRMWARE_ATTRIBUTES[] = {
    {"get_name", callInto<&FirmwareRecord::name>},
    {"get_version_string", callInto<&FirmwareRecord::versionString>},
    {"get_device_context", callInto<&FirmwareRecord::deviceContext>},
    {"get_device_class", callInto<&FirmwareRecord::deviceClass>},
};

// These attributes belong to the payload itself. There is one set of them for the whole server,
// not one for each entry of a list.
constexpr Attribute<HealthStatus> HEALTH_ATTRIBUTES[] = {
    {"bios_or_hardware_health", into<&HealthStatus::biosOrHardwareHealth>},
    {"fans", into<&HealthStatus::fans>},
    {"memory", into<&HealthStatus::memory>},
    {"network", into<&HealthStatus::network>},
    {"power_supplies", into<&HealthStatus::powerSupplies>},
    {"processors", into<&HealthStatus::processors>},
    {"vantis_battery", into<&HealthStatus::vantisBattery>},
    {"storage", into<&HealthStatus::storage>},
    {"temperatures", into<&HealthStatus::temperatures>},
};

constexpr Attribute<UsbPortRecord> USB_PORT_ATTRIBUTES[] = {
    {"name", into<&UsbPortRecord::name>},
    {"location", into<&UsbPortRecord::location>},
    {"speed_capability", into<&UsbPortRecord::speedCapability>},
};

constexpr Attribute<DeviceInventoryRecord> DEVICE_ATTRIBUTES[] = {
    {"name", into<&DeviceInventoryRecord::name>},
    {"device_type", into<&DeviceInventoryRecord::deviceType>},
    {"manufacturer", into<&DeviceInventoryRecord::manufacturer>},
    {"location", into<&DeviceInventoryRecord::location>},
    {"firmware_version", into<&DeviceInventoryRecord::firmwareVersion>},
    {"part_number", into<&DeviceInventoryRecord::partNumber>},
    {"product_part_number", into<&DeviceInventoryRecord::productPartNumber>},
    {"product_version", into<&DeviceInventoryRecord::productVersion>},
    {"serial_number", into<&DeviceInventoryRecord::serialNumber>},
    {"status_health", into<&DeviceInventoryRecord::statusHealth>},
};

/// A text that is written to the log as soon as it is read.
template <typename Record>
struct LoggedText {
    const char* attribute;
    std::string Record::*field;
    // Written directly in front of the value with nothing between them, so a label has to bring
    // its own colon.
    const char* label;
};

template <typename Record, std::size_t count>
void readLogged(const python::object& entry, const LoggedText<Record> (&texts)[count], Record& record) {
    // The array's length is deduced, so a table can grow without a change here. A text that
    // readIfText() turns down isn't logged, and the loop goes on with the next one.
    for (const LoggedText<Record>& text : texts)
        if (readIfText(entry.attr(text.attribute), record.*text.field))
            dbg::info(0) << text.label << record.*text.field << std::endl;
}

constexpr LoggedText<ExpanderDeviceRecord> EXPANDER_TEXTS[] = {
    {"name", &ExpanderDeviceRecord::name, "SRR system - Server Device Record Part Number:"},
    {"location", &ExpanderDeviceRecord::location, "SRR system - Server Device Record location:"},
};

constexpr LoggedText<NVMeBackplanePic> BACKPLANE_TEXTS[] = {
    {"name", &NVMeBackplanePic::name, "System Backplane Device Record name:"},
    {"product_version", &NVMeBackplanePic::productVersion, "System Backplane Device Record product_version:"},
    {"serial_number", &NVMeBackplanePic::serialNumber, "System Backplane Device Record serial_number:"},
    {"device_type", &NVMeBackplanePic::deviceType, "System Backplane Device Record device_type:"},
    {"location", &NVMeBackplanePic::location, "System Backplane Device Record location:"},
};

// Kept apart from BACKPLANE_TEXTS because splitLocation() runs between the two. Its log line thus
// comes right after the location and before these values.
constexpr LoggedText<NVMeBackplanePic> MORE_BACKPLANE_TEXTS[] = {
    {"part_number", &NVMeBackplanePic::partNumber, "System Backplane Device Record part_number:"},
    {"status_state", &NVMeBackplanePic::statusState, "System Backplane Device Record status_state:"},
    {"status_health", &NVMeBackplanePic::statusHealth, "System Backplane Device Record status_health:"},
    {"product_part_number", &NVMeBackplanePic::productPartNumber,
     "System Backplane Device Record product_part_number:"},
    {"firmware_version", &NVMeBackplanePic::firmwareVersion,
     "System Backplane Device Record firmware_version:"},
};

// Takes a location apart into slot, port and box and derives the connection type. For example,
// "Slot=3:Port=2I:Box=1" gives slot 3, port 2I, box 1 and "Controller", while "Box=4" sets only
// the box and "Local". A location that fits no form changes nothing and isn't logged.
void splitLocation(NVMeBackplanePic& controller) {
    typedef std::string NVMeBackplanePic::*Field;
    struct Form {
        boost::regex location;
        std::vector<Field> fields;  // of the groups
        const char* connectionType;
        // Used only for the log; the form with an empty name is matched silently.
        const char* name;
    };
    const Field slot = &NVMeBackplanePic::slot, port = &NVMeBackplanePic::port, box = &NVMeBackplanePic::box;
    // Being static, the list is built at the first call, so the expressions aren't compiled again
    // for each controller. The number of fields in a form must not exceed the number of groups in
    // its expression, and their order must be the same.
    static const auto& FORMS = *lasting(std::vector<Form>{
        {boost::regex("Slot=([0-9]+):Port=([0-9a-zA-Z]+):Box=([0-9]+)"), {slot, port, box}, "Controller", ""},
        {boost::regex("Port=([\\w\\W]+):Box=([0-9]+)"), {port, box}, "Local", "Port and Box"},
        {boost::regex("Box=([0-9]+)"), {box}, "Local", "Box only"},
        {boost::regex("Embedded:Port=([\\w\\W]+):Box=([0-9]+)"),
         {port, box},
         "Local",
         "Embedded Port and Box"},
    });
    for (const Form& form : FORMS) {
        boost::smatch match;
        // The whole location has to match, not just a part of it. As each form starts with a
        // different word, at most one can fit, and their order doesn't decide the result. The port
        // in the second and fourth forms may hold any characters: "Port=1:Box=2:Box=3" gives port
        // "1:Box=2" and box 3.
        if (!boost::regex_match(controller.location, match, form.location)) continue;
        if (*form.name)
            dbg::info(0) << "System Backplane Device matched " << form.name
                         << " location format:" << std::endl;
        // Group 0 is the whole match, hence the shift by one. For "Port=2I:Box=1", match[1] goes
        // to port and match[2] to box.
        for (std::size_t group = 0; group < form.fields.size(); ++group)
            controller.*form.fields[group] = match[group + 1];
        controller.connectionType = form.connectionType;
        return;
    }
}

}  // namespace

// The version isn't cleared beforehand, so the caller's text survives if the lambda doesn't run.
EventStatus System::getInnovationEngineVersion(std::string& version) {
    return call({.signature = "virtual EventStatus System::getInnovationEngineVersion(std::__cxx11::string&)",
                 .method = "get_innovation_engine_version"},
                [&](const python::object& payload) { return readIfText(payload, version); });
}

EventStatus System::getFirmwareList(FirmwareRecords& firmware) {
    // Emptied before the call, so a failure leaves an empty list and not the entries of an earlier
    // query.
    firmware.clear();
    return call(
        {.signature = "virtual EventStatus System::getFirmwareList(FirmwareRecords&)",
         .method = "get_firmware_list",
         .statusLine =
             "statusCode = boost::python::extract<int>(firmwareListMethodReturn[0].attr(status_code))"},
        [&](const python::object& payload) { return appendRecords(payload, FIRMWARE_ATTRIBUTES, firmware); });
}

EventStatus System::getHealthStatus(HealthStatus& health) {
    // The payload is a single object, so its attributes are read directly and no list is expected.
    return call({.signature = "virtual EventStatus System::getHealthStatus(HealthStatus&)",
                 .method = "get_health_status"},
                [&](const python::object& payload) { readAttributes(payload, HEALTH_ATTRIBUTES, health); });
}

EventStatus System::getUsbPortList(UsbPortRecords& ports) {
    ports.clear();
    return call(
        {.signature = "virtual EventStatus System::getUsbPortList(UsbPortRecords&)",
         .method = "get_usb_ports_collection",
         .statusLine =
             "statusCode = boost::python::extract<int>(firmwareListMethodReturn[0].attr(status_code))"},
        [&](const python::object& payload) { return appendRecords(payload, USB_PORT_ATTRIBUTES, ports); });
}

EventStatus System::getFansRotorCount(std::map<int, int>& rotorCounts) {
    return call({.signature = "virtual EventStatus System::getFansRotorCount(std::map<int, int>&)",
                 .method = "get_fans_rotor_type"},
                [&](const python::object& payload) {
                    return readIfList(payload, [&](const python::object& fan) {
                        const Optional<int> number = extractPython<int>(fan.attr("fan_number"));
                        const std::string type = extractPythonString(fan.attr("rotor_type"));
                        // A fan of type "Dual" with number 3 gives rotorCounts[3] = 2, and "Quad"
                        // gives 4. Any other type yields 0 and is skipped, so an entry already in
                        // the map for that fan stays.
                        const int count = type == "Dual" ? 2 : type == "Quad" ? 4 : 0;
                        // A fan whose number can't be read is filed under 0. A number that is
                        // already in the map gets the new count.
                        if (count != 0) rotorCounts[number.valid() ? number.get() : 0] = count;
                    });
                });
}

EventStatus System::getDeviceCollection(DeviceInventoryList& devices) {
    return call(
        {.signature = "virtual EventStatus System::getDeviceCollection(DeviceInventoryList&)",
         .method = "get_server_device_collection",
         .statusLine =
             "statusCode = boost::python::extract<int>(deviceEntryListMethodReturn[0].attr(status_code)): "},
        [&](const python::object& payload) { return appendRecords(payload, DEVICE_ATTRIBUTES, devices); });
}

EventStatus System::detectExpander(ExpanderDeviceRecords& expanders) {
    expanders.clear();
    return call(
        {.signature = "virtual EventStatus System::detectExpander(ExpanderDeviceRecords&)",
         .method = "get_expander_device",
         .statusLine =
             "statusCode = boost::python::extract<int>(firmwareListMethodReturn[0].attr(status_code))"},
        [&](const python::object& payload) {
            return readIfList(payload, [&](const python::object& entry) {
                // A fresh record for each entry, so no text is carried over from the one before.
                // It is added even if neither text could be read.
                ExpanderDeviceRecord expander;
                readLogged(entry, EXPANDER_TEXTS, expander);
                expanders.push_back(expander);
            });
        });
}

EventStatus System::getNVMeBackplanePicList(BackplanePICList& controllers) {
    controllers.clear();
    return call({.signature = "virtual EventStatus System::getNVMeBackplanePicList(BackplanePICList&)",
                 .method = "get_backplane_devices",
                 .statusLine = "statusCode = boost::python::extract<int>(nvmeBackplanePicListMethodReturn[0]."
                               "attr(status_code)): "},
                [&](const python::object& payload) {
                    return readIfList(payload, [&](const python::object& entry) {
                        NVMeBackplanePic controller;
                        readLogged(entry, BACKPLANE_TEXTS, controller);
                        // Must stand after the first group of texts, which supplies the location,
                        // and is skipped when there is none to split.
                        if (!controller.location.empty()) splitLocation(controller);
                        readLogged(entry, MORE_BACKPLANE_TEXTS, controller);
                        controllers.push_back(controller);
                    });
                });
}
