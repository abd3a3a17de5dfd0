// Locks that no other process knows: they are free, and count who holds them.
#pragma once

#include <boost/make_shared.hpp>

#include <string>
#include <vector>

#include "os/InterprocessOperations.h"

class FakeInterprocessOperations : public InterprocessOperations {
public:
    /// The names of the locks that were opened.
    std::vector<std::string> opened;
    /// The times that were given to each wait, in seconds.
    std::vector<unsigned int> waits;
    int held = 0;

    InterprocessNamedMutexPtr createInterprocessNamedMutex(const std::string& lockName) override {
        opened.push_back(lockName);
        return boost::make_shared<Mutex>(*this);
    }

private:
    struct Lock : InterprocessScopedLock {
        explicit Lock(int& held) : held(held) { ++held; }
        ~Lock() override { --held; }
        int& held;
    };
    struct Mutex : InterprocessNamedMutex {
        explicit Mutex(FakeInterprocessOperations& operations) : operations(operations) {}
        std::unique_ptr<InterprocessScopedLock> createScopedLockTimed(unsigned int timeoutSeconds) override {
            operations.waits.push_back(timeoutSeconds);
            return std::make_unique<Lock>(operations.held);
        }
        FakeInterprocessOperations& operations;
    };
};
