#pragma once

#include <chrono>
#include <cstdint>

#include "platform/core/Hold.h"
#include "platform/core/Reachable.h"

namespace platform {

/// 100-nanosecond steps, the unit of every date, time span and stopwatch.
using Ticks = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;

/// A length of time that can be saved in stored data.
struct TimeSpan {
    Ticks ticks{0};
    friend auto operator<=>(const TimeSpan&, const TimeSpan&) = default;
};

/// A date and time of day; ticks since midnight, January 1st of the year 1.
struct DateTime {
    Ticks ticks{0};
    friend auto operator<=>(const DateTime&, const DateTime&) = default;
};

/// The source of real time for a Clock: SystemTime, or ManualTime in tests.
class TimeSource {
public:
    virtual ~TimeSource() = default;
    virtual Ticks SinceStart() = 0;  ///< time since this source was created; never decreases
    virtual DateTime UtcNow() = 0;
    virtual Ticks OffsetFromUtc() { return Ticks(0); }  ///< local time minus UTC
};

/// The game's clock, in seconds. Its frame times change only in BeginFrame(), so that everything that moves
/// or waits in a frame uses the same time. Scaled time runs at Scale() times the speed of real time and stops
/// while the game is paused. Totals are doubles, because a float is too coarse for single frames after some
/// hours.
class Clock : public Reachable<Clock> {
public:
    explicit Clock(TimeSource& source) : source(source), lastFrame(source.SinceStart()) {}

    float Delta() const { return delta; }                  ///< scaled time since the previous frame
    float UnscaledDelta() const { return unscaledDelta; }  ///< real time since the previous frame
    float SmoothDelta() const { return smoothDelta; }      ///< Delta(), averaged over the last frames
    double Time() const { return time; }                   ///< scaled time from the start to this frame
    double UnscaledTime() const { return unscaledTime; }
    uint64_t Frame() const { return frame; }  ///< how many frames have begun

    float Scale() const { return holds.Any() ? 0 : scale; }
    /// At 0, scaled time stops: there are no physics steps, and routines that wait for Seconds don't go on.
    void SetScale(float value) { scale = value < 0 ? 0 : value; }
    Holds holds;                                          ///< while any TimeHold is taken, Scale() is 0
    static constexpr float FixedStep() { return 0.02f; }  ///< length of a physics step in seconds
    /// A wait may end this many seconds early. This makes up for rounding: a wait of 0.1 s must end after
    /// five frames of 0.02 s, not after six.
    static constexpr double Rounding = 1e-4;

    /// Real time from the start to this very moment, not to the frame's beginning.
    double RealTime() const { return std::chrono::duration<double>(source.SinceStart()).count(); }
    Ticks Stopwatch() const { return source.SinceStart(); }
    DateTime UtcNow() const { return source.UtcNow(); }
    DateTime Now() const { return {source.UtcNow().ticks + source.OffsetFromUtc()}; }

    int TargetFrameRate() const { return targetFrameRate; }  ///< -1 means the display's refresh rate
    void SetTargetFrameRate(int value) { targetFrameRate = value; }

    /// Begins a frame and updates its times. After a long frame, scaled time advances as if the frame had
    /// taken a third of a second, so that nothing in the scene jumps.
    void BeginFrame();
    /// Returns how many physics steps are due. Call it once per frame: a second call returns 0.
    int TakeFixedSteps();
    /// The frame's position between the last physics step (0) and the next (1), for interpolation. Call after
    /// TakeFixedSteps().
    float StepShare() const { return static_cast<float>(unsteppedTime / FixedStep()); }

private:
    TimeSource& source;
    Ticks lastFrame;
    float delta = 0, unscaledDelta = 0, smoothDelta = 0, scale = 1;
    /// `unsteppedTime` is the scaled time that physics steps haven't covered yet.
    double time = 0, unscaledTime = 0, unsteppedTime = 0;
    uint64_t frame = 0;
    int targetFrameRate = -1;
};

/// Stops scaled time from Take() until Release() or its destruction, for example while the pause menu or a
/// video is shown. Time goes on when no TimeHold is taken any more.
class TimeHold : public Hold {
public:
    void Take() { Hold::Take(Clock::Current().holds); }
};

/// Time that changes only by Advance(), for tests and for running the game without a window.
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
