// How the fields of a structure type are laid out. For the sources of the record classes only.
#pragma once

#include <cstddef>
#include <span>

#include "foundation/Types.h"

enum FieldKind {
    BYTE,
    WORD,
    DWORD,
    QWORD,
    FLAG,             // true when a bit of the mask is set
    HANDLE,           // a structure handle; other handles are plain words
    TEXT,             // the number of a string; a number without a string is reported
    UNREPORTED_TEXT,  // the same without the report
    REPORTED_ONLY,    // the report without a property
    DIGITS            // the decimal numbers of all bytes, run together
};

struct Field {
    const char* name;
    FieldKind kind;
    std::size_t offset;
    std::size_t width = 0;     // in bytes, where it isn't the kind's own
    UINT64 mask = ~UINT64(0);  // within the whole field; its lowest bit becomes bit 0
};

struct ExpectedLength {
    const char* version;
    std::size_t length;
};

struct RecordLayout {
    const char* name;                         // begins the text about a record of another type
    std::span<const Field> fields;            // in the order of the properties
    std::span<const ExpectedLength> lengths;  // newest version first; the last row, "", holds for all older
    /// Logged with the type, the version, the expected and the actual length.
    const char* lengthLine =
        "An SMBIOS structure length is incorrect. %1%\t%2%expected length=%3%actual length=%4%";
};
