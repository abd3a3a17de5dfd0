// A directory that holds what a server shows in /sys and /dev, and the way to run a program in it.
#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "simulator/server/Machine.h"

struct _UMockdevTestbed;

struct ServerOptions {
    enum Table { WHOLE, MISSING, DAMAGED };

    Table table = WHOLE;
    unsigned int extraSockets = 0;  // populated ones that the machine doesn't have
    unsigned int emptySockets = 0;
    unsigned int degrees = 45;
    std::map<std::uint32_t, std::uint64_t> registers;  // model-specific ones, of every processor
    std::string systemID = "SERVER0123";
    bool hasIPMI = true;
    bool hasManagementProcessor = true;
    double timeLapse = 1;                      // so many times faster than the machine's
    std::map<std::string, std::string> state;  // of the management processor
};

class SimulatedServer {
public:
    explicit SimulatedServer(const ServerOptions& options);

    /// The program's exit code; 128 and the signal's number when a signal ended it.
    int run(const std::vector<std::string>& command) const;

private:
    /// The directory, removed with all it holds, and what answers for its device files.
    struct TestBed {
        TestBed();
        TestBed(const TestBed&) = delete;
        ~TestBed();

        _UMockdevTestbed* const object;
        std::filesystem::path path;
    };

    void makeFirmwareTables() const;
    void makeProcessorDirectories() const;
    void makePCI_Functions() const;
    void makeRegisterFiles() const;
    /// Those of the management processor, and what controls the kernel.
    void offerPrograms() const;

    void write(const std::string& path, const std::string& contents) const;
    void write(const std::string& path, const std::vector<std::uint8_t>& bytes) const;

    const ServerOptions options;
    const Machine machine;
    const TestBed root;
    const std::filesystem::path stateFolder;
};
