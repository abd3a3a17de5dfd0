/*
 * Reads the chassis, board and product areas front to back: fixed bytes first, then fields that
 * carry their own length. Each parse method runs one AreaReader over its copy of the area, and the
 * reader's position links the steps, so the order of the reads has to match the layout of the
 * data. Only the checksum is found by the area's length instead.
 */
#include "mgmt/FRU/InfoAreas.h"

#include "foundation/Utility.h"

namespace Tavo::FRU {

namespace {

constexpr UINT8 END_OF_FIELDS = 0xC1;

// The first byte of a board's custom field: what the rest is.
constexpr UINT8 PACKED_DIGITS = 0xD3;
constexpr UINT8 MORE_PACKED_DIGITS = 0xD5;
constexpr UINT8 PLAIN_TEXT = 0xD7;

/// Goes through an area and never beyond its end.
class AreaReader {
public:
    explicit AreaReader(const ByteVector& area) : area(area) {}

    UINT8 readByte() { return position < area.size() ? area[position++] : UINT8(0); }

    /// False, and nothing more is read, when the field isn't all there.
    template <typename Data>
    bool read(Field<Data>& field) {
        // The first test keeps the subtraction from wrapping. With 10 bytes and position 7, two
        // bytes follow the length byte, so a length of 3 is refused.
        if (position >= area.size() || (area[position] & 0x3F) > area.size() - position - 1) {
            // From the end every later field fails too, and hasMoreFields is false; otherwise the
            // next read would take data for a length.
            position = area.size();
            return false;
        }
        const UINT8 typeLength = area[position++];
        field.typeLength.length = typeLength & 0x3F;
        field.typeLength.type = typeLength >> 6 & 3;
        const auto begin = area.begin() + static_cast<std::ptrdiff_t>(position);
        field.data.insert(field.data.end(), begin, begin + field.typeLength.length);
        position += field.typeLength.length;
        return true;
    }

    // The end mark has to be caught here: read would take it for a field of length 1, as 0xC1 &
    // 0x3F is 1.
    bool hasMoreFields() const { return position < area.size() && area[position] != END_OF_FIELDS; }

    /// The last byte of the length that the area gives itself.
    UINT8 findChecksum(UINT8 areaLength) const {
        // A length of 2 gives 16, so the checksum is area[15]; a length of 0 or one beyond the
        // data gives 0.
        const std::size_t end = areaLength * 8u;
        return end != 0 && end <= area.size() ? area[end - 1] : UINT8(0);
    }

private:
    const ByteVector& area;
    std::size_t position = 0;
};

void readCustomField(const std::string& data, std::string& text) {
    if (data.empty()) return;
    const UINT8 kind = static_cast<UINT8>(data[0]);
    if (kind == PACKED_DIGITS || kind == MORE_PACKED_DIGITS)
        text = Utility::convertPackedBCD_ToASCII(data.substr(1));
    else if (kind == PLAIN_TEXT)
        text = data.substr(1);
}

}  // namespace

void ChassisInfoRecord::parse(ByteVector data) {
    AreaReader reader(data);
    area.formatVersion = reader.readByte();
    area.areaLength = reader.readByte();
    area.chassisType = reader.readByte();
    for (TextField* field : {&area.partNumber, &area.serialNumber}) reader.read(*field);
    area.checksum = reader.findChecksum(area.areaLength);
    valid = true;
}

void BoardInfoRecord::parse(ByteVector data) {
    AreaReader reader(data);
    area.formatVersion = reader.readByte();
    area.areaLength = reader.readByte();
    area.languageCode = reader.readByte();
    // Low byte first: 0x10, 0x20, 0x30 give 0x302010. The bits are merged into the old value, so
    // it has to start at 0.
    for (const unsigned int shift : {0u, 8u, 16u})
        area.manufacturingDateTime |= static_cast<UINT32>(reader.readByte()) << shift;
    for (TextField* field :
         {&area.manufacturer, &area.productName, &area.serialNumber, &area.partNumber, &area.fruFileId})
        reader.read(*field);
    while (reader.hasMoreFields()) {
        TextField custom;
        // A later field of a known kind replaces the text of an earlier one; other kinds leave it
        // alone.
        if (reader.read(custom)) readCustomField(custom.data, area.customFieldText);
    }
    area.checksum = reader.findChecksum(area.areaLength);
    valid = true;
}

void ProductInfoRecord::parse(ByteVector data) {
    AreaReader reader(data);
    area.formatVersion = reader.readByte();
    area.areaLength = reader.readByte();
    area.languageCode = reader.readByte();
    for (TextField* field : {&area.manufacturerName, &area.productName, &area.partModelNumber,
                             &area.productVersion, &area.serialNumber, &area.assetTag})
        reader.read(*field);
    // Not part of the loop above, because this field holds bytes and not text.
    reader.read(area.fruFileId);
    area.checksum = reader.findChecksum(area.areaLength);
    valid = true;
}

}  // namespace Tavo::FRU
