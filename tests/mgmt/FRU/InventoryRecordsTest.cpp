#include <gtest/gtest.h>

#include "events/Errors.h"
#include "events/Evt.h"
#include "mgmt/FRU/FRU_Factory.h"

namespace {

using namespace Tavo::FRU;

void append(ByteVector& area, const std::string& bytes) {
    area.insert(area.end(), bytes.begin(), bytes.end());
}

/// A field with its length and a type that isn't looked at.
void appendField(ByteVector& area, const std::string& text) {
    area.push_back(static_cast<UINT8>(0x80 | text.size()));
    append(area, text);
}

/// Ends the area with a checksum at its last byte and writes its length.
ByteVector finish(ByteVector area) {
    area.resize((area.size() / 8 + 1) * 8);
    area[1] = static_cast<UINT8>(area.size() / 8);
    area.back() = 0x5A;
    return area;
}

ByteVector makeBoard(const std::string& customField) {
    ByteVector area = {1, 0, 25, 3, 2, 1};
    for (const char* text : {"Maker", "", "S123", "P-1", "file"}) appendField(area, text);
    appendField(area, "");
    appendField(area, customField);
    area.push_back(0xC1);
    return finish(area);
}

ByteVector makeProduct() {
    ByteVector area = {1, 0, 25};
    for (const char* text : {"Maker", "Name", "Model", "2", "S123", "tag"}) appendField(area, text);
    appendField(area, std::string("\x00\xFF", 2));
    return finish(area);
}

ByteVector makeBladeConfiguration() {
    ByteVector data(48);
    data[3] = 0x30;
    append(data, std::string("\x10"
                             "a\0\xF5"
                             "bc\0",
                             7));
    data.push_back(4);
    append(data, "11112222");
    return data;
}

TEST(InventoryRecordsTest, TheHeaderTellsWhereTheAreasAre) {
    CommonHeader header;
    EXPECT_TRUE(header.parse(ByteVector(7)).hasEventWithKeyOf(Evt::unexpectedSystemError));
    EXPECT_THROW(header.getChecksum(), err::SoftwareAssertionError);
    EXPECT_FALSE(header.parse({0x21, 0, 1, 2, 3, 0xFF, 0, 0xF9, 7}).hasFailureEvents());
    EXPECT_EQ(header.getFormatVersionNumber(), 1);
    EXPECT_EQ(header.getInternalUseAreaStartingOffset(), 0);
    EXPECT_EQ(header.getChassisInfoAreaStartingOffset(), 8);
    EXPECT_EQ(header.getBoardAreaStartingOffset(), 16);
    EXPECT_EQ(header.getProductInfoAreaStartingOffset(), 24);
    EXPECT_EQ(header.getMultiRecordAreaStartingOffset(), 2040);
    EXPECT_EQ(header.getChecksum(), 0xF9);
}

TEST(InventoryRecordsTest, AreasAreReadFieldByField) {
    const std::pair<std::string, const char*> customFields[] = {
        {"\xD7text", "text"}, {"\xD5\x12\x34", "1234"}, {"\xC3text", ""}, {"\xD3", ""}};
    for (const auto& [field, text] : customFields) {
        BoardInfoRecord board;
        board.parse(makeBoard(field));
        EXPECT_EQ(board.area.customFieldText, text);
        EXPECT_EQ(board.area.manufacturingDateTime, 0x010203u);
        EXPECT_EQ(board.area.manufacturer.data + board.area.productName.data + board.area.fruFileId.data,
                  "Makerfile");
        EXPECT_EQ(board.area.checksum, 0x5A);
    }
    ProductInfoRecord product;
    product.parse(makeProduct());
    EXPECT_EQ(product.area.partModelNumber.data + product.area.assetTag.data, "Modeltag");
    EXPECT_EQ(product.area.fruFileId.data, (ByteVector{0, 0xFF}));

    ByteVector area = {1, 0, 17};
    for (const char* text : {"A1234", "S"}) appendField(area, text);
    ChassisInfoRecord chassis;
    chassis.parse(finish(area));
    EXPECT_EQ(chassis.area.partNumber.data + chassis.area.serialNumber.data, "A1234S");
    EXPECT_EQ(chassis.area.chassisType, 17);
}

TEST(InventoryRecordsTest, TheChainOfRecordsYieldsBladeConfigurations) {
    MultiRecord records;
    EXPECT_TRUE(records.parseHeader(ByteVector(4)).hasEventWithKeyOf(Evt::unexpectedSystemError));
    EXPECT_THROW(records.getRecordSize(), err::SoftwareAssertionError);
    records.parseHeader({0xC0, 0x02, 1, 0, 0});
    EXPECT_FALSE(records.isLastRecord());
    records.addRecordData({1});
    records.parseHeader({0xD0, 0x82, 60, 0, 0});
    EXPECT_TRUE(records.isLastRecord());
    EXPECT_EQ(records.getRecordSize(), 60);
    EXPECT_EQ(records.addRecordData(makeBladeConfiguration()), 2u);
    records.addRecordData({0, 0, 0, 0x31});
    records.addRecordData({0, 0, 0, 0x30});
    records.addRecordData({0, 0, 0});

    EXPECT_EQ(records.findAllRecordsOfType(0xC0).size(), 1u);
    const std::vector<BladeConfigMultiRecord> configurations = records.getFRU_BladeConfigRecords();
    ASSERT_EQ(configurations.size(), 2u);
    EXPECT_TRUE(configurations[0].checkValid());
    ASSERT_EQ(configurations[0].portNames.size(), 2u);
    EXPECT_EQ(configurations[0].portNames[1].name, "bc");
    EXPECT_EQ(configurations[0].portNames[1].header.functionNumber, 5);
    EXPECT_EQ(configurations[0].getWWIDs(),
              (std::vector<ByteVector>{ByteVector(4, '1'), ByteVector(4, '2')}));
    EXPECT_FALSE(configurations[1].checkValid());
    EXPECT_TRUE(records.getFRU_BladeConfigMezzRecords()[0].checkValid());
    EXPECT_TRUE(records.getFRU_BladeConfigMezzRecords()[0].portNames.empty());
}

/// The sanitizers watch that nothing outside the data is read.
TEST(InventoryRecordsTest, DamagedDataEndEarly) {
    const auto parseAll = [](const ByteVector& data) {
        ByteVector copy(data);
        copy.shrink_to_fit();
        ChassisInfoRecord().parse(copy);
        BoardInfoRecord().parse(copy);
        ProductInfoRecord().parse(copy);
        BladeConfigMultiRecord blade;
        blade.parse(copy, copy.size());
        return blade.checkValid();
    };
    for (const ByteVector& whole : {makeBoard("\xD7text"), makeProduct(), makeBladeConfiguration()})
        for (std::size_t size = 0; size <= whole.size(); ++size) {
            ByteVector cut(whole.begin(), whole.begin() + static_cast<std::ptrdiff_t>(size));
            parseAll(cut);
            for (const UINT8 extreme : {0x00, 0xFF})
                if (size != 0) {
                    cut.back() = extreme;
                    parseAll(cut);
                }
        }
    ByteVector blade = makeBladeConfiguration();
    EXPECT_TRUE(parseAll(blade));
    blade.pop_back();
    EXPECT_FALSE(parseAll(blade)) << "The last identifier isn't whole";

    BoardInfoRecord board;
    ByteVector area = makeBoard("");
    area.resize(14);  // within the serial number
    board.parse(area);
    EXPECT_EQ(board.area.manufacturer.data, "Maker");
    EXPECT_EQ(board.area.serialNumber.data + board.area.partNumber.data, "");
    EXPECT_EQ(board.area.checksum, 0);
}

}  // namespace
