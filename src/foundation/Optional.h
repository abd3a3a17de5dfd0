// A value that may be absent and that can't be read before somebody has asked whether it is there.
#pragma once

#include <boost/scoped_ptr.hpp>

#include <ostream>
#include <stdexcept>

/// `valid()` writes a flag in a const operation: never share one object between threads.
template <typename T>
class Optional {
public:
    Optional() = default;
    Optional(const Optional& other) : value(other.value ? new T(*other.value) : nullptr) {}

    Optional& operator=(const T& other) {
        boost::scoped_ptr<T> copy(new T(other));
        value.swap(copy);
        tested = false;
        return *this;
    }
    Optional& operator=(const Optional& other) {
        boost::scoped_ptr<T> copy(other.value ? new T(*other.value) : nullptr);
        value.swap(copy);
        tested = false;
        return *this;
    }

    /// Whether a value is present; allows reading it until the next copy or assignment.
    bool valid() const {
        tested = true;
        return assigned();
    }
    /// The same answer without the permission to read.
    bool assigned() const { return value.get() != nullptr; }

    /// Throws std::logic_error for an untested or absent value.
    const T& get() const {
        if (!tested)
            throw std::logic_error("Optional<T> type conversion called without testing object for validity");
        if (!value) throw std::logic_error("Optional<T> type conversion called with invalid object");
        return *value;
    }
    operator const T&() const { return get(); }

    bool operator==(const Optional& other) const {
        return assigned() == other.assigned() && (!assigned() || *value == *other.value);
    }

    friend std::ostream& operator<<(std::ostream& out, const Optional& optional) {
        return optional.assigned() ? out << *optional.value : out << "invalid";
    }

private:
    boost::scoped_ptr<T> value;
    mutable bool tested = false;
};
