#include "game/world/spare/ProximityActivate.h"

#include <algorithm>

#include "game/base/Smoothing.h"
#include "platform/canvas/ElementGroup.h"
#include "platform/input/Input.h"
#include "platform/render/Camera.h"
#include "platform/render/Scenery.h"
#include "platform/scene/World.h"

namespace Game {

void ProximityActivate::Describe(TypeBuilder<ProximityActivate>& type) {
    type.Field<&ProximityActivate::distanceActivator>()
        .Field<&ProximityActivate::lookAtActivator>()
        .Field<&ProximityActivate::distance>()
        .Field<&ProximityActivate::activator>()
        .Field<&ProximityActivate::activeState>()
        .Field<&ProximityActivate::target>()
        .Field<&ProximityActivate::lookAtCamera>()
        .Field<&ProximityActivate::enableInfoPanel>()
        .Field<&ProximityActivate::infoIcon>()
        .Field<&ProximityActivate::infoPanel>();
}

void ProximityActivate::OnStart() {
    originRotation = Owner().Rotation();
    alpha = activeState ? 1 : -1;
    auto camera = activator ? nullptr : Scenery::Current().CurrentCamera();
    if (camera) activator = &camera->Owner();
    if (infoIcon) infoIcon->SetActive(infoPanel);
}

bool ProximityActivate::IsTargetNear() const {
    constexpr float Facing = 0.95f;  // cosine of the largest angle between the view and the object
    auto seen = lookAtActivator ? lookAtActivator.Get() : target ? &target->Owner() : nullptr;
    if (!distanceActivator || !activator || !seen) return false;
    auto eye = activator->Position();
    if ((distanceActivator->Position() - eye).Length() >= distance) return false;
    return Dot(activator->Rotation() * Vector3{0, 0, 1}, Normalized(seen->Position() - eye)) > Facing;
}

void ProximityActivate::OnFrame() {
    auto seconds = World().Time().Delta();
    auto isNear = IsTargetNear();
    if (isNear != activeState) {
        activeState = isNear;
        alpha = isNear ? 1 : -1;
        enableInfoPanel = enableInfoPanel && isNear;
    }
    if (target) target->SetAlpha(std::clamp(target->Alpha() + alpha * seconds, 0.0f, 1.0f));
    if (infoPanel) FadePanel(seconds);
    if (!lookAtCamera || !activator) return;
    auto way = activator->Position() - Owner().Position();
    targetRotation = activeState ? Quaternion::LookAlong(Normalized(way)) : originRotation;
    Owner().SetRotation(Mix(Owner().Rotation(), targetRotation, std::min(seconds, 1.0f)));
}

void ProximityActivate::FadePanel(float seconds) {
    constexpr float Quickness = 10;
    if (Input::Current().WentDown(Key::Space)) enableInfoPanel = !enableInfoPanel;
    auto to = enableInfoPanel ? std::clamp(alpha, 0.0f, 1.0f) : 0;
    auto from = infoPanel->Alpha();
    infoPanel->SetAlpha(from + (to - from) * std::min(Quickness * seconds, 1.0f));
}

void RegisterProximityActivate(TypeRegistry& types) {
    AddComponent<ProximityActivate>(types, "Game.ProximityActivate");
}

}  // namespace Game
