// A browser over a sysfs tree and device nodes that a test makes up.
#pragma once

#include <gtest/gtest.h>

#include <boost/make_shared.hpp>

#include <map>
#include <string>
#include <vector>

#include "os/sysfs/Linux_sysfsBrowser.h"
#include "support/FakeFileSystem.h"
#include "support/FakeIO_Connection.h"

/// Knows device nodes by path.
class FakeDeviceProperties : public Linux_DeviceProperties {
public:
    // The kind is 'b' for a block device and 'c' for a character device.
    struct Node {
        char kind;
        UINT32 major;
        UINT32 minor;
    };
    std::map<std::string, Node> nodes;

    bool isBlockDevice(const std::string& path) override { return find(path).kind == 'b'; }
    bool isCharacterDevice(const std::string& path) override { return find(path).kind == 'c'; }
    UINT32 getDeviceMajorNumber(const std::string& path) override { return find(path).major; }
    UINT32 getDeviceMinorNumber(const std::string& path) override { return find(path).minor; }

private:
    // An unknown path throws, as the real class does for a missing one. A path known to the
    // connections but not here thus acts as a broken node.
    const Node& find(const std::string& path) const {
        const auto found = nodes.find(path);
        if (found == nodes.end()) throw std::exception();
        return found->second;
    }
};

// The browser works on the three fakes below, so a test can add files and nodes at any time before
// the query that needs them.
class SysfsBrowserFixture : public testing::Test {
protected:
    typedef std::vector<std::string> Paths;

    // A node has to be entered twice: the connections make its path known to the browser, and the
    // properties give its kind and numbers. A second call for the same path replaces the numbers.
    void addNode(const std::string& path, const FakeDeviceProperties::Node& node) {
        connections.device(path);
        properties->nodes[path] = node;
    }
    /// The four identifiers of a PCI function.
    void addIdentifiers(const std::string& directory, const std::string& vendor, const std::string& device) {
        fileSystem.write(directory + "vendor", vendor + "\n");
        fileSystem.write(directory + "device", device + "\n");
        // The subsystem identifiers are the same for each function; tests tell boards apart by
        // vendor and device only.
        fileSystem.write(directory + "subsystem_vendor", "0x0001\n");
        fileSystem.write(directory + "subsystem_device", "0x0002\n");
    }

    /// The list of PCI boards: types by vendor and device.
    void writeBoardList(const std::map<std::string, std::string>& types) {
        std::string list = "<SSBoardList><PCI>";
        // The id is vendor and device without their "0x": 0x8086 and 0x0010 become "80860010".
        for (const auto& [id, type] : types) list += "<dev id=\"" + id + "\"><type>" + type + "</type></dev>";
        fileSystem.write("allboards.xml", list + "</PCI></SSBoardList>");
    }

    FakeFileSystemOperations fileSystem;
    FakeIO_ConnectionOperations connections;
    const boost::shared_ptr<FakeDeviceProperties> properties = boost::make_shared<FakeDeviceProperties>();
    // Members are initialised in the order of declaration, so the browser must stay behind the
    // three it is built from.
    Linux_sysfsBrowser browser{fileSystem, connections, properties};
};
