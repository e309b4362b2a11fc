#pragma once

#include <cstddef>
#include <functional>

namespace platform {

/// Calls the job with each number below the count, several at a time on threads of their own, and comes back
/// when all have ended. What one throws is logged, and the others go on.
void RunTogether(size_t count, const std::function<void(size_t)>& job);

}  // namespace platform
