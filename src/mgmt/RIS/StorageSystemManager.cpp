/*
 * Asks the library about storage batteries and orders the creation or deletion of a controller's
 * volumes. Each query describes its library call in a LibraryCall and leaves the work to call(),
 * with a lambda where the payload is wanted. The two volume orders take their common part from
 * volumeOrder() and add what is their own before they pass it on.
 */
#include "mgmt/RIS/StorageSystemManager.h"

#include <boost/python.hpp>

#include "events/Errors.h"
#include "mgmt/RIS/PythonError.h"
#include "mgmt/RIS/RecordReader.h"

namespace python = boost::python;

namespace {

// Each row pairs the name of a library attribute with the function that stores its value, so a
// further battery value needs a row here and a field in BatteryModule.
constexpr Attribute<BatteryModule> BATTERY_ATTRIBUTES[] = {
    {"product_name", into<&BatteryModule::product_name>},
    {"serial_number", into<&BatteryModule::serial_number>},
    {"spare_part_number", into<&BatteryModule::spare_part_number>},
    {"model", into<&BatteryModule::model>},
    {"firmware_version", into<&BatteryModule::firmware_version>},
    {"max_cap_watts", into<&BatteryModule::max_cap_watts>},
    {"charge_level_percent", into<&BatteryModule::charge_level_percent>},
    {"health", into<&BatteryModule::health>},
    {"state", into<&BatteryModule::state>},
    {"remaining_charge_time", into<&BatteryModule::remaining_charge_time>},
};

/// An order for volumes. Without an identifier it would reach no controller, or all of them.
LibraryCall volumeOrder(const char* signature, const char* method, const std::string& controllerID) {
    // The captures are copies because the lambda leaves this function inside the returned
    // LibraryCall and outlives its parameters.
    const auto requireIdentifier = [signature, controllerID] {
        if (controllerID.empty())
            throw err::SoftwareInvalidArgument(signature, "The storage controller has no identifier",
                                               "controllerID", controllerID);
    };
    return {.signature = signature,
            .method = method,
            .argument = controllerID,
            .entryLine = "%s",
            .precondition = requireIdentifier,
            .statusLine = "%s statusCode = ",
            .reportsRefusal = true,
            .refusalIsFailure = true};
}

}  // namespace

StorageSystemManager::StorageSystemManager(python::object system) {
    printPythonErrorsOf([&] { attach(system, LUMRA_STORAGE_SYSTEM_MANAGER_CLASS_NAME); });
}

// The lambda returns nothing, so call() isn't told how the reading of the list went.
EventStatus StorageSystemManager::getBatteryModuleList(BatteryModuleList& batteries) {
    return call(
        {.signature = "EventStatus StorageSystemManager::getBatteryModuleList(BatteryModuleList&)",
         .method = "get_battery_list",
         .statusLine = "%s statusCode = ",
         .successLine = "%s RIS call successful for get_battery_list: ",
         .reportsRefusal = true},
        [&](const python::object& payload) { readList(payload, appendTo(batteries, BATTERY_ATTRIBUTES)); });
}

// The reply is assigned only inside the lambda. It keeps the caller's text if call() doesn't get
// that far.
EventStatus StorageSystemManager::createVolumeForStorageController(std::string controllerID,
                                                                   std::string& reply) {
    LibraryCall order = volumeOrder(
        "EventStatus StorageSystemManager::createVolumeForStorageController(std::__cxx11::string, "
        "std::__cxx11::string&)",
        "do_volume_creation", controllerID);
    order.successLine = "%s RIS call successful, Storage Controller Logical Volume created successfully. = ";
    return call(order, [&](const python::object& payload) { reply = requirePython<std::string>(payload); });
}

EventStatus StorageSystemManager::deleteAllVolumeForStorageController(std::string controllerID) {
    LibraryCall order = volumeOrder(
        "EventStatus StorageSystemManager::deleteAllVolumeForStorageController(std::__cxx11::string)",
        "delete_all_volumes_for_controller_id", controllerID);
    order.successLine =
        "%s RIS call successful, Storage Controller Logical Volumes have successfully been deleted. ";
    // Set here and not in volumeOrder(), since there it would apply to the creation of volumes
    // too.
    order.otherSuccessCode = 40;
    // No function for the payload is passed, so the caller learns the outcome from the EventStatus
    // alone.
    return call(order);
}
