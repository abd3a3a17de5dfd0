/*
 * Checks how sockets are assigned to the packages that were found. A socket's ID, shifted right by
 * the bits below the package, names its package; where the IDs don't fit the packages, their order
 * decides, and where they are of no use, the order of the table. Each row goes through
 * assignSockets(), and the result becomes one text that covers both the assignment and the missing
 * sockets.
 */
#include "hwaccess/cpu/discovery/ProcessorSockets.h"

#include <gtest/gtest.h>

namespace cpu {
namespace {

constexpr unsigned int BITS_BELOW_PACKAGE = 5;

/// The table's first socket has handle 1.
struct Case {
    const char* name;
    ProcessorSockets sockets;
    std::set<PackageID> packages;
    const char* expected;  // the socket of each package, then those that are missing
};

TEST(ProcessorSocketsTest, SocketsBelongToTheirPackages) {
    // With 5 bits, 0x3E gives package 1 and 0x40 package 2. An x2apicID takes precedence: 0x100
    // gives package 8 although the apicID beside it is 0. IDs 0x60 and 0x40 would be packages 3
    // and 2, but 0 and 1 were found, so the lower ID goes to package 0. Where nothing settles
    // which socket is missing, none is listed.
    const Case cases[] = {
        {"OtherOrder", {{.apicID = 0x20}, {.apicID = 0x00}}, {0, 1}, "0:2 1:1"},
        {"Missing", {{.apicID = 0x00}, {.apicID = 0x3E}, {.apicID = 0x40}}, {0, 2}, "0:1 2:3 missing 2"},
        {"FirstMissing", {{.apicID = 0x00}, {.apicID = 0x20}}, {1}, "1:2 missing 1"},
        {"NotListed", {{.apicID = 0x20}}, {0, 1}, "1:1"},
        {"RunsAlthoughSwitchedOff",
         {{.isSwitchedOff = true, .apicID = 0x00}, {.apicID = 0x20}},
         {0, 1},
         "0:1 1:2"},
        {"SwitchedOffAndItsID_GivenToAnother",
         {{.apicID = 0x00}, {.isSwitchedOff = true, .apicID = 0x20}, {.apicID = 0x40}},
         {0, 1},
         "0:1 1:3 missing 2"},
        {"LargeIDs",
         {{.apicID = 0x00, .x2apicID = 0x100}, {.apicID = 0x20, .x2apicID = 0x20}, {.x2apicID = 0x00}},
         {0, 8},
         "0:3 8:1 missing 2"},

        {"CountedFromElsewhere", {{.apicID = 0x60}, {.apicID = 0x40}}, {0, 1}, "0:2 1:1"},
        {"CountedFromElsewhereAndMissing",
         {{.apicID = 0x60}, {.apicID = 0x40}, {.apicID = 0x20}},
         {0, 1},
         "0:3 1:2"},
        {"CountedFromElsewhereAndSwitchedOff",
         {{.apicID = 0x60}, {.isSwitchedOff = true, .apicID = 0x40}, {.apicID = 0x20}},
         {0, 1},
         "0:3 1:1 missing 2"},
        {"CountedFromElsewhereAndNeverStarted",
         {{.apicID = 0x20}, {.apicID = 0x40}, {.isSwitchedOff = true}},
         {0, 1},
         "0:1 1:2 missing 3"},

        {"NoIDs", {{}, {}, {}}, {0, 1}, "0:1 1:2"},
        {"SameIDs", {{.apicID = 0x40}, {.apicID = 0x00}, {.apicID = 0x00}}, {0, 1, 2}, "0:1 1:2 2:3"},
        {"SameID_AndSwitchedOff",
         {{.isSwitchedOff = true}, {.apicID = 0x00}, {.apicID = 0x20}},
         {0, 1},
         "0:2 1:3 missing 1"},
    };
    for (const Case& row : cases) {
        ProcessorSockets sockets = row.sockets;
        // Handles count from 1 in table order, so the numbers in expected are positions in the
        // row.
        for (UINT16 ii = 0; ii < sockets.size(); ++ii) sockets[ii].handle = ii + 1;
        const SocketAssignment assigned = assignSockets(sockets, row.packages, BITS_BELOW_PACKAGE);
        std::string found;
        for (const auto& [package, socket] : assigned.handles)
            found += (found.empty() ? "" : " ") + std::to_string(package) + ":" +
                     std::to_string(socket.getValue());
        if (!assigned.missing.empty()) found += " missing";
        for (const ProcessorSocket& socket : assigned.missing)
            found += " " + std::to_string(socket.handle.getValue());
        EXPECT_EQ(found, row.expected) << row.name;
    }
}

}  // namespace
}  // namespace cpu
