#include "support/FakeIO_Connection.h"

#include <boost/make_shared.hpp>
#include <boost/regex.hpp>

#include <algorithm>
#include <stdexcept>

#include "events/Errors.h"

namespace {

[[noreturn]] void refuse(const std::string& what) {
    throw std::runtime_error("FakeIO_Connection: Input/output error: " + what);
}

}  // namespace

FakeIO_Connection::Register& FakeIO_Connection::find(UINT64 number) {
    const auto found = registers.find(number);
    if (found == registers.end()) refuse("no register " + std::to_string(number));
    return found->second;
}

std::size_t FakeIO_Connection::getTransferSize(const ByteBuffer& buffer) const {
    return std::min({buffer.size(), sizeof(UINT64), transferLimit});
}

std::size_t FakeIO_Connection::read(UINT64 offset, ByteBuffer& buffer) {
    const UINT64 value = find(offset).value;
    const std::size_t size = getTransferSize(buffer);
    for (std::size_t ii = 0; ii < size; ++ii) buffer[ii] = static_cast<UINT8>(value >> 8 * ii);
    return size;
}

std::size_t FakeIO_Connection::write(UINT64 offset, const ByteBuffer& buffer) {
    Register& target = find(offset);
    const std::size_t size = getTransferSize(buffer);
    UINT64 written = target.value;
    for (std::size_t ii = 0; ii < size; ++ii) {
        written &= ~(0xFFull << 8 * ii);
        written |= static_cast<UINT64>(buffer[ii]) << 8 * ii;
    }
    target.value = target.rule(target.value, written);
    return size;
}

void FakeIO_Connection::ioctl(UINT32, int&) {
    refuse("ioctl");
}

void FakeIO_Connection::ioctl(UINT32, const ByteBuffer&, ByteBuffer&) {
    refuse("ioctl");
}

void FakeIO_Connection::ioctl(UINT32, UINT8) {
    refuse("ioctl");
}

void FakeIO_Connection::poll(int) {
    refuse("poll");
}

FakeIO_Connection& FakeIO_ConnectionOperations::device(const std::string& path) {
    IO_ConnectionPtr& connection = connections[path];
    if (!connection) connection = boost::make_shared<FakeIO_Connection>(path);
    return dynamic_cast<FakeIO_Connection&>(*connection);
}

IO_ConnectionPtr FakeIO_ConnectionOperations::createIO_Connection(const std::string& path,
                                                                  IO_Connection::CreationOptions) {
    const auto found = connections.find(path);
    if (found == connections.end())
        throw err::DeviceOrDriverFileDoesNotExistError("FakeIO_ConnectionOperations::createIO_Connection",
                                                       "no such device", path);
    return found->second;
}

IO_ConnectionPtr FakeIO_ConnectionOperations::createIO_Connection(const int&) {
    refuse("no descriptors");
}

std::set<std::string> FakeIO_ConnectionOperations::getAllPossibleDevicePaths() const {
    std::set<std::string> paths;
    for (const auto& [path, connection] : connections) paths.insert(path);
    return paths;
}

std::set<std::string> FakeIO_ConnectionOperations::getPracticallyPossibleDevicePaths(
    const std::set<std::string>& patterns) const {
    std::set<std::string> paths;
    for (const auto& [path, connection] : connections)
        for (const std::string& pattern : patterns)
            if (boost::regex_match(path, boost::regex(pattern))) paths.insert(path);
    return paths;
}
