#include "simulator/management_processor/I2C_Devices.h"

#include <numeric>

#include "mgmt/AccessWords.h"
#include "simulator/management_processor/Health.h"
#include "simulator/management_processor/Inventory.h"

namespace simulator {

namespace {

constexpr Refusal NO_DEVICE = {105};

constexpr std::uint8_t highByte(long long number) {
    return static_cast<std::uint8_t>(number >> 8);
}
constexpr std::uint8_t lowByte(long long number) {
    return static_cast<std::uint8_t>(number);
}

/// A transaction as a device sees it.
struct Transaction {
    const State& state;
    const Packet& written;
    std::size_t readCount;
    std::uint8_t address;

    /// Most devices want the bytes written, and some their own address too, to add up to this.
    void requireSum(std::uint8_t sum) const {
        require(std::accumulate(written.begin(), written.end(), std::uint8_t(0)) == sum);
    }
    void requireSumWithAddress(std::uint8_t sum = 0) const {
        requireSum(static_cast<std::uint8_t>(sum - address));
    }
    std::uint8_t getRegister() const { return written.empty() ? 0 : written[0]; }
};

Packet readFrom(const Packet& memory, std::size_t offset) {
    return Packet(memory.begin() + static_cast<long>(std::min(offset, memory.size())), memory.end());
}

Packet askPowerPIC(const Transaction& transaction) {
    require(transaction.written.size() == 2);
    transaction.requireSum(0);
    const State& state = transaction.state;
    const Packet version = readVersion(state.get(POWER_PIC_VERSION, USUAL_POWER_PIC_VERSION));
    long long value = 0;
    switch (transaction.getRegister()) {
        case 0x04:
            value = version[0] << 4 | version[1];
            break;
        case 0x06:
            value = version[2] << 8 | state.getNumber(POWER_PIC_TYPE, USUAL_POWER_PIC_TYPE);
            break;
        case 0x10:
            value = getPresentPower(state);
            break;
        case 0x0E:
            value = getDutyCycle(state) >> 16;
            break;
        case 0x0C:
            startDutyCycle(state);
            value = getDutyCycle(state);
            break;
        default:
            throw WRONG_REQUEST;
    }
    return {highByte(value), lowByte(value), static_cast<std::uint8_t>(-(highByte(value) + lowByte(value)))};
}

// Power supplies.

Packet getInventory(const PowerSupply& supply) {
    Packet memory(256);
    putBytes(memory, 0x12, 10, supply.sparePartNumber);
    putBytes(memory, 0x5B, 14, supply.serialNumber);
    memory[0x86] = 0x08;  // can be redundant
    memory[0xBE] = 3;     // feature class
    memory[0xBF] = 0x80;  // type
    return memory;
}

/// The first supply's memory.
Packet askInventory(const Transaction& transaction) {
    transaction.requireSum(0);
    return readFrom(getInventory(listPowerSupplies(transaction.state).at(0)), transaction.getRegister());
}

/// The first supply's microcontroller: one register, 16 bytes of the inventory data, or five registers.
Packet askMicrocontroller(const Transaction& transaction) {
    transaction.requireSumWithAddress();
    const PowerSupply supply = listPowerSupplies(transaction.state).at(0);
    const Packet firmware = readVersion(supply.firmwareVersion);
    const Packet& written = transaction.written;
    switch (written.size()) {
        case 2:
            return {0, static_cast<std::uint8_t>(firmware[0] << 4 | firmware[1])};
        case 3:
            require(written[0] == 0x22);
            return readFrom(getInventory(supply), written[1] * 16u);
        case 7:
            require(written[0] == 0);
            return {0, 0, firmware[1], firmware[0], 0, 0, 0, 0, 0, 0, 0};
        default:
            throw WRONG_REQUEST;
    }
}

// Backplanes for NVMe drives, with either of two controllers.

Packet askBackplane(const Transaction& transaction) {
    const std::string name = BACKPLANES[0];
    transaction.requireSumWithAddress();
    const std::uint8_t number = transaction.getRegister();
    if (number >= 0x10 && number < 0x10 + name.size())
        return {static_cast<std::uint8_t>(name[number - 0x10]), 0};
    switch (number) {
        case 0x00:
            return {1, 0};
        case 0x01:
            return {20, 0};
        case 0x02:
            return {4, 0};
        case 0x03:
            return {2, 0};
        case 0x55:
            return {1, 0};
        default:
            throw WRONG_REQUEST;
    }
}

Packet askUBM(const Transaction& transaction) {
    transaction.requireSumWithAddress(0x5B);
    switch (transaction.getRegister()) {
        case 0x31:
            return {0xA2};
        case 0x02:
            return {0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 20, 1, 0, 0};
        default:
            throw WRONG_REQUEST;
    }
}

// Controllers with registers that can be written. Their numbers have 16 bits.

std::string nameOfRegister(const Transaction& transaction) {
    return I2C_REGISTERS + std::to_string(transaction.address) + "." +
           std::to_string(transaction.getRegister());
}

Packet setNumber(const Transaction& transaction) {
    const Packet& written = transaction.written;
    require(written.size() == 4);
    transaction.state.set(nameOfRegister(transaction), written[1] | written[2] << 8);
    return {};
}

/// One byte written alone selects a register, two with nothing to read set it. The longer numbers come with a
/// checksum, the high byte first when they are read.
Packet askBoard(const Transaction& transaction) {
    const Packet& written = transaction.written;
    const State& state = transaction.state;
    const std::string name = nameOfRegister(transaction);
    const long long value = state.getNumber(name);
    if (written.size() == 1) return {lowByte(value), highByte(value)};
    if (written.size() == 2 && transaction.readCount == 0) {
        state.set(name, written[1]);
        return {};
    }
    transaction.requireSumWithAddress();
    return written.size() == 2 ? Packet{highByte(value), lowByte(value)} : setNumber(transaction);
}

/// Starts its fans when it is asked for the register of their speed and nothing is read.
Packet askWyburn(const Transaction& transaction) {
    const std::string name = nameOfRegister(transaction);
    const bool isQuestion = transaction.written.size() == 2;
    if (isQuestion && transaction.readCount == 0) {
        transaction.requireSumWithAddress();
        transaction.state.set(name, 1);
        return {};
    }
    transaction.requireSum(0);
    const long long value = transaction.state.getNumber(name);
    return isQuestion ? Packet{lowByte(value), highByte(value), 0} : setNumber(transaction);
}

// Memories that are read from an offset on.

/// Takes offsets of 16 bits.
Packet readInventory(const Transaction& transaction, std::size_t device) {
    require(transaction.written.size() == 2);
    return readFrom(listInventoryDevices(transaction.state).at(device).data,
                    transaction.written[0] << 8 | transaction.written[1]);
}

Packet readServersInventory(const Transaction& transaction) {
    return readInventory(transaction, 0);
}

Packet readSuppliesInventory(const Transaction& transaction) {
    return readInventory(transaction, 1);
}

Packet readTorvel(const Transaction& transaction) {
    require(transaction.written.size() == 1);
    return readFrom(getTorvelInventory(), transaction.getRegister());
}

const struct {
    std::uint8_t bus;
    std::uint8_t address;
    Packet (*answer)(const Transaction& transaction);
} DEVICES[] = {
    {2, 0xA0, askInventory},
    {2, 0xB0, askMicrocontroller},
    {3, 0x30, askPowerPIC},
    {3, 0x32, askWyburn},
    {4, 0x40, askBoard},
    {4, 0xA8, readTorvel},
    {4, 0xAC, readServersInventory},
    {4, 0xAE, readSuppliesInventory},
    {6, 0x80, askBackplane},
    {7, 0x42, askUBM},
};

// Blocks.

void addText(Packet& block, const std::string& text) {
    block.push_back(static_cast<std::uint8_t>(text.size()));
    append(block, text);
}

/// All power supplies: the second byte is the block's length.
Packet getPowerSupplyBlock(const State& state) {
    Packet block(8);
    for (const PowerSupply& supply : listPowerSupplies(state)) {
        block.resize(block.size() + 6);
        for (const std::string& text : {std::string("Tarnex"), supply.sparePartNumber, supply.serialNumber})
            addText(block, text);
        const Packet firmware = readVersion(supply.firmwareVersion);
        append(block, Packet{0, 0, firmware[0], firmware[1], 0});
    }
    block[1] = static_cast<std::uint8_t>(block.size());
    return block;
}

Packet getTorvelBlock() {
    Packet block(10);
    append(block, getTorvelInventory());
    return block;
}

}  // namespace

Packet getTorvelInventory() {
    Packet inventory(256);
    putBytes(inventory, 0, 20, std::string("Torvel 96W TVL0001"));
    return inventory;
}

/// Its voltage in millivolts and its charge in percent come first.
Packet getTorvelRegisters() {
    Packet registers(512);
    put<std::uint16_t>(registers, 0, 12040);
    put<std::uint16_t>(registers, 2, 98);
    return registers;
}

void transferI2C(const State& state, const Packet& request, Packet& reply) {
    constexpr std::size_t DATA = 25;
    constexpr std::size_t DATA_SIZE = 32;
    requireWord(request, 12, I2C_ACCESS_WORD);
    const std::size_t writeCount = request[23];
    const std::size_t readCount = request[24];
    require(writeCount <= DATA_SIZE && readCount <= DATA_SIZE);
    const auto data = request.begin() + DATA;
    const Packet written(data, data + static_cast<long>(writeCount));
    for (const auto& device : DEVICES) {
        if (device.bus != request[22] || device.address != get<std::uint16_t>(request, 20)) continue;
        putBytes(reply, DATA, readCount, device.answer({state, written, readCount, device.address}));
        return;
    }
    throw NO_DEVICE;
}

void transferBlock(const State& state, const Packet& request, Packet& reply) {
    constexpr std::uint8_t POWER_SUPPLIES_BUS = 2, TORVEL_BUS = 4;
    constexpr std::uint8_t GET_TORVEL = 0x0D;
    constexpr std::size_t DATA = 28;
    requireWord(request, 12, I2C_ACCESS_WORD);
    const std::uint8_t bus = request[22];
    const bool isTorvel = request[32] == GET_TORVEL;
    require(bus == (isTorvel ? TORVEL_BUS : POWER_SUPPLIES_BUS), NO_DEVICE);
    putBytes(reply, DATA, reply.size() - DATA, isTorvel ? getTorvelBlock() : getPowerSupplyBlock(state));
}

}  // namespace simulator
