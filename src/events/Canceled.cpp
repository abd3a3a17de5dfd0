#include "events/Canceled.h"

Canceled::~Canceled() = default;

const char* Canceled::what() const {
    return "Requesting cancelation of a running test";
}
