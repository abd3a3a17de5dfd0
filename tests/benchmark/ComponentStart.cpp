// Prints how long the component takes to start, and what the Python interpreter adds to that.
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <functional>
#include <stdexcept>
#include <vector>

#include "LoadedComponent.h"
#include "mgmt/RIS/RISManager.h"
#include "os/TimeOperations.h"

namespace {

/// Each round is a process of its own: an interpreter starts only once in one.
void measure(const char* name, const std::function<void()>& action) {
    void* const shared =
        ::mmap(nullptr, sizeof(double), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    double& elapsed = *static_cast<double*>(shared);
    std::vector<double> times;
    for (int round = 0; round < 21; ++round) {
        if (::fork() == 0) {
            const ElapsedTimer timer;
            action();
            elapsed = static_cast<double>(timer.getElapsedDuration().total_microseconds()) / 1e3;
            ::_exit(0);
        }
        int status = 0;
        if (::wait(&status) < 0 || status != 0) throw std::runtime_error("a start has failed");
        times.push_back(elapsed);
    }
    std::sort(times.begin(), times.end());
    std::printf("%-30s fastest %6.1f ms   median %6.1f ms\n", name, times.front(), times[times.size() / 2]);
}

}  // namespace

int main() {
    const std::filesystem::path library = LoadedComponent::builtLibrary();
    std::filesystem::current_path(library.parent_path());
    measure("start of the component", [&] {
        const LoadedComponent component(library);
        component.InitializeTCTranslator("en");
        component.Initialize("<testComponent component='cpu'/>");
    });
    measure("the interpreter's part of it", [] { new RISManager(false, true); });
}
