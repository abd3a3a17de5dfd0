#include "os/pci/LinuxPCI_Operations.h"

#include <boost/make_shared.hpp>

#include <algorithm>
#include <optional>
#include <stdexcept>

#include "foundation/Debugger.h"
#include "foundation/Utility.h"

namespace {

constexpr char SYSFS_PCI_DEVICES[] = "/sys/bus/pci/devices/";

constexpr std::size_t HEADER_SIZE = 64;
constexpr std::size_t STATUS = 0x06;
constexpr UINT8 HAS_CAPABILITIES = 0x10;
constexpr std::size_t CAPABILITIES_POINTER = 0x34;
constexpr UINT8 END_OF_CAPABILITIES = 0;
constexpr UINT8 PCI_EXPRESS_CAPABILITY = 0x10;
/// As many as fit between the header and the end of the configuration space.
constexpr unsigned int MAXIMUM_CAPABILITIES = 48;

UINT16 getWord(const ByteVector& bytes, std::size_t offset) {
    return static_cast<UINT16>(bytes[offset] | bytes[offset + 1] << 8);
}

PCI::PCI_Header makeAddress(UINT16 domain, UINT8 bus, UINT8 device, UINT8 function) {
    return PCI::PCI_Header(bus, device, function, 0, 0, 0, 0, 0, 0, 0, 0, domain);
}

/// The address in the name of a sysfs directory, such as "0000:00:1c.0". Nothing for other entries, nor for
/// domains above 16 bits, which some controllers make up for the drives behind them.
std::optional<PCI::PCI_Header> parseFilename(const std::string& name) {
    const std::vector<std::string> pieces = Utility::tokenize(name, ":.");
    if (pieces.size() != 4) return std::nullopt;
    const UINT32 domain = Utility::hexStringToInt(pieces[0]);
    if (domain > 0xFFFF) return std::nullopt;
    const auto getByte = [&](std::size_t index) {
        return static_cast<UINT8>(Utility::hexStringToInt(pieces[index]));
    };
    return makeAddress(static_cast<UINT16>(domain), getByte(1), getByte(2), getByte(3));
}

std::string makeFilename(const PCI::PCI_Header& header) {
    return Utility::formatText("%04x:%02x:%02x.%x", header.getDomain(), unsigned(header.getBus()),
                               unsigned(header.getDevice()), unsigned(header.getFunction()));
}

PCI::PCI_Header decodeHeader(const PCI::PCI_Header& address, const ByteVector& bytes) {
    PCI::PCI_Header header(address.getBus(), address.getDevice(), address.getFunction(), getWord(bytes, 0x00),
                           getWord(bytes, 0x02), getWord(bytes, 0x2C), getWord(bytes, 0x2E), bytes[0x08],
                           bytes[0x0B], bytes[0x0A], bytes[0x09], address.getDomain());
    header.setHeaderType(bytes[0x0E]);
    header.setSecondaryBus(bytes[0x19]);
    header.setSubornidateBus(bytes[0x1A]);
    return header;
}

}  // namespace

PCI::PCI_Headers LinuxPCI_Operations::getPCI_Headers(const Predicate& predicate) const {
    PCI::PCI_Headers headers;
    for (const std::string& name : fileSystem->getDirectoryEntries(SYSFS_PCI_DEVICES)) {
        const std::optional<PCI::PCI_Header> address = parseFilename(name);
        if (!address) continue;
        ByteVector bytes;
        try {
            bytes = fileSystem
                        ->createBinaryFileAccessor(SYSFS_PCI_DEVICES + name + "/config",
                                                   BinaryFileAccessor::UNBUFFERED)
                        ->readBytes(0, HEADER_SIZE);
        } catch (const std::exception&) {
        }
        headers.push_back(bytes.size() == HEADER_SIZE ? decodeHeader(*address, bytes) : *address);
    }
    return Utility::filterContainer(headers, predicate);
}

std::string LinuxPCI_Operations::findParent(const std::string& filename) const {
    for (const std::string& candidate : fileSystem->getDirectoryEntries(SYSFS_PCI_DEVICES)) {
        const std::vector<std::string> entries =
            fileSystem->getDirectoryEntries(SYSFS_PCI_DEVICES + candidate);
        if (std::find(entries.begin(), entries.end(), filename) != entries.end()) return candidate;
    }
    return "";
}

Optional<UINT16> LinuxPCI_Operations::getPCI_SlotNumber(const PCI::PCI_Header& header) const {
    Optional<UINT16> slotNumber;
    std::optional<PCI::PCI_Header> address =
        makeAddress(header.getDomain(), header.getBus(), header.getDevice(), header.getFunction());
    while (address) {
        slotNumber = slots->getPCI_SlotNumber(*address);
        if (slotNumber.valid() && slotNumber.get() != 0) return slotNumber;
        address = parseFilename(findParent(makeFilename(*address)));
    }
    slotNumber = 0;
    return slotNumber;
}

PCI::PCI_ExpressCapabilityPtr LinuxPCI_Operations::getPCI_ExpressCapabilities(
    const PCI::PCI_Header& header) const {
    const std::string filename = makeFilename(header);
    const BinaryFileAccessorPtr file = fileSystem->createBinaryFileAccessor(
        SYSFS_PCI_DEVICES + filename + "/config", BinaryFileAccessor::UNBUFFERED);
    const ByteVector bytes = file->readBytes(0, HEADER_SIZE);
    if (bytes.size() < HEADER_SIZE)
        throw std::domain_error(Utility::formatText(
            "getPCI_ExpressCapabilities: reading pci config space of device %1% failed to "
            "retrieve all 64 header bytes, size read: %2%",
            filename, bytes.size()));
    PCI::PCI_ExpressCapabilityPtr capability;
    if (!(bytes[STATUS] & HAS_CAPABILITIES)) return capability;

    UINT8 offset = bytes[CAPABILITIES_POINTER];
    ByteVector entry = file->readBytes(offset, 4);
    if (entry.size() < 4) return capability;
    dbg::info(0) << "searching for pci express capability id:" << entry[0] << " at offset: " << offset
                 << std::endl;
    for (unsigned int ii = 1;
         entry[0] != PCI_EXPRESS_CAPABILITY && entry[0] != END_OF_CAPABILITIES && offset >= HEADER_SIZE;
         ++ii) {
        dbg::info(0) << "id:" << entry[0] << " offset: " << offset << std::endl;
        offset = entry[1];
        entry = file->readBytes(offset, 4);
        if (entry.size() < 4 || ii == MAXIMUM_CAPABILITIES) return capability;
    }
    if (entry[0] == PCI_EXPRESS_CAPABILITY) {
        dbg::info(0) << "found pci express capability id:" << entry[0] << " at offset: " << offset
                     << std::endl;
        ByteVector record = file->readBytes(offset, sizeof(PCI::PCI_ExpressCapabilityData));
        capability = boost::make_shared<PCI::PCI_ExpressCapability>();
        capability->setBytes(record);
        dbg::info(0) << "link status: " << Utility::formatText("%x %x", record[0x12], record[0x13])
                     << std::endl;
    }
    dbg::info(0) << "id:" << entry[0] << std::endl;
    dbg::info(0) << "offset:" << entry[1] << std::endl;
    return capability;
}

std::string LinuxPCI_Operations::getPCI_SlotName(const PCI::PCI_Header& header) const {
    return slots->getPCI_SlotName(header);
}
