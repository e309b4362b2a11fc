#include "game/world/spare/ScaleButton.h"

#include "platform/core/TypeSource.h"
#include "platform/scene/World.h"

namespace Game {

void ScaleButton::Describe(TypeBuilder<ScaleButton>& type) {
    type.Field<&ScaleButton::animCurve>()
        .Field<&ScaleButton::curveDuration>()
        .Field<&ScaleButton::deltaStartTime>()
        .Field<&ScaleButton::useIndependentTime>()
        .Field<&ScaleButton::timeScaleFactor>()
        .Method("Enable", &ScaleButton::Enable)
        .Method("Disable", &ScaleButton::Disable)
        .Method("Reset", &ScaleButton::Reset)
        .Method("PlayOnce", &ScaleButton::PlayOnce);
}

/// Stores the original scale, once. Other functions call this, too, because they may be called before
/// OnCreate(): it runs only when the object is first active.
void ScaleButton::Awake() {
    if (std::exchange(awaked, true)) return;
    defScale = Owner().LocalScale();
}

void ScaleButton::Begin(bool isEnabled) {
    Awake();
    startTime = 0;
    SetEnabled(isEnabled);
}

void ScaleButton::Reset() {
    Disable();
    Owner().SetLocalScale(defScale);
}

void ScaleButton::PlayOnce() {
    playOnce = true;
    playOnceStartTime = World().Time().Time();
    Enable();
}

void ScaleButton::OnFrame() {
    auto& time = World().Time();
    if (useIndependentTime) startTime += time.UnscaledDelta() * timeScaleFactor;
    auto now = (useIndependentTime ? startTime : time.Time() * timeScaleFactor) + deltaStartTime;
    auto at = curveDuration != 0 ? static_cast<float>(std::fmod(now, curveDuration)) : 0;
    Owner().SetLocalScale(defScale * animCurve.At(at));
    if (!playOnce || time.Time() - playOnceStartTime <= curveDuration) return;
    playOnce = false;
    Disable();
}

void RegisterScaleButton(TypeRegistry& types) { AddComponent<ScaleButton>(types, "Game.ScaleButton"); }

}  // namespace Game
