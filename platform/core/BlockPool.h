#pragma once

#include <cstddef>

namespace platform {

/// Memory for what comes and goes by the thousands, such as the frames of routines: blocks that were given
/// back are used again at once. Main thread only.
class BlockPool {
public:
    static void* Take(size_t size);
    static void GiveBack(void* block, size_t size);
};

}  // namespace platform
