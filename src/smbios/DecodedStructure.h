// What all record classes share. A record class adds the layout of its type and one getter a property.
#pragma once

#include "smbios/RecordDecoder.h"
#include "smbios/SMBIOS_Structure.h"

template <UINT8 NUMBER>
class DecodedStructure : public SMBIOS_Structure {
public:
    static constexpr UINT8 TYPE = NUMBER;

    UINT8 getType() const override { return TYPE; }
    SMBIOS_StructureHandle getHandle() const override { return record.getHandle(); }
    std::size_t size() const override { return record.getProperties().size(); }
    const_iterator begin() const override { return record.getProperties().begin(); }
    const_iterator end() const override { return record.getProperties().end(); }
    EventStatus getEventStatus() const override { return record.getEventStatus(); }

protected:
    /// For constructors. Throws std::invalid_argument for a malformed record and for one of another type.
    void decode(const RecordLayout& layout, const ByteVector& formattedArea,
                const std::vector<std::string>& strings, const DecimalString& version) {
        record = RecordDecoder(TYPE, layout, formattedArea, strings, version);
    }

    FoundProperty get(const char* name) const { return record.find(name); }

private:
    RecordDecoder record;
};
