/*
 * Measures named stretches of work with stopwatches in one static map. Starting writes an entry,
 * ending fixes its end time and logs the result, and the getters read it at any point after the
 * start. Entries stay in the map after their end, so results can be read later.
 */
#include "sdk/util/Performance.h"

#include "sdk/log/Log.h"

namespace Veltrane::Diagnostics {
namespace {

constexpr const char* Preamble = "Performance:";

}  // namespace

Performance::Stopwatch* Performance::Find(const std::string& key) {
    auto found = RegisteredExecutions.find(key);
    return found == RegisteredExecutions.end() ? nullptr : &found->second;
}

void Performance::StartExecution(const std::string& key) {
    // Replaces the whole entry, so a restart also clears the old end time.
    RegisteredExecutions[key] = {Clock::Current().Stopwatch(), std::nullopt};
}

void Performance::EndExecution(const std::string& key) {
    auto stopwatch = Find(key);
    if (!stopwatch) {
        Log::InfoFormat("{0} The key \"{1}\" not being currently measured. ignoring", Preamble, key);
        return;
    }
    // Only the first end counts: a second call logs the same time again.
    if (!stopwatch->end) stopwatch->end = Clock::Current().Stopwatch();
    auto elapsed = stopwatch->Elapsed();
    // The cast cuts off the fraction: 19,999 ticks of 100 ns are logged as 1 ms.
    Log::InfoFormat("{0} Execution of \"{1}\" took {2} ms ({3} ticks)", Preamble, key,
                    std::chrono::duration_cast<std::chrono::milliseconds>(elapsed).count(), elapsed.count());
}

std::optional<int64_t> Performance::TryGetExecutionTimeTicks(const std::string& key) {
    if (auto stopwatch = Find(key)) return stopwatch->Elapsed().count();
    Log::InfoFormat("{0} The key \"{1}\" has not been measured", Preamble, key);
    return std::nullopt;
}

std::optional<float> Performance::TryGetExecutionTimeSeconds(const std::string& key) {
    auto ticks = TryGetExecutionTimeTicks(key);
    if (!ticks) return std::nullopt;
    return std::chrono::duration<float>(Ticks(*ticks)).count();
}

}  // namespace Veltrane::Diagnostics
