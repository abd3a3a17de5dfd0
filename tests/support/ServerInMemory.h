// A server whose power can be regulated: its management processor, its processors and the work they do,
// without hardware and without time.
#pragma once

#include <boost/make_shared.hpp>

#include <functional>
#include <map>
#include <set>
#include <string>

#include "events/Evt.h"
#include "events/OperationGuard.h"
#include "hwaccess/cpu/DeviceOperations.h"
#include "hwaccess/cpu/tests/StressAlgorithm.h"
#include "mgmt/Tavo_Operations.h"
#include "support/FakeTimeOperations.h"

class ServerInMemory {
public:
    static constexpr UINT32 LOWEST_POWER_CAP = 180;
    UINT32 offeredPowerCap = LOWEST_POWER_CAP;  // as the lowest

    // What a test must leave as it was.
    UINT32 powerCap = 400;
    Tavo::ProcessorPowerRegulatorSetting regulator = Tavo::Dynamic;
    UINT32 frequency = 0;  // of all processors; 0 is the kernel's business

    // How the server misbehaves.
    bool isHot = false;                  // crosses its heat threshold under load
    bool ignoresPower = false;           // is as fast as ever, and never throttled
    bool keepsPowerCap = false;          // accepts others, but ignores them
    bool throttlesAlways = false;        // also without a cap
    bool heatIsUnreadable = false;       // but for the first reading after a reset
    std::map<std::string, int> refused;  // how many of the next calls of an operation fail
    std::string throwing;                // the operation that throws
    std::string losingAnswers;           // the operation that does its work before it throws
    std::function<void(const std::string& operation)> onCall;

    /// Counts down the refusals of an operation.
    EventStatus answer(const std::string& operation) {
        ++calls[operation];
        if (onCall) onCall(operation);
        if (operation == throwing) throw std::runtime_error(operation);
        const auto left = refused.find(operation);
        if (left == refused.end() || left->second-- <= 0) return EventStatus();
        return Evt::risInterfaceException;
    }

    template <typename Value>
    EventStatus write(const std::string& operation, Value& held, const Value& value) {
        const EventStatus status = answer(operation);
        if (!status.hasFailureEvents()) held = value;
        if (operation == losingAnswers) throw std::runtime_error(operation);
        return status;
    }

    bool isSlow() const {
        return !ignoresPower && (powerCap <= LOWEST_POWER_CAP || regulator == Tavo::Min || frequency == 1);
    }
    /// What work leaves behind.
    void work() {
        if (isHot) heatThresholdExceeded = true;
        if (throttlesAlways || (powerCap <= LOWEST_POWER_CAP && !ignoresPower)) {
            isThrottled = true;
            if (regulator == Tavo::Max) ++dutyCycle;  // else it needs less than any cap
        }
    }

    std::map<std::string, int> calls;
    bool heatThresholdExceeded = false;
    bool isThrottled = false;
    UINT16 dutyCycle = 0;
};

class InMemoryTavo_Operations : public Tavo::Tavo_Operations {
public:
    explicit InMemoryTavo_Operations(ServerInMemory& server)
        : Tavo_Operations(nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, true), server(server) {}

    EventStatus getPowerCap(UINT32& cap) override { return read("getPowerCap", server.powerCap, cap); }
    EventStatus setPowerCap(UINT32 cap) override {
        server.dutyCycle = 0;
        return server.write("setPowerCap", server.powerCap, server.keepsPowerCap ? server.powerCap : cap);
    }
    EventStatus getMinPowerCap(UINT32& cap) override {
        return read("getMinPowerCap", server.offeredPowerCap, cap);
    }
    EventStatus getProcessorPowerRegulatorSetting(Tavo::ProcessorPowerRegulatorSetting& setting) override {
        return read("getRegulator", server.regulator, setting);
    }
    EventStatus setProcessorPowerRegulatorSetting(Tavo::ProcessorPowerRegulatorSetting setting) override {
        return server.write("setRegulator", server.regulator, setting);
    }
    EventStatus getAveragePowerCount(UINT16& count) override { return read("getCounters", UINT16(7), count); }
    EventStatus getAveragePowerCapDutyCycleMSW(UINT16& msw) override {
        return read("getCounters", UINT16(0), msw);
    }
    EventStatus getAveragePowerCapDutyCycleLSW(UINT16& lsw) override {
        return read("getCounters", server.dutyCycle, lsw);
    }
    EventStatus getProchotReasons() override { return server.answer("getProchotReasons"); }

