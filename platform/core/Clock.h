#pragma once

#include <chrono>
#include <cstdint>

#include "platform/core/Hold.h"
#include "platform/core/Reachable.h"

namespace platform {

/// 100-nanosecond steps, the unit of every date, time span and stopwatch.
using Ticks = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;

/// A length of time as stored data knows it.
struct TimeSpan {
    Ticks ticks{0};
    friend auto operator<=>(const TimeSpan&, const TimeSpan&) = default;
};

/// A date and time of day; ticks since midnight, January 1st of the year 1.
struct DateTime {
    Ticks ticks{0};
    friend auto operator<=>(const DateTime&, const DateTime&) = default;
};

/// Where real time comes from: the machine, or a test that moves it by hand.
class TimeSource {
public:
    virtual ~TimeSource() = default;
    virtual Ticks SinceStart() = 0;  ///< never goes back
    virtual DateTime UtcNow() = 0;
    virtual Ticks OffsetFromUtc() { return Ticks(0); }  ///< of local time
};

/// The time of the running frame. Everything that waits or moves reads it here. Seconds, single precision;
/// the totals are doubles, for a float loses frames after some hours.
class Clock : public Reachable<Clock> {
public:
    explicit Clock(TimeSource& source) : source(source), lastFrame(source.SinceStart()) {}

    float Delta() const { return delta; }  ///< of this frame, scaled
    float UnscaledDelta() const { return unscaledDelta; }
    float SmoothDelta() const { return smoothDelta; }  ///< scaled, averaged over the last frames
    double Time() const { return time; }               ///< scaled, since the start, at this frame
    double UnscaledTime() const { return unscaledTime; }
    uint64_t Frame() const { return frame; }  ///< how many frames have begun

    float Scale() const { return holds.Any() ? 0 : scale; }
    void SetScale(float value) { scale = value < 0 ? 0 : value; }  ///< 0 stops physics steps and scaled waits
    Holds holds;                                                   ///< while there is one, the scale is 0
    static constexpr float FixedStep() { return 0.02f; }
    /// Seconds that a wait may end too early: lengths of time are single precision, and 0.1 is to be over
    /// after five frames of 0.02.
    static constexpr double Rounding = 1e-4;

    double RealTime() const { return std::chrono::duration<double>(source.SinceStart()).count(); }
    Ticks Stopwatch() const { return source.SinceStart(); }
    DateTime UtcNow() const { return source.UtcNow(); }
    DateTime Now() const { return {source.UtcNow().ticks + source.OffsetFromUtc()}; }

    int TargetFrameRate() const { return targetFrameRate; }  ///< -1: the display's
    void SetTargetFrameRate(int value) { targetFrameRate = value; }

    /// Begins a frame. A stall counts as at most a third of a second, so that nothing leaps.
    void BeginFrame();
    /// How many physics steps the frame owes.
    int TakeFixedSteps();
    /// How far the frame is on the way from the last physics step to the next, 0 to 1.
    float StepShare() const { return static_cast<float>(stepsOwed / FixedStep()); }

private:
    TimeSource& source;
    Ticks lastFrame;
    float delta = 0, unscaledDelta = 0, smoothDelta = 0, scale = 1;
    double time = 0, unscaledTime = 0, stepsOwed = 0;
    uint64_t frame = 0;
    int targetFrameRate = -1;
};

/// Scaled time stands still for as long as anybody holds it: the pause menu, a video, the rating window.
class TimeHold : public Hold {
public:
    void Take() { Hold::Take(Clock::Current().holds); }
};

/// Time that stands still until somebody moves it.
class ManualTime : public TimeSource {
public:
    Ticks SinceStart() override { return elapsed; }
    DateTime UtcNow() override { return {start.ticks + elapsed}; }
    Ticks OffsetFromUtc() override { return offset; }
    void Advance(Ticks by) { elapsed += by; }

    DateTime start{Ticks(638'396'640'000'000'000)};  ///< 2024-01-01 00:00
    Ticks offset{0};

private:
    Ticks elapsed{0};
};

class SystemTime : public TimeSource {
public:
    Ticks SinceStart() override;
    DateTime UtcNow() override;
    Ticks OffsetFromUtc() override;

private:
    std::chrono::steady_clock::time_point start = std::chrono::steady_clock::now();
};

}  // namespace platform
