#pragma once

#include <string>
#include <vector>

#include "foundation/Types.h"

namespace Tavo::FRU {

/// The first bytes of a maker's own record.
struct MultiRecord_MEZZ_HEADER_ {
    UINT8 manufacturerId[3] = {};
    UINT8 subType = 0;
};

struct BladeConfigStaticSection {
    MultiRecord_MEZZ_HEADER_ header;
    UINT8 data[44] = {};
};
static_assert(sizeof(BladeConfigStaticSection) == 48);

struct PortNameHeader {
    UINT8 functionNumber : 3 = 0;
    UINT8 reserved : 1 = 0;
    UINT8 physicalPortNumber : 4 = 0;  // 15 closes a level of the list
};

struct PortName {
    PortNameHeader header;
    std::string name;
};

/// The ports of a blade server's adapter, and their world-wide identifiers.
class BladeConfigMultiRecord {
public:
    virtual ~BladeConfigMultiRecord() {}
    virtual std::vector<ByteVector> getWWIDs() const { return wwids; }
    virtual bool checkValid() const { return valid; }

    /// Keeps the entries that are whole; a record that ends within one isn't valid.
    virtual void parse(ByteVector& data, std::size_t recordLength);
    /// Only the static section.
    virtual void parseConfig(ByteVector& data, std::size_t recordLength);

    BladeConfigStaticSection staticSection;
    std::vector<PortName> portNames;
    std::vector<ByteVector> wwids;

private:
    bool valid = false;
};

}  // namespace Tavo::FRU