    /// The guard of the throttle check.
    Tavo::ProcessorPowerRegulatorSettingSetAndRestorePtr createProcessorPowerRegulatorSettingSetAndRestore()
        override {
        return boost::make_shared<Guard>(*this);
    }

private:
    class Guard : public Tavo::ProcessorPowerRegulatorSettingSetAndRestore {
    public:
        explicit Guard(InMemoryTavo_Operations& operations) : operations(operations) { read(original); }
        ~Guard() override {
            if (original == Tavo::NoSetting) return;
            EventStatus unread;
            guardOperation("~Guard", unread, [this] { write(original); });
        }
        void release() override { original = Tavo::NoSetting; }
        EventStatus read(Tavo::ProcessorPowerRegulatorSetting& setting) const override {
            return operations.getProcessorPowerRegulatorSetting(setting);
        }
        EventStatus write(Tavo::ProcessorPowerRegulatorSetting setting) const override {
            return operations.setProcessorPowerRegulatorSetting(setting);
        }

    private:
        InMemoryTavo_Operations& operations;
        Tavo::ProcessorPowerRegulatorSetting original = Tavo::NoSetting;
    };

    template <typename Value>
    EventStatus read(const char* operation, const Value& held, Value& value) {
        const EventStatus status = server.answer(operation);
        if (!status.hasFailureEvents()) value = held;
        return status;
    }

    ServerInMemory& server;
};

class InMemoryProcessor : public cpu::DeviceOperations {
public:
    explicit InMemoryProcessor(ServerInMemory& server) : server(server) {}

    EventStatus resetHeatThresholdStatus() override {
        readings = 0;
        return server.write("resetHeatThresholdStatus", server.heatThresholdExceeded, false);
    }
    EventStatus wasHeatThresholdExceeded(bool& exceeded) override {
        if (server.heatIsUnreadable && readings++ > 0) return Evt::operationException;
        exceeded = server.heatThresholdExceeded;
        return server.answer("wasHeatThresholdExceeded");
    }
    EventStatus resetProcessorThrottledStatus() override {
        return server.write("resetProcessorThrottledStatus", server.isThrottled, false);
    }
    EventStatus hasProcessorThrottled(bool& throttled) override {
        throttled = server.isThrottled;
        return server.answer("hasProcessorThrottled");
    }
    EventStatus getCurrentTemperature(UINT16& degrees) override {
        degrees = 60;
        return EventStatus();
    }
    EventStatus getPStateVoltage(float& volts) override {
        volts = 1.1f;
        return EventStatus();
    }

private:
    ServerInMemory& server;
    int readings = 0;
};

/// Work whose time passes on the server's clock: a slow server needs 2.7 times as long.
class InMemoryStress : public cpu::StressAlgorithm {
public:
    InMemoryStress(ServerInMemory& server, const boost::shared_ptr<FakeTimeOperations>& time)
        : server(server), time(time) {}

    void foregroundStress(Duration duration) override {
        server.answer("stress");
        server.work();
        time->sleepMilliseconds(static_cast<unsigned int>(duration.total_milliseconds()));
    }
    Durations performTimedExercise(UINT64 iterations) override {
        server.answer("stress");
        server.work();
        return {boost::posix_time::microseconds(iterations * (server.isSlow() ? 27 : 10))};
    }
    void setPriority(ThreadPriority) override {}

private:
    ServerInMemory& server;
    boost::shared_ptr<FakeTimeOperations> time;
};
