#include "game/world/effects/DynamicResolution.h"

#include <algorithm>
#include <cmath>

#include "platform/canvas/TextBox.h"
#include "platform/core/Text.h"
#include "platform/core/TypeSource.h"
#include "platform/device/Screen.h"
#include "platform/render/Scenery.h"
#include "platform/scene/World.h"

namespace Game {
namespace {

int32_t Part(int32_t whole, float share) { return static_cast<int32_t>(static_cast<float>(whole) * share); }

}  // namespace

void DynamicResolution::Describe(TypeBuilder<DynamicResolution>& type) {
    using T = DynamicResolution;
    type.Field<&T::EnableText>()
        .Field<&T::DisableResolutionChangesAndEvaluation>()
        .Field<&T::StartingRatioOverride>()
        .Field<&T::StaticResolution>()
        .Field<&T::BasedOnSceneAvg>()
        .Field<&T::InvokeRecursively>()
        .Field<&T::OnlyOnSceneChange>()
        .Field<&T::InferiorFpsLimit>()
        .Field<&T::SuperiorFpsLimit>()
        .Field<&T::targetFrameRate>()
        .Method("Evaluate", &T::Evaluate);
}

void DynamicResolution::ForgetMeasurements() {
    startAvg = false;
    fpsAccumulator = currentFps = avgFpsAccumulator = currentAvgFps = lastSceneAvgFps = 0;
}

void DynamicResolution::Initialize() {
    ForgetMeasurements();
    auto& screen = Screen::Current();
    if (originalwidth == 0) originalwidth = screen.Width();
    if (originalheight == 0) originalheight = screen.Height();
}

void DynamicResolution::OnCreate() {
    Initialize();
    loadedAt = World().Time().RealTime();
    World().SceneLoaded.Add(this,
                            [this](const SceneHandle&, LoadMode) { loadedAt = World().Time().RealTime(); });
    Screen::Current().Changed.Add(this, &DynamicResolution::FollowScreen);
}

void DynamicResolution::OnEnable() {
    Clock::Current().SetTargetFrameRate(targetFrameRate);
    Owner().SetActive(!DisableResolutionChangesAndEvaluation);
    if (DisableResolutionChangesAndEvaluation) return;
    ForgetMeasurements();
    if (currentwidth == 0) currentwidth = originalwidth;
    if (currentheight == 0) currentheight = originalheight;
    FindLimits();
    ratio = resized ? 1 : StartingRatioOverride;
    fpsNextPeriod = World().Time().RealTime() + fpsMeasurePeriod;
    text = Find<TextBox>();

    if (ratio != 1 && (!resized || StaticResolution)) {
        Apply(Part(currentwidth, ratio), Part(currentheight, ratio));
    } else if (resized || Scenery::Current().worldResolution) {
        // Also replaces a resolution that another DynamicResolution has set.
        Apply(currentwidth, currentheight);
    }
    ShowText();
    if (!StaticResolution) ScheduleEvaluation();
}

void DynamicResolution::FindLimits() {
    constexpr float Least = 0.7f;
    minimalwidth = Part(originalwidth, Least);
    minimalheight = Part(originalheight, Least);
}

/// Keeps the resolution's share of the screen when the window's size changes. Each time it starts from the
/// exact share: while a corner is dragged there are hundreds of sizes, and rounding errors would add up.
void DynamicResolution::FollowScreen() {
    auto part = [](int32_t whole, float share) {
        return static_cast<int32_t>(std::lround(static_cast<float>(whole) * share));
    };
    originalwidth = Screen::Current().Width();
    originalheight = Screen::Current().Height();
    currentwidth = part(originalwidth, painted.x);
    currentheight = part(originalheight, painted.y);
    FindLimits();
    if (IsActive() && Scenery::Current().worldResolution)
        Apply(Part(currentwidth, ratio), Part(currentheight, ratio));
}

// Measuring the frame rate

void DynamicResolution::OnFrame() {
    ++fpsAccumulator;
    ++avgFpsAccumulator;
    auto late = World().Time().RealTime() - fpsNextPeriod;
    if (late > fpsMeasurePeriod) {  // the application was suspended
        loadedAt += late;
        fpsAccumulator = 0;
        fpsNextPeriod += late + fpsMeasurePeriod;
    } else if (late > 0) {
        Measure();
    }
}

void DynamicResolution::Measure() {
    constexpr double Settling = 2;  // seconds after loading a scene until its average is used
    auto fps = static_cast<int32_t>(static_cast<float>(fpsAccumulator) / fpsMeasurePeriod);
    startAvg |= fps < currentFps;
    currentFps = fps;
    fpsAccumulator = 0;
    fpsNextPeriod += fpsMeasurePeriod;
    if (BasedOnSceneAvg) {
        auto seconds = World().Time().RealTime() - loadedAt;
        if (startAvg && seconds > Settling) {
            currentAvgFps = lastSceneAvgFps = static_cast<int32_t>(avgFpsAccumulator / seconds);
        } else {
            currentAvgFps = currentFps;
            avgFpsAccumulator = static_cast<int32_t>(seconds * currentFps);
        }
    }
    ShowText();
}

void DynamicResolution::ShowText() {
    if (!text) return;
    if (!EnableText) {
        text->SetText("");
        return;
    }
    auto shown = Scenery::Current().worldResolution.value_or(Screen::Current().Size());
    text->SetText(
        Format("{0} FPS - {8} Avg FPS\nResolution at next refresh: {1}x{2}\n"
               "Original resolution: {3}x{4}\nCurrent res and modifier: {5}x{6} * {7}",
               currentFps, currentwidth, currentheight, originalwidth, originalheight, shown.x, shown.y,
               ratio, currentAvgFps));
}

// Choosing the resolution

void DynamicResolution::ScheduleEvaluation() {
    constexpr float Between = 2;  // seconds from one evaluation to the next
    CancelCalls("Evaluate");
    if (InvokeRecursively == -1 || InvokeRecursively > 0) CallLater("Evaluate", Between);
}

void DynamicResolution::Evaluate() {
    if (!IsActive()) return;  // OnEnable() schedules the next evaluation
    auto fps = !BasedOnSceneAvg ? currentFps : lastSceneAvgFps > 0 ? lastSceneAvgFps : currentAvgFps;
    auto hasChanged = Reduce(fps) || Raise(fps);
    resized = true;
    if (hasChanged && InvokeRecursively > 0) --InvokeRecursively;
    ScheduleEvaluation();
}

bool DynamicResolution::Reduce(int32_t fps) {
    if (fps < 1 || fps >= InferiorFpsLimit || minimalheight >= currentheight) return false;
    auto share = resized ? 0.92f : 0.82f;
    ChangeTo(std::max(minimalwidth, Part(currentwidth, share)),
             std::max(minimalheight, Part(currentheight, share)));
    return true;
}

bool DynamicResolution::Raise(int32_t fps) {
    constexpr float More = 1.1f;
    if (!resized || fps < SuperiorFpsLimit || currentheight >= originalheight) return false;
    ChangeTo(std::min(originalwidth, Part(currentwidth, More)),
             std::min(originalheight, Part(currentheight, More)));
    return true;
}

void DynamicResolution::ChangeTo(int32_t width, int32_t height) {
    currentwidth = width;
    currentheight = height;
    painted = {static_cast<float>(width) / static_cast<float>(originalwidth),
               static_cast<float>(height) / static_cast<float>(originalheight)};
    if (!OnlyOnSceneChange) Apply(width, height);
}

void DynamicResolution::Apply(int32_t width, int32_t height) {
    Scenery::Current().worldResolution =
        Vector2{static_cast<float>(std::max(width, 1)), static_cast<float>(std::max(height, 1))};
    resized = true;
}

void RegisterDynamicResolution(TypeRegistry& types) {
    AddComponent<DynamicResolution>(types, "Game.DynamicResolution");
}

}  // namespace Game
