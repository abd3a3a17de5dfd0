#include "simulator/management_processor/IPMI_Commands.h"

#include <algorithm>
#include <cstdio>
#include <iterator>

#include "simulator/management_processor/Health.h"
#include "simulator/management_processor/Inventory.h"

namespace simulator {

namespace {

/// Thrown by a command: the completion code of the response.
enum Refusal : std::uint8_t { UNKNOWN_COMMAND = 0xC1, OUT_OF_RANGE = 0xC9, NOT_PRESENT = 0xCB };

constexpr std::uint8_t OWN_ADDRESS = 0x20;

void require(bool isRight, Refusal refusal) {
    if (!isRight) throw refusal;
}

Packet getIdentity(const State& state, const Packet&) {
    // Product 0x2101: a server whose power is controlled through the processors' frequencies.
    Packet identity = {OWN_ADDRESS, 1, 0, 0, 2, 0xBF, 0xA1, 0xE7, 0, 0x01, 0x21, 0, 0, 0, 0};
    unsigned int major = 0;
    unsigned int minor = 0;  // in BCD
    std::sscanf(state.get(FIRMWARE_VERSION, USUAL_FIRMWARE_VERSION).c_str(), "%u.%x", &major, &minor);
    identity[2] = static_cast<std::uint8_t>(major);
    identity[3] = static_cast<std::uint8_t>(minor);
    return identity;
}

// Sensors. Their numbers are the places in the list.

constexpr std::uint8_t POWER_SUPPLY = 0x08;

struct Sensor {
    std::string name;
    std::uint8_t type;
    std::uint8_t entity;  // the kind of thing that it belongs to
    std::uint8_t unit;
    std::uint8_t factor;     // how many units a raw reading counts
    std::uint8_t reading;    // of a power supply: its states
    std::uint8_t limit = 0;  // 0: none
};

std::vector<Sensor> listSensors(const State& state) {
    const auto number = [](const std::string& text) { return static_cast<std::uint8_t>(std::stoi(text)); };
    std::vector<Sensor> sensors;
    for (const auto& fields : readList(state.get(TEMPERATURES, USUAL_TEMPERATURES)))
        sensors.push_back({fields[0], 0x01, 0x07, 1, 1, number(fields[2]), number(fields[3])});
    for (const auto& fields : readList(state.get(FANS, USUAL_FANS)))
        sensors.push_back({fields[0], 0x04, 0x1D, 0, 1, number(fields[3])});
    for (const PowerSupply& supply : listPowerSupplies(state))
        sensors.push_back({supply.name, POWER_SUPPLY, 0x0A, 0, 1, supply.isPresent});
    sensors.push_back(
        {"Power Meter", 0x03, 0x13, 6, 2, static_cast<std::uint8_t>(getPresentPower(state) / 2)});
    return sensors;
}

const Sensor& find(const std::vector<Sensor>& sensors, std::size_t number) {
    require(number < sensors.size(), NOT_PRESENT);
    return sensors[number];
}

Packet getReading(const State& state, const Packet& request) {
    const std::vector<Sensor> sensors = listSensors(state);
    const Sensor& sensor = find(sensors, request[0]);
    constexpr std::uint8_t SCANNED = 0x40;
    if (sensor.type == POWER_SUPPLY) return {0, SCANNED, sensor.reading, 0};
    return {sensor.reading, SCANNED, 0, 0};
}

Packet getThresholds(const State& state, const Packet& request) {
    const std::vector<Sensor> sensors = listSensors(state);
    const std::uint8_t limit = find(sensors, request[0]).limit;
    constexpr std::uint8_t UPPER_CRITICAL = 0x10;
    return {limit ? UPPER_CRITICAL : std::uint8_t(0), 0, 0, 0, 0, limit, 0};
}

// Inventory data.

Packet getInventory(const State& state, const Packet& request) {
    const std::vector<InventoryDevice> devices = listInventoryDevices(state);
    require(request[0] < devices.size(), NOT_PRESENT);
    return devices[request[0]].data;
}

Packet getInventorySize(const State& state, const Packet& request) {
    Packet response(3);
    put(response, 0, static_cast<std::uint16_t>(getInventory(state, request).size()));
    return response;
}

Packet readInventory(const State& state, const Packet& request) {
    const Packet data = getInventory(state, request);
    const auto offset = get<std::uint16_t>(request, 1);
    require(offset + request[3] <= data.size(), OUT_OF_RANGE);
    Packet response = {request[3]};
    const auto begin = data.begin() + offset;
    response.insert(response.end(), begin, begin + request[3]);
    return response;
}

// The repository: a record for each sensor, then one for each memory with inventory data.

/// With a name, whose length stands before it.
Packet makeRecord(std::uint8_t type, std::size_t size, const std::string& name) {
    Packet record(size);
    const std::string shortName = name.substr(0, 16);
    record.push_back(static_cast<std::uint8_t>(0xC0 | shortName.size()));
    append(record, shortName);
    record[2] = 0x51;
    record[3] = type;
    record[4] = static_cast<std::uint8_t>(record.size() - 5);
    return record;
}

Packet makeSensorRecord(const std::vector<Sensor>& sensors, std::size_t number) {
    const Sensor& sensor = sensors[number];
    const bool hasStates = sensor.type == POWER_SUPPLY;
    const auto instance = std::count_if(sensors.begin(), sensors.begin() + static_cast<long>(number) + 1,
                                        [&](const Sensor& other) { return other.type == sensor.type; });
    Packet record = makeRecord(0x01, 47, sensor.name);
    record[5] = OWN_ADDRESS;
    record[7] = static_cast<std::uint8_t>(number);
    record[8] = sensor.entity;
    record[9] = static_cast<std::uint8_t>(instance);
    record[12] = sensor.type;
    record[13] = hasStates ? 0x6F : 0x01;
    record[20] = hasStates ? 0xC0 : 0;
    record[21] = sensor.unit;
    record[24] = sensor.factor;
    return record;
}

Packet makeLocator(const InventoryDevice& device, std::size_t number) {
    Packet record = makeRecord(0x11, 15, device.name);
    record[5] = OWN_ADDRESS;
    record[6] = static_cast<std::uint8_t>(number);
    return record;
}

Packet getRecord(const State& state, const Packet& request) {
    const std::vector<Sensor> sensors = listSensors(state);
    const std::vector<InventoryDevice> devices = listInventoryDevices(state);
    const std::size_t count = sensors.size() + devices.size();
    const std::size_t number = get<std::uint16_t>(request, 2);
    require(number < count, NOT_PRESENT);
    require(request[4] == 0 && request[5] == 0xFF, OUT_OF_RANGE);  // all of it
    Packet response(2);
    put(response, 0, static_cast<std::uint16_t>(number + 1 < count ? number + 1 : 0xFFFF));
    append(response, number < sensors.size()
                         ? makeSensorRecord(sensors, number)
                         : makeLocator(devices[number - sensors.size()], number - sensors.size()));
    return response;
}

// The maker's own commands.

Packet setLED(const State& state, const Packet& request) {
    require(request[1] == 2, OUT_OF_RANGE);
    state.set(INDICATOR_LED, request[2] ? "Lit" : "Off");
    return {request[0], 0, request[2], request[2], 0};
}

Packet clearEventLog(const State& state, const Packet& request) {
    require(request == Packet{0x0A, 0, 0, 0}, OUT_OF_RANGE);
    state.set(EVENT_LOG, "");
    return {0x0A, 0, 0, 0};
}

Packet readVariable(const State& state, const Packet& request) {
    require(request[0] == 0x04, OUT_OF_RANGE);
    const std::string name(request.begin() + 3, std::find(request.begin() + 3, request.end(), 0));
    Packet value;
    if (name == "TXHHEM")
        value = {state.get(HIGH_EFFICIENCY_MODE, USUAL_HIGH_EFFICIENCY_MODE) != "Balanced"};
    else if (name == "TXHORD")
        value = {0, 0, 0, 0, 0, 0x5E, 0, 0};  // the network adapter comes first
    else
        return {0x04, 1, 0, 0};
    Packet response = {0x04, 0, static_cast<std::uint8_t>(value.size()), 0};
    append(response, value);
    return response;
}

const struct {
    std::uint8_t netFn;
    std::uint8_t command;
    std::size_t requestSize;
    Packet (*run)(const State& state, const Packet& request);
} COMMANDS[] = {
    {0x04, 0x27, 1, getThresholds},    {0x04, 0x2D, 1, getReading},    {0x06, 0x01, 0, getIdentity},
    {0x0A, 0x10, 1, getInventorySize}, {0x0A, 0x11, 4, readInventory}, {0x0A, 0x23, 6, getRecord},
    {0x36, 0x01, 5, setLED},           {0x36, 0x02, 4, clearEventLog}, {0x36, 0x02, 10, readVariable},
};

}  // namespace

Packet answerIPMI(const State& state, std::uint8_t netFn, std::uint8_t command, const Packet& request) {
    try {
        for (const auto& known : COMMANDS) {
            if (known.netFn != netFn || known.command != command || known.requestSize != request.size())
                continue;
            Packet response = {0};
            append(response, known.run(state, request));
            return response;
        }
        throw UNKNOWN_COMMAND;
    } catch (const Refusal refusal) {
        return {refusal};
    }
}

}  // namespace simulator
