// Does something whatever way a scope is left.
#pragma once

#include <boost/function.hpp>
#include <boost/noncopyable.hpp>

/// What the action throws is dropped: a cancellation too, so that nothing the user must be told belongs here.
/// An action that adds to a result needs the result declared before its guard.
class OnScopeExit : boost::noncopyable {
public:
    explicit OnScopeExit(const boost::function<void()>& action) : action(action) {}
    virtual ~OnScopeExit() {
        try {
            action();
        } catch (...) {
        }
    }

private:
    boost::function<void()> action;
};
