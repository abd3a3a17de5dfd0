#include "hwaccess/cpu/discovery/UnusedProcessors.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <set>
#include <string>

#include "foundation/Utility.h"

namespace cpu {

namespace {

/// Of a list such as "0-3,8".
UINT32 countProcessors(const std::string& list) {
    UINT32 count = 0;
    for (const std::string& range : Utility::tokenize(list, ",")) {
        char* end = nullptr;
        const unsigned long first = std::strtoul(range.c_str(), &end, 10);
        count += *end == '-' ? std::strtoul(end + 1, nullptr, 10) - first + 1 : 1;
    }
    return count;
}

/// The enabled entries of ACPI's table "APIC"; the others are places for later processors. Small APIC IDs can
/// be in entries of both kinds.
UINT32 countEnabledProcessors(const ByteVector& table) {
    constexpr std::size_t FIRST_ENTRY = 44;
    constexpr UINT8 NOBODY = 0xFF;  // an ID that no processor has
    std::set<UINT32> apicIDs;
    for (std::size_t start = FIRST_ENTRY; start + 2 <= table.size();) {
        const UINT8* const entry = &table[start];
        const UINT8 type = entry[0], length = entry[1];
        start += length;
        if (length < 2 || start > table.size()) break;
        if (type == 0 && length >= 8 && entry[4] & 1 && entry[3] != NOBODY) apicIDs.insert(entry[3]);
        if (type == 9 && length >= 16 && entry[8] & 1) {
            UINT32 apicID;
            std::memcpy(&apicID, entry + 4, sizeof apicID);
            apicIDs.insert(apicID);
        }
    }
    return static_cast<UINT32>(apicIDs.size());
}

}  // namespace

UINT32 countUnusedProcessors(const FileSystemOperations& files) {
    const auto read = [&](const char* name) {
        return files.readTextFileContents(std::string("/sys/devices/system/cpu/") + name);
    };
    UINT32 expected = countProcessors(read("present"));
    // What Linux has left out isn't even present.
    const BinaryFileAccessorPtr table = files.createBinaryFileAccessor("/sys/firmware/acpi/tables/APIC");
    if (table->fileExists()) expected = std::max(expected, countEnabledProcessors(table->readContents()));
    const std::string secondThreads = read("smt/control");
    if (secondThreads == "off" || secondThreads == "forceoff") expected /= 2;
    return expected - std::min(expected, countProcessors(read("online")));
}

}  // namespace cpu
