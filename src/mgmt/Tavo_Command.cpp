#include "mgmt/Tavo_Command.h"

#include "events/Errors.h"

namespace Tavo {

void Tavo_Command::checkValid(const std::string& where) const {
    if (!valid)
        throw err::SoftwareAssertionError(where,
                                          "Command contains invalid data. Try calling execute() first.");
}

}  // namespace Tavo
