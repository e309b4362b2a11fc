#include "platform/canvas/Graphic.h"

#include <algorithm>

#include "platform/core/TypeRegistry.h"
#include "platform/scene/World.h"

namespace platform {

void Graphic::Describe(TypeBuilder<Graphic>& type) {
    type.Field<&Graphic::color>().Field<&Graphic::feelsTouches>().Field<&Graphic::tintsInside>();
}

void Graphic::SetColor(const Color& value) {
    if (color == value) return;
    color = value;
    ChangeLook();
}

void Graphic::SetFeelsTouches(bool value) {
    if (feelsTouches == value) return;
    feelsTouches = value;
    ChangeLook();
}

void Graphic::SetTint(const Color& value) {
    StopRoutine(fading);
    ShowTint(value);
}

void Graphic::ShowTint(const Color& value) {
    if (tint == value) return;
    tint = value;
    ChangeLook();
}

void Graphic::FadeTint(const Color& to, float seconds) {
    StopRoutine(fading);
    if (seconds <= 0 || !IsActive()) return ShowTint(to);
    if (tint == to) return;
    fadeTarget = to;
    fading = StartRoutine(Fade(*this, seconds));
}

void Graphic::FadeAlpha(float to, float seconds) {
    auto& from = fading.IsRunning() ? fadeTarget : tint;
    FadeTint({from.red, from.green, from.blue, to}, seconds);
}

Routine Graphic::Fade(Graphic& graphic, float seconds) {
    auto from = graphic.tint, to = graphic.fadeTarget;
    for (float passed = 0; passed < seconds;) {
        co_yield NextFrame();
        passed += graphic.World().Time().UnscaledDelta();
        auto share = std::min(passed / seconds, 1.0f);
        auto mix = [share](float a, float b) { return a + (b - a) * share; };
        graphic.ShowTint(share < 1 ? Color{mix(from.red, to.red), mix(from.green, to.green),
                                           mix(from.blue, to.blue), mix(from.alpha, to.alpha)}
                                   : to);
    }
}

Rectangle& Graphic::Place() {
    if (!rectangle) rectangle = &Rectangle::Of(Owner());
    return *rectangle;
}

void Graphic::OnDisable() {
    CanvasPart::OnDisable();
    if (fading.IsRunning()) SetTint(fadeTarget);
}

void RegisterGraphic(TypeRegistry& types) { AddComponent<Graphic>(types, "Platform.Graphic"); }

}  // namespace platform
