#include "platform/core/LocalTime.h"

#include <ctime>

namespace platform {
namespace {

constexpr Ticks UnixEpoch{621'355'968'000'000'000};

/// Local time minus UTC at a given moment, by the rules of the machine's time zone.
std::chrono::seconds MachineOffset(DateTime utc) {
    std::time_t seconds = std::chrono::floor<std::chrono::seconds>(utc.ticks - UnixEpoch).count();
    std::tm local{};
    return std::chrono::seconds(localtime_r(&seconds, &local) ? local.tm_gmtoff : 0);
}

/// Local time minus UTC at a given moment. This is the Clock's current offset, which tests may set, corrected
/// if summer time is in force only now or only at that moment.
Ticks OffsetAt(DateTime utc) {
    if (!Clock::Exists()) return Ticks(0);
    auto now = Clock::Current().UtcNow();
    auto today = std::chrono::round<std::chrono::minutes>(Clock::Current().Now().ticks - now.ticks);
    return today + MachineOffset(utc) - MachineOffset(now);
}

}  // namespace

DateTime ToLocalTime(DateTime utc) { return {utc.ticks + OffsetAt(utc)}; }

DateTime ToUtc(DateTime local) {
    // When summer time ends, an hour occurs twice. The result must be its first occurrence, which is still in
    // summer time. So estimate the moment with the offset of the day before.
    DateTime nearly{local.ticks - OffsetAt({local.ticks - std::chrono::hours(24)})};
    return {local.ticks - OffsetAt(nearly)};
}

}  // namespace platform
