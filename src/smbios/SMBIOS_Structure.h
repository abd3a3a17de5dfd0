// One structure of the SMBIOS table, decoded into named properties. It never changes.
#pragma once

#include <boost/shared_ptr.hpp>

#include <cstddef>
#include <string>
#include <vector>

#include "events/EventStatus.h"
#include "smbios/SMBIOS_Property.h"

class SMBIOS_Structure {
public:
    typedef std::vector<SMBIOS_Property>::const_iterator const_iterator;

    virtual ~SMBIOS_Structure() {}
    virtual UINT8 getType() const = 0;
    virtual SMBIOS_StructureHandle getHandle() const = 0;
    virtual std::size_t size() const = 0;
    virtual const_iterator begin() const = 0;
    virtual const_iterator end() const = 0;
    /// What was wrong with the structure's fields.
    virtual EventStatus getEventStatus() const = 0;

    /// Throws std::invalid_argument for a short or wrongly measured formatted area and for an empty string.
    static void checkForValidArguments(const ByteVector& formattedArea,
                                       const std::vector<std::string>& strings);
};

typedef boost::shared_ptr<SMBIOS_Structure> SMBIOS_StructurePtr;
