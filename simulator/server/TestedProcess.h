// The process that runs on the simulated server. It ends with the server, whatever way that ends.
#pragma once

#include <sys/types.h>

#include <chrono>
#include <string>
#include <vector>

class TestedProcess {
public:
    typedef std::chrono::duration<double, std::milli> Milliseconds;

    explicit TestedProcess(const std::vector<std::string>& command);
    TestedProcess(const TestedProcess&) = delete;
    ~TestedProcess();

    /// From now on signals to the server are for the process: the server is there until it has ended.
    void receiveSignals() const;
    /// False when the process has ended before.
    bool runFor(Milliseconds time) const;
    /// Whether a thread runs, or would if others left it a processor.
    bool isAtWork() const;
    /// Waits for the end: the exit code; 128 and the signal's number when a signal ended it.
    int getExitCode();

private:
    const pid_t id;
    const int file;  // becomes readable at its end
};
