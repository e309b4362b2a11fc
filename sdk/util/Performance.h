#pragma once

#include <optional>
#include <string>
#include <unordered_map>

#include "platform/core/Clock.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Diagnostics {

/// Stopwatches by key, for developers. Main thread only.
class Performance {
public:
    static void StartExecution(const std::string& key);  ///< starts or restarts the stopwatch
    static void EndExecution(const std::string& key);    ///< stops and logs the measured time
    /// The measured time in units of 100 ns, even while the stopwatch runs. Nullopt if it was never started.
    static std::optional<int64_t> TryGetExecutionTimeTicks(const std::string& key);
    static std::optional<float> TryGetExecutionTimeSeconds(const std::string& key);

private:
    struct Stopwatch {
        Ticks start{0};
        std::optional<Ticks> end;
        Ticks Elapsed() const { return end.value_or(Clock::Current().Stopwatch()) - start; }
    };
    static Stopwatch* Find(const std::string& key);
    static inline std::unordered_map<std::string, Stopwatch> RegisteredExecutions;
};

}  // namespace Veltrane::Diagnostics
