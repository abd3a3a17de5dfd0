#include "mgmt/RIS/Conversions.h"

#include <boost/python.hpp>

namespace python = boost::python;

namespace {

/// Boost takes bytes for a text, and throws if they aren't UTF-8.
template <typename T>
void extractInto(Optional<T>& result, const python::object& value) {
    const python::extract<T> extracted(value);
    if (extracted.check() && !PyBytes_Check(value.ptr())) result = extracted();
}

}  // namespace

void extractPythonString(python::object value, Optional<std::string>& result) {
    Optional<std::wstring> wide;
    extractInto(wide, value);
    if (!wide.valid()) return;
    std::string narrow;
    convertWstring(wide, narrow);
    result = narrow;
}

std::string extractPythonString(python::object value) {
    Optional<std::string> text;
    extractPythonString(value, text);
    return text.valid() ? text.get() : "";
}

bool readIfText(const python::object& value, std::string& text) {
    Optional<std::string> read;
    extractPythonString(value, read);
    if (read.valid()) text = read;
    return read.assigned();
}

void extractPythonInt(python::object value, Optional<int>& result) {
    extractInto(result, value);
}

void extractPythonDouble(python::object value, Optional<double>& result) {
    extractInto(result, value);
}

void extractPythonUnsignedLongInt(python::object value, Optional<unsigned long>& result) {
    extractInto(result, value);
}

void convertWstring(std::wstring wide, std::string& narrow) {
    narrow.assign(wide.begin(), wide.end());
}

std::string pythonText(const python::object& value) {
    return python::extract<std::string>(python::str(value));
}

std::string pythonTextUnlessNone(const python::object& value) {
    return value.is_none() ? "" : pythonText(value);
}

void readList(const python::object& list, const ElementReader& read) {
    const python::list elements = python::extract<python::list>(list);
    for (python::ssize_t index = 0; index < python::len(elements); ++index) {
        const python::object element = elements[index];
        read(element);
    }
}

bool readIfList(const python::object& value, const ElementReader& read) {
    if (!python::extract<python::list>(value).check()) return false;
    readList(value, read);
    return true;
}

void readDictionary(const python::object& dictionary, const EntryReader& read) {
    const python::dict entries = python::extract<python::dict>(dictionary);
    // Boost's own items() is wrong for subclasses, such as ordered dictionaries.
    readList(python::list(entries.attr("items")()), [&](const python::object& entry) {
        const python::object key = entry[0], value = entry[1];
        read(pythonText(key), pythonText(value));
    });
}
