// The decoded SMBIOS table: its structures in order and everything that was wrong with them. It never
// changes.
#pragma once

#include <boost/core/demangle.hpp>
#include <boost/noncopyable.hpp>
#include <boost/shared_ptr.hpp>

#include <cstddef>
#include <string>
#include <typeinfo>
#include <vector>

#include "events/EventStatus.h"
#include "foundation/Debugger.h"
#include "foundation/Optional.h"
#include "smbios/DecimalString.h"
#include "smbios/SMBIOS_Structure.h"

class SMBIOS_Table : boost::noncopyable {
public:
    typedef std::vector<SMBIOS_StructurePtr>::const_iterator const_iterator;

    /// A damaged table keeps the structures before the damage and gets a failure event.
    SMBIOS_Table(const ByteVector& rawTable, UINT8 majorVersion, UINT8 minorVersion);
    virtual ~SMBIOS_Table() {}

    virtual DecimalString getSMBIOS_Version() const { return version; }
    virtual std::size_t size() const { return structures.size(); }
    virtual const_iterator begin() const { return structures.begin(); }
    virtual const_iterator end() const { return structures.end(); }
    virtual EventStatus getEventStatus() const { return eventStatus; }
    /// Empty when the server doesn't tell.
    virtual std::string getServerSystemId() const;

    // Copies of the structures that are of class T.
    template <typename T>
    std::vector<T> findStructuresOfType() const;
    template <typename T>
    Optional<T> findFirstStructureOfType() const;
    /// Empty, too, when the first structure with this handle is of another class.
    template <typename T>
    Optional<T> findStructureTypeByHandle(const SMBIOS_StructureHandle& handle) const;

private:
    void readStructures(const ByteVector& rawTable);

    DecimalString version;
    std::vector<SMBIOS_StructurePtr> structures;
    EventStatus eventStatus;
};

typedef boost::shared_ptr<SMBIOS_Table> SMBIOS_TablePtr;

template <typename T>
std::vector<T> SMBIOS_Table::findStructuresOfType() const {
    std::vector<T> found;
    for (const SMBIOS_StructurePtr& structure : *this)
        if (const T* const match = dynamic_cast<const T*>(structure.get())) found.push_back(*match);
    return found;
}

template <typename T>
Optional<T> SMBIOS_Table::findFirstStructureOfType() const {
    Optional<T> found;
    for (const SMBIOS_StructurePtr& structure : *this)
        if (const T* const match = dynamic_cast<const T*>(structure.get())) {
            found = *match;
            break;
        }
    return found;
}

template <typename T>
Optional<T> SMBIOS_Table::findStructureTypeByHandle(const SMBIOS_StructureHandle& handle) const {
    Optional<T> found;
    for (const SMBIOS_StructurePtr& structure : *this) {
        const SMBIOS_Structure& candidate = *structure;
        if (!(candidate.getHandle() == handle)) continue;
        if (const T* const match = dynamic_cast<const T*>(&candidate))
            found = *match;
        else
            dbg::err(0) << "Found SMBIOS structure with specified handle, but incorrect type. handle: "
                        << handle << ", expected type: " << boost::core::demangle(typeid(T).name())
                        << ", actual type: " << boost::core::demangle(typeid(candidate).name()) << std::endl;
        break;
    }
    return found;
}
