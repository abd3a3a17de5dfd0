// The logical processors that the server has and Linux doesn't use.
#pragma once

#include "files/FileSystemOperations.h"
#include "foundation/Types.h"

namespace cpu {

/// Those that are switched off, and those that Linux was told to leave out when it started. Where the second
/// threads of all cores are off, these don't count: the cores are tested all the same.
UINT32 countUnusedProcessors(const FileSystemOperations& files);

}  // namespace cpu
