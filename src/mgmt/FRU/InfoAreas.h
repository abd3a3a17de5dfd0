// The three areas of inventory data that describe a chassis, a board and a product.
//
// Checksums and format versions are kept, not verified. From the first field that doesn't fit into its area
// on, all are empty.
#pragma once

#include <boost/shared_ptr.hpp>

#include <string>

#include "foundation/Types.h"

namespace Tavo::FRU {

struct TypeLengthByte {
    UINT8 length : 6 = 0;  // of the data that follow
    UINT8 type : 2 = 0;    // not used: the data are taken as they are
};

template <typename Data>
struct Field {
    TypeLengthByte typeLength;
    Data data;
};
typedef Field<std::string> TextField;

struct ChassisInfoArea {
    UINT8 formatVersion = 0;
    UINT8 areaLength = 0;  // in units of 8 bytes
    UINT8 chassisType = 0;
    TextField partNumber;
    TextField serialNumber;
    UINT8 checksum = 0;
};

struct BoardInfoArea {
    UINT8 formatVersion = 0;
    UINT8 areaLength = 0;
    UINT8 languageCode = 0;
    UINT32 manufacturingDateTime = 0;  // minutes since 1996 began
    TextField manufacturer;
    TextField productName;
    TextField serialNumber;
    TextField partNumber;
    TextField fruFileId;
    std::string customFieldText;  // of the maker's own field, if there is one
    UINT8 checksum = 0;
};

struct ProductInfoArea {
    UINT8 formatVersion = 0;
    UINT8 areaLength = 0;
    UINT8 languageCode = 0;
    TextField manufacturerName;
    TextField productName;
    TextField partModelNumber;
    TextField productVersion;
    TextField serialNumber;
    TextField assetTag;
    Field<ByteVector> fruFileId;
    UINT8 checksum = 0;
};

// Each takes a whole area, once.

struct ChassisInfoRecord {
    void parse(ByteVector data);
    ChassisInfoArea area;
    bool valid = false;
};

struct BoardInfoRecord {
    void parse(ByteVector data);
    BoardInfoArea area;
    bool valid = false;
};

struct ProductInfoRecord {
    void parse(ByteVector data);
    ProductInfoArea area;
    bool valid = false;
};

typedef boost::shared_ptr<ChassisInfoRecord> ChassisInfoRecordPtr;
typedef boost::shared_ptr<BoardInfoRecord> BoardInfoRecordPtr;
typedef boost::shared_ptr<ProductInfoRecord> ProductInfoRecordPtr;

}  // namespace Tavo::FRU
