// Python values as values of the component.
//
// There are two kinds of text. The `extract` functions and convertWstring keep the low 8 bits of each
// character; pythonText gives UTF-8.
#pragma once

#include <boost/function.hpp>

#include <string>

#include "foundation/Optional.h"

namespace boost::python::api {
class object;
}

// Each sets its result only for a value of the matching kind. A number that doesn't fit throws.
void extractPythonString(boost::python::api::object value, Optional<std::string>& result);
void extractPythonInt(boost::python::api::object value, Optional<int>& result);
void extractPythonDouble(boost::python::api::object value, Optional<double>& result);
void extractPythonUnsignedLongInt(boost::python::api::object value, Optional<unsigned long>& result);
/// Empty for anything but a text.
std::string extractPythonString(boost::python::api::object value);
/// Sets the text and returns true only if it is one.
bool readIfText(const boost::python::api::object& value, std::string& text);

void convertWstring(std::wstring wide, std::string& narrow);

/// What Python's str() makes of any value, as UTF-8.
std::string pythonText(const boost::python::api::object& value);
/// The same, but empty for None.
std::string pythonTextUnlessNone(const boost::python::api::object& value);

typedef boost::function<void(const boost::python::api::object& element)> ElementReader;
/// Throws a Python error for anything but a list.
void readList(const boost::python::api::object& list, const ElementReader& read);
/// Reads and returns true only if it is one.
bool readIfList(const boost::python::api::object& value, const ElementReader& read);

typedef boost::function<void(const std::string& key, const std::string& value)> EntryReader;
/// Throws a Python error for anything but a dictionary. Keys and values are texts as pythonText gives them.
void readDictionary(const boost::python::api::object& dictionary, const EntryReader& read);
