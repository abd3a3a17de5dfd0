// The sensor data records of a management controller in memory, and records to put into it.
#pragma once

#include <map>

#include "support/FakeIPMI_Device.h"

/// A sensor's record; full ones also say how a raw reading becomes a value.
struct FakeSensorRecord {
    UINT8 number = 1;
    UINT8 sensorType = 0x01;
    UINT8 readingType = 0x01;  // analog
    UINT8 entityID = 0x03;
    UINT8 entityInstance = 1;
    UINT8 ownerID = 0x20;
    UINT8 ownerLUN_Channel = 0;
    std::string name = "Temp";
    UINT8 nameCode = 0xC4;
    UINT8 format = 0;                         // record byte 21
    UINT8 linearization = 0;                  // record byte 24
    ByteVector factors = {1, 0, 0, 0, 0, 0};  // record bytes 25 to 30

    ByteVector full() const {
        ByteVector record = makeCommonPart(0x01, 48, 48);
        record[20] = format;
        record[23] = linearization;
        std::copy(factors.begin(), factors.end(), record.begin() + 24);
        return record;
    }
    ByteVector compact() const { return makeCommonPart(0x02, 32, 32); }

private:
    ByteVector makeCommonPart(UINT8 type, std::size_t length, std::size_t nameCodeByte) const {
        ByteVector record(length);
        record[3] = type;
        record[5] = ownerID;
        record[6] = ownerLUN_Channel;
        record[7] = number;
        record[8] = entityID;
        record[9] = entityInstance;
        record[12] = sensorType;
        record[13] = readingType;
        record[21] = 1;
        record[nameCodeByte - 1] = nameCode;
        record.insert(record.end(), name.begin(), name.end());
        return record;
    }
};

class FakeSDR_Repository {
public:
    /// Answers Get SDR, or Get Device SDR. The repository must outlive the device's use.
    void serve(FakeIPMI_Device& device, UINT8 netFn = 0x0A, UINT8 command = 0x23) {
        device.answer(netFn, command, 6, [this](const ByteVector& request) { return answer(request); });
    }
    /// The records are numbered from 0.
    void add(const ByteVector& record) { records.push_back(record); }

    std::map<std::size_t, UINT16> links;  // where a record isn't followed by its neighbour
    std::size_t longestAnswer = 68;

private:
    ByteVector answer(const ByteVector& request) const {
        if (request[0] || request[1] || request[4] || request[5] != 0xFF) return {0xCC};
        const std::size_t recordID = request[2] | request[3] << 8;
        if (recordID >= records.size()) return {0xCB};
        const auto link = links.find(recordID);
        const std::size_t next = link != links.end()              ? link->second
                                 : recordID + 1 == records.size() ? 0xFFFF
                                                                  : recordID + 1;
        ByteVector response = {0, UINT8(next), UINT8(next >> 8)};
        response.insert(response.end(), records[recordID].begin(), records[recordID].end());
        response.resize(std::min(response.size(), longestAnswer));
        return response;
    }

    std::vector<ByteVector> records;
};
