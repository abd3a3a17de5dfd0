#include "support/FailingAllocations.h"

#include <cstdlib>

namespace {

thread_local struct {
    bool active;
    bool all;
    unsigned int remaining;  // before the one that fails
    bool failed;
} state;

void* allocate(std::size_t size) noexcept {
    if (state.active && (state.all || state.remaining-- == 0)) {
        state.failed = true;
        return nullptr;
    }
    return std::malloc(size == 0 ? 1 : size);
}

void* allocateOrThrow(std::size_t size) {
    if (void* const memory = allocate(size)) return memory;
    throw std::bad_alloc();
}

}  // namespace

FailingAllocations::FailingAllocations() {
    state = {true, true, 0, false};
}

FailingAllocations::FailingAllocations(unsigned int number) {
    state = {true, false, number, false};
}

bool FailingAllocations::end() {
    state.active = false;
    return state.failed;
}

// All of them: a sanitizer wants memory to go back the way it came.
void* operator new(std::size_t size) {
    return allocateOrThrow(size);
}
void* operator new[](std::size_t size) {
    return allocateOrThrow(size);
}
void* operator new(std::size_t size, const std::nothrow_t&) noexcept {
    return allocate(size);
}
void* operator new[](std::size_t size, const std::nothrow_t&) noexcept {
    return allocate(size);
}
void operator delete(void* memory) noexcept {
    std::free(memory);
}
void operator delete[](void* memory) noexcept {
    std::free(memory);
}
void operator delete(void* memory, std::size_t) noexcept {
    std::free(memory);
}
void operator delete[](void* memory, std::size_t) noexcept {
    std::free(memory);
}
