#pragma once

#include <cstddef>

namespace platform {

/// Allocates memory for many small, short-lived objects, such as the coroutine frames of routines. Blocks
/// that are given back are kept and reused. Main thread only.
class BlockPool {
public:
    static void* Take(size_t size);
    static void GiveBack(void* block, size_t size);  ///< `size` must be the same as in Take()
};

}  // namespace platform
