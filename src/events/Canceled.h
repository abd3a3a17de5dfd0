// Ends a run that the user has cancelled. Not an error, and not a std::exception: hosts catch it by its type.
#pragma once

class __attribute__((visibility("default"))) Canceled {
public:
    Canceled() = default;
    Canceled(const Canceled&) = default;
    virtual ~Canceled();
    virtual const char* what() const;
};
