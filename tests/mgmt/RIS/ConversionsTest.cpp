#include "mgmt/RIS/RecordReader.h"

#include <gtest/gtest.h>

#include "foundation/Utility.h"
#include "mgmt/RIS/PythonObjects.h"

namespace {

namespace python = boost::python;

template <typename T>
std::string extracted(const char* expression) {
    const python::object value = pythonObject((std::string("library = ") + expression).c_str());
    return Utility::stringify(extractPython<T>(value));
}

TEST(ConversionsTest, TakesOnlyValuesOfTheMatchingKind) {
    EXPECT_EQ(extracted<std::string>("'a\\u20ac'"), "a\xac");
    EXPECT_EQ(extracted<std::string>("b'ab'"), "invalid");
    EXPECT_EQ(extracted<std::string>("b'a\\xff'"), "invalid");
    EXPECT_EQ(extracted<std::string>("5"), "invalid");
    EXPECT_EQ(extracted<int>("True"), "1");
    EXPECT_EQ(extracted<int>("'7'"), "invalid");
    EXPECT_EQ(extracted<int>("7.0"), "invalid");
    EXPECT_EQ(extracted<double>("7"), "7");
    EXPECT_EQ(extracted<double>("2.5"), "2.5");
    EXPECT_EQ(extracted<unsigned long>("(1 << 64) - 1"), "18446744073709551615");
    EXPECT_EQ(extracted<unsigned long>("None"), "invalid");
    EXPECT_THROW(extracted<int>("1 << 31"), std::exception);
    EXPECT_THROW(extracted<unsigned long>("-1"), python::error_already_set);
    PyErr_Clear();
    EXPECT_THROW(requirePython<std::string>(pythonObject("library = b'ab'")), python::error_already_set);
    PyErr_Clear();
}

struct Drive {
    std::string name;
    unsigned long capacity = 0;
    std::string speed;
};

Optional<std::string> speedText(const python::object& value) {
    Optional<std::string> text;
    const Optional<int> speed = extractPython<int>(value);
    if (speed.valid()) text = std::to_string(speed) + " Gbps";
    return text;
}

constexpr Attribute<Drive> DRIVE_ATTRIBUTES[] = {
    {"name", into<&Drive::name>},
    {"capacity", into<&Drive::capacity>},
    {"speed", into<&Drive::speed, speedText>},
};

TEST(RecordReaderTest, AppendsTheRecordsBeforeABadOne) {
    const python::object drives = pythonObject(R"(
library = [Object(name='first', capacity=1 << 40, speed=12),
           Object(name=None, capacity='many', speed=None),
           Object(name='third', capacity=1)])");
    std::vector<Drive> records;
    EXPECT_THROW(appendRecords(drives, DRIVE_ATTRIBUTES, records), python::error_already_set);
    PyErr_Clear();
    ASSERT_EQ(records.size(), 2u);
    EXPECT_EQ(records[0].name, "first");
    EXPECT_EQ(records[0].capacity, 1ull << 40);
    EXPECT_EQ(records[0].speed, "12 Gbps");
    EXPECT_EQ(records[1].name + records[1].speed, "");
    EXPECT_EQ(records[1].capacity, 0u);
    EXPECT_FALSE(appendRecords(pythonObject("library = ()"), DRIVE_ATTRIBUTES, records));
}

}  // namespace
