#include "simulator/management_processor/Inventory.h"

#include <numeric>

#include "simulator/management_processor/Health.h"
#include "simulator/server/SMBIOS_TableBuilder.h"

namespace simulator {

namespace {

/// What brings the sum of all bytes to 0.
std::uint8_t makeChecksum(const Packet& bytes) {
    return static_cast<std::uint8_t>(-std::accumulate(bytes.begin(), bytes.end(), 0));
}

/// Begins with its version and its length, and ends with a checksum.
Packet makeArea(const Packet& head, const std::vector<std::string>& fields) {
    Packet area = {1, 0};
    append(area, head);
    for (const std::string& field : fields) {
        area.push_back(static_cast<std::uint8_t>(0xC0 | field.size()));
        append(area, field);
    }
    area.push_back(0xC1);
    area.resize((area.size() / 8 + 1) * 8);
    area[1] = static_cast<std::uint8_t>(area.size() / 8);
    area.back() = makeChecksum(area);
    return area;
}

/// Areas may be empty: the device doesn't have them.
Packet makeInventory(const Packet& chassis, const Packet& board, const Packet& product,
                     const Packet& records) {
    Packet data = {1, 0, 0, 0, 0, 0, 0, 0};
    std::size_t place = 2;
    for (const Packet& area : {chassis, board, product, records}) {
        if (!area.empty()) data[place] = static_cast<std::uint8_t>(data.size() / 8);
        append(data, area);
        ++place;
    }
    data[7] = makeChecksum(Packet(data.begin(), data.begin() + 7));
    return data;
}

/// The last record of its chain: how much the power supply can give.
Packet makeCapacityRecord(int watts) {
    Packet record(24);
    put(record, 0, static_cast<std::uint16_t>(watts));
    Packet all = {0x00, 0x82, static_cast<std::uint8_t>(record.size()), makeChecksum(record)};
    all.push_back(makeChecksum(all));
    append(all, record);
    return all;
}

}  // namespace

std::vector<InventoryDevice> listInventoryDevices(const State& state) {
    const SystemRecord system;
    const BaseBoardRecord board;
    const EnclosureRecord chassis;
    const Packet chassisArea = makeArea({chassis.chassisType}, {chassis.skuNumber, chassis.serialNumber});
    const Packet boardArea =
        makeArea({0, 0, 0, 0}, {board.manufacturer, board.product, board.serialNumber, "BRD-1", ""});
    const Packet systemArea = makeArea({0}, {system.manufacturer, system.productName, system.skuNumber,
                                             system.version, system.serialNumber, "", ""});
    std::vector<InventoryDevice> devices = {
        {"Server", makeInventory(chassisArea, boardArea, systemArea, {})}};
    for (const PowerSupply& supply : listPowerSupplies(state)) {
        const Packet area = makeArea({0}, {system.manufacturer, supply.name, supply.sparePartNumber,
                                           supply.firmwareVersion, supply.serialNumber, "", ""});
        devices.push_back({supply.name, makeInventory({}, {}, area, makeCapacityRecord(supply.watts))});
    }
    return devices;
}

}  // namespace simulator
