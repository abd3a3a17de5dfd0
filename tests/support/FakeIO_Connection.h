// A device file in memory: registers by number, as model-specific registers or configuration space show them.
#pragma once

#include <boost/function.hpp>

#include <map>
#include <set>
#include <stdexcept>
#include <string>

#include "os/IO_ConnectionOperations.h"

class FakeIO_Connection : public IO_Connection {
public:
    /// What a register holds after a write.
    typedef boost::function<UINT64(UINT64 held, UINT64 written)> WriteRule;
    static UINT64 store(UINT64, UINT64 written) { return written; }
    /// Thermal status (0x19C, 0x1B1): a 0 clears a log bit; the rest is read-only.
    static UINT64 clearLogs(UINT64 held, UINT64 written) { return held & (written | ~0xAAAAull); }
    /// As a locked kernel does.
    static UINT64 locked(UINT64, UINT64) { throw std::runtime_error("Operation not permitted"); }

    explicit FakeIO_Connection(const std::string& devicePath = "") : IO_Connection(devicePath) {}

    void setRegister(UINT64 number, UINT64 value, const WriteRule& rule = store) {
        registers[number] = {value, rule};
    }
    /// Throws std::out_of_range.
    UINT64 getRegister(UINT64 number) const { return registers.at(number).value; }
    /// From now on reads and writes move no more bytes than that.
    void setTransferLimit(std::size_t bytes) { transferLimit = bytes; }

    // Little-endian. Registers that nobody has set fail, as unimplemented ones do.
    std::size_t read(UINT64 offset, ByteBuffer& buffer) override;
    std::size_t write(UINT64 offset, const ByteBuffer& buffer) override;

    // Registers have no controls: these fail, for a derived device to replace.
    void ioctl(UINT32 request, int& result) override;
    void ioctl(UINT32 request, const ByteBuffer& in, ByteBuffer& out) override;
    void ioctl(UINT32 request, UINT8 value) override;
    void poll(int timeoutMilliseconds) override;

private:
    struct Register {
        UINT64 value;
        WriteRule rule;
    };

    Register& find(UINT64 number);
    std::size_t getTransferSize(const ByteBuffer& buffer) const;

    std::map<UINT64, Register> registers;
    std::size_t transferLimit = sizeof(UINT64);
};

/// The device files of a machine, by path.
class FakeIO_ConnectionOperations : public IO_ConnectionOperations {
public:
    /// The device that a path opens, made on the first call.
    FakeIO_Connection& device(const std::string& path);
    void addDevice(const std::string& path, const IO_ConnectionPtr& connection) {
        connections[path] = connection;
    }
    /// Whether anybody holds the device open.
    bool isOpen(const std::string& path) const { return connections.at(path).use_count() > 1; }

    /// The same object for each opening. Throws err::DeviceOrDriverFileDoesNotExistError.
    IO_ConnectionPtr createIO_Connection(const std::string& path, IO_Connection::CreationOptions) override;
    IO_ConnectionPtr createIO_Connection(const int& fileDescriptor) override;
    std::set<std::string> getAllPossibleDevicePaths() const override;
    /// Matches whole paths.
    std::set<std::string> getPracticallyPossibleDevicePaths(
        const std::set<std::string>& patterns) const override;

private:
    std::map<std::string, IO_ConnectionPtr> connections;
};
