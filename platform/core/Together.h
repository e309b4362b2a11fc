#pragma once

#include <cstddef>
#include <functional>

namespace platform {

/// Calls the job with each index below `count`, in parallel on up to four threads, and returns when all calls
/// have ended. If a call throws, the exception is logged and the other calls still run.
void RunTogether(size_t count, const std::function<void(size_t)>& job);

}  // namespace platform
