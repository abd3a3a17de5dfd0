// Lets allocations fail, as they do when memory runs out.
#pragma once

#include <boost/noncopyable.hpp>

#include <new>
#include <set>

/// While it lives, this thread's allocations fail: all, or the one of a number that counts from 0.
class FailingAllocations : boost::noncopyable {
public:
    FailingAllocations();
    explicit FailingAllocations(unsigned int number);
    ~FailingAllocations() { end(); }
    /// Whether any has failed.
    bool end();
};

/// Runs the action again and again, with each of its allocations failing once. Gives all that it returned.
template <typename Action>
auto getResultsOf(const Action& action) {
    std::set<decltype(action())> results;
    for (unsigned int number = 0;; ++number) {
        FailingAllocations failing(number);
        try {
            const auto result = action();
            const bool isLast = !failing.end();
            results.insert(result);
            if (isLast) return results;
        } catch (const std::bad_alloc&) {
        }
    }
}
