// Fills records from library objects by tables: which attribute goes into which field, by which conversion.
//
//     constexpr Attribute<BatteryModule> BATTERY_ATTRIBUTES[] = {
//         {"serial_number", into<&BatteryModule::serial_number>},
//         {"max_cap_watts", into<&BatteryModule::max_cap_watts>},
//         {"capacity", into<&BatteryModule::capacity, capacityText>},
//     };
//     return appendRecords(payload, BATTERY_ATTRIBUTES, batteries);
//
// Where a payload of another kind is an error: readList(payload, appendTo(batteries, BATTERY_ATTRIBUTES)).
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

/// A Python error for a value of another kind.
template <typename Value>
Value requirePython(const boost::python::object& value) {
    const boost::python::extract<Value> extracted(value);
    if (!extracted.check() || PyBytes_Check(value.ptr())) {
        PyErr_SetString(PyExc_TypeError, "The management library answers a value of another kind");
        boost::python::throw_error_already_set();
    }
    return extracted();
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
                    std::type_identity_t<Record>& record) {
    for (const Attribute<Record>& attribute : attributes) {
        const boost::python::object value = source.attr(attribute.name);
        attribute.read(value, record);
    }
}

/// The same for a field inside a field.
template <auto part, auto field, auto convert = nullptr, typename Record>
void intoPart(const boost::python::object& value, Record& record) {
    into<field, convert>(value, record.*part);
}

/// For readList and readIfList: a record for each element, appended when all tables are read.
template <typename Record, std::size_t... counts>
ElementReader appendTo(std::vector<Record>& records, const Attribute<Record> (&... attributes)[counts]) {
    return [&](const boost::python::object& element) {
        Record record = {};
        (readAttributes(element, attributes, record), ...);
        records.push_back(record);
    };
}

/// False for anything but a list.
template <typename Record, std::size_t count>
bool appendRecords(const boost::python::object& list, const Attribute<Record> (&attributes)[count],
                   std::vector<Record>& records) {
    return readIfList(list, appendTo(records, attributes));
}
