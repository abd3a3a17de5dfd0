// Fills records from library objects by tables: which attribute goes into which field, by which conversion.
//
//     constexpr Attribute<BatteryModule> BATTERY_ATTRIBUTES[] = {
//         {"serial_number", into<&BatteryModule::serial_number>},
//         {"max_cap_watts", into<&BatteryModule::max_cap_watts>},
//         {"capacity", into<&BatteryModule::capacity, capacityText>},
//     };
//     return appendRecords(payload, BATTERY_ATTRIBUTES, batteries);
#pragma once

#include <boost/python.hpp>

#include <cstddef>
#include <vector>

#include "mgmt/RIS/Conversions.h"

/// A fresh Optional with the value, if it is of the field's kind: std::string, int, double or unsigned long.
template <typename Value>
Optional<Value> extractPython(const boost::python::object& value) {
    Optional<Value> result;
    if constexpr (std::is_same_v<Value, std::string>)
        extractPythonString(value, result);
    else if constexpr (std::is_same_v<Value, int>)
        extractPythonInt(value, result);
    else if constexpr (std::is_same_v<Value, double>)
        extractPythonDouble(value, result);
    else
        extractPythonUnsignedLongInt(value, result);
    return result;
}

template <typename Record>
struct Attribute {
    const char* name;
    void (*read)(const boost::python::object& value, Record& record);
};

/// Sets a field; one whose value doesn't convert stays as it is.
template <auto field, auto convert = nullptr, typename Record>
void into(const boost::python::object& value, Record& record) {
    typedef std::remove_reference_t<decltype(record.*field)> Value;
    const auto converted = [&] {
        if constexpr (std::is_null_pointer_v<decltype(convert)>)
            return extractPython<Value>(value);
        else
            return convert(value);
    }();
    if (converted.valid()) record.*field = converted;
}

/// Every attribute must exist.
template <typename Record, std::size_t count>
void readAttributes(const boost::python::object& source, const Attribute<Record> (&attributes)[count],
                    Record& record) {
    for (const Attribute<Record>& attribute : attributes) {
        const boost::python::object value = source.attr(attribute.name);
        attribute.read(value, record);
    }
}

/// A record for each element of the list, appended when it is complete. False for anything but a list.
template <typename Record, std::size_t count>
bool appendRecords(const boost::python::object& list, const Attribute<Record> (&attributes)[count],
                   std::vector<Record>& records) {
    return readIfList(list, [&](const boost::python::object& element) {
        Record record = {};
        readAttributes(element, attributes, record);
        records.push_back(record);
    });
}
