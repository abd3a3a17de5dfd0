// Memory modules with the data of their own memory (SPD).
#pragma once

#include <vector>

#include "foundation/Types.h"

struct spdBytesStruct {
    std::vector<UINT8> spdBytes;
};

typedef std::vector<spdBytesStruct> spdBytesCollection;

class DIMM {
public:
    virtual ~DIMM() {}

    const std::vector<UINT8>& getSpd() const { return spd; }
    const UINT64& getType17Handle() const { return type17Handle; }
    UINT64 getDimmSize() const { return dimmSize; }
    UINT64 getCpuIndex() const { return cpuIndex; }
    UINT64 getDimmIndex() const { return dimmIndex; }
    UINT64 getChannelIndex() const { return channelIndex; }
    UINT64 getLogicalDimmZeroBasedIndex() const { return logicalDimmZeroBasedIndex; }
    UINT64 getMemoryControllerIndex() const { return memoryControllerIndex; }

    void setSpd(const std::vector<UINT8>& bytes) { spd = bytes; }
    void setType17Handle(const UINT64& handle) { type17Handle = handle; }
    void setDimmSize(UINT64 size) { dimmSize = size; }
    void setCpuIndex(UINT64 index) { cpuIndex = index; }
    void setDimmIndex(UINT64 index) { dimmIndex = index; }
    void setChannelIndex(UINT64 index) { channelIndex = index; }
    void setLogicalDimmZeroBasedIndex(UINT64 index) { logicalDimmZeroBasedIndex = index; }
    void setMemoryControllerIndex(UINT64 index) { memoryControllerIndex = index; }

    /// Whether both sit in the same place.
    bool operator==(const DIMM& other) const {
        return cpuIndex == other.cpuIndex && dimmIndex == other.dimmIndex &&
               channelIndex == other.channelIndex && memoryControllerIndex == other.memoryControllerIndex &&
               logicalDimmZeroBasedIndex == other.logicalDimmZeroBasedIndex;
    }

private:
    std::vector<UINT8> spd;
    UINT64 type17Handle = 0;
    UINT64 dimmSize = 0;
    UINT64 cpuIndex = 0;
    UINT64 dimmIndex = 0;  // counted from 0
    UINT64 channelIndex = 0;
    UINT64 logicalDimmZeroBasedIndex = 0;
    UINT64 memoryControllerIndex = 0;
};
