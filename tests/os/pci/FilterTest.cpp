#include "os/pci/Filter.h"

#include <gtest/gtest.h>

#include "foundation/Utility.h"

namespace {

struct Case {
    const char* name;
    PCI::Predicate predicate;
    std::vector<int> domainsOfMatches;
};

class FilterTest : public testing::TestWithParam<Case> {};

TEST_P(FilterTest, KeepsTheMatchingFunctionsInTheirOrder) {
    // The domain numbers the functions; each differs from its neighbour in one value only.
    const PCI::PCI_Headers functions = {
        {0, 0x18, 3, 0x1022, 0x1203, 0x10, 0x20, 0, 0, 0, 0, 0},
        {0, 0x18, 3, 0x1022, 0x1203, 0x10, 0x21, 0, 0, 0, 0, 1},
        {0, 0x18, 4, 0x1022, 0x1203, 0x11, 0x21, 0, 0, 0, 0, 2},
        {0, 0x19, 4, 0, 0, 0, 0, 0, 0, 0, 0, 3},
    };
    std::vector<int> domains;
    for (const PCI::PCI_Header& header : Utility::filterContainer(functions, GetParam().predicate))
        domains.push_back(header.getDomain());
    EXPECT_EQ(domains, GetParam().domainsOfMatches);
}

const Case CASES[] = {
    {"All", PCI::Filter::All(), {0, 1, 2, 3}},
    {"ByVendor", PCI::Filter::ByVendor(0x1022), {0, 1, 2}},
    {"ByAddressInEveryDomain", PCI::Filter::ByBusDeviceFunction(0, 0x18, 3), {0, 1}},
    {"ByAllIdentifiers", PCI::Filter::ByVendorDeviceSubvendorSubsystem(0x1022, 0x1203, 0x10, 0x21), {1}},
};
INSTANTIATE_TEST_SUITE_P(, FilterTest, testing::ValuesIn(CASES),
                         [](const auto& info) { return info.param.name; });

}  // namespace
