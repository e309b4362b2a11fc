#include "platform/core/Clock.h"

#include <algorithm>
#include <cmath>
#include <ctime>

namespace platform {
namespace {

constexpr float LongestFrame = 1.0f / 3;             // seconds; longer frames are cut to this in scaled time
constexpr float Smoothing = 0.2f;                    // weight of the newest frame in SmoothDelta()
constexpr Ticks UnixEpoch{621'355'968'000'000'000};  // 1970-01-01, in ticks since the year 1

}  // namespace

void Clock::BeginFrame() {
    auto now = source.SinceStart();
    auto seconds = std::chrono::duration<double>(now - lastFrame).count();
    lastFrame = now;
    unscaledDelta = static_cast<float>(seconds);
    delta = std::min(unscaledDelta, LongestFrame) * Scale();
    smoothDelta = frame == 0 ? delta : smoothDelta + (delta - smoothDelta) * Smoothing;
    unscaledTime += seconds;
    time += delta;
    unsteppedTime += delta;
    ++frame;
}

int Clock::TakeFixedSteps() {
    // The small tolerance makes up for rounding: 0.1 s must give five steps of 0.02 s, not four.
    auto steps = std::floor(unsteppedTime / FixedStep() + 1e-4);
    unsteppedTime = std::max(0.0, unsteppedTime - steps * FixedStep());
    return static_cast<int>(steps);
}

Ticks SystemTime::SinceStart() {
    return std::chrono::duration_cast<Ticks>(std::chrono::steady_clock::now() - start);
}

DateTime SystemTime::UtcNow() {
    return {UnixEpoch +
            std::chrono::duration_cast<Ticks>(std::chrono::system_clock::now().time_since_epoch())};
}

Ticks SystemTime::OffsetFromUtc() {
    auto now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    return std::chrono::seconds(local.tm_gmtoff);
}

}  // namespace platform
