#include "hwaccess/IPMI/StringValues.h"

#include <gtest/gtest.h>

namespace IPMI {
namespace {

TEST(StringValuesTest, ANumberWithoutATextIsNamed) {
    struct Case {
        std::string (*get)(UINT8);
        UINT8 last;
        std::string text;
        std::string afterLast;
    };
    for (const Case& expected :
         {Case{StringValues::getEntityId, 0x42, "Baseboard/Main System Board",
               "No string value for Entity ID 67."},
          {StringValues::getSensorType, 0x2C, "FRU State", "No string value for Sensor Type 45."},
          {StringValues::getSensorUnit, 92, "grams", "No string value for Sensor Unit 93."},
          {StringValues::getCompletionCode, 0x81, "FRU Device Busy, or other non FRU command completion code",
           "No string value for Completion Code 0x82."}}) {
        EXPECT_EQ(expected.get(expected.last), expected.text);
        EXPECT_EQ(expected.get(expected.last + 1), expected.afterLast);
    }
    EXPECT_EQ(StringValues::getCompletionCode(0x0A), "No string value for Completion Code 0x0a.");
    EXPECT_EQ(StringValues::sensorEntityCount(), 0x43);
}

}  // namespace
}  // namespace IPMI
