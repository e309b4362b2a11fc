#include "app/StartScene.h"

#include <algorithm>

#include "platform/core/Clock.h"
#include "platform/render/MeshView.h"
#include "platform/scene/SceneObject.h"

using namespace platform;

void TurningBox::Describe(TypeBuilder<TurningBox>& type) {
    type.Field("colors", &TurningBox::colors)
        .Field("speed", &TurningBox::speed)
        .Method("ShowNextColor", &TurningBox::ShowNextColor);
}

void TurningBox::OnFrame() {
    auto turn = Quaternion::AngleAxis(speed * Clock::Current().Delta(), {0, 1, 0});
    Owner().SetLocalRotation(turn * Owner().LocalRotation());
}

void TurningBox::ShowNextColor() {
    if (colors.empty()) return;
    shown = (shown + 1) % colors.size();
    StopRoutine(fading);
    fading = StartRoutine(FadeTo(*this, colors[shown]));
}

Routine TurningBox::FadeTo(TurningBox& box, Color to) {
    constexpr float Duration = 0.35f;
    auto& color = box.Find<MeshView>()->color;
    auto from = color;
    auto mix = [&](float a, float b, float share) { return a + (b - a) * share; };
    for (float time = 0; time < Duration;) {
        co_yield NextFrame();
        time += Clock::Current().Delta();
        auto share = std::min(time / Duration, 1.0f);
        color = {mix(from.red, to.red, share), mix(from.green, to.green, share),
                 mix(from.blue, to.blue, share), 1};
    }
}

void RegisterStartTypes(TypeRegistry& types) {
    types.InAssembly("Veltrane");
    AddComponent<TurningBox>(types, "Start.TurningBox");
}
