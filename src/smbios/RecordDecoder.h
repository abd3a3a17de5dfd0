// Reads a structure's bytes by the layout of its type and keeps the properties: the core of every record
// class.
#pragma once

#include <string>
#include <vector>

#include "events/EventStatus.h"
#include "foundation/Optional.h"
#include "smbios/DecimalString.h"
#include "smbios/SMBIOS_Property.h"

struct Field;
struct RecordLayout;

/// A getter's answer. Becomes an Optional of exactly the property's type, empty without a property.
class FoundProperty {
public:
    explicit FoundProperty(const SMBIOS_Property* property) : property(property) {}

    /// Throws boost::bad_get for another type.
    template <typename T>
    operator Optional<T>() const {
        Optional<T> result;
        if (property) result = boost::get<T>(property->getValue());
        return result;
    }

private:
    const SMBIOS_Property* property;
};

class RecordDecoder {
public:
    RecordDecoder() = default;
    /// Throws std::invalid_argument for a malformed record and for one of another type. A field that the
    /// formatted area doesn't hold whole gives no property.
    RecordDecoder(UINT8 type, const RecordLayout& layout, const ByteVector& formattedArea,
                  const std::vector<std::string>& strings, const DecimalString& version);

    FoundProperty find(const char* name) const;
    const SMBIOS_StructureHandle& getHandle() const { return handle; }
    const std::vector<SMBIOS_Property>& getProperties() const { return properties; }
    const EventStatus& getEventStatus() const { return eventStatus; }

private:
    SMBIOS_StructureHandle handle = 0;
    std::vector<SMBIOS_Property> properties;
    EventStatus eventStatus;
};
