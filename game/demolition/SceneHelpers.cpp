#include "game/demolition/SceneHelpers.h"

#include <cmath>

#include "game/base/Smoothing.h"
#include "game/money/UpgradeController.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/VehicleDriver.h"
#include "platform/core/TypeSource.h"
#include "platform/physics/Body.h"
#include "platform/render/Particles.h"
#include "platform/scene/World.h"

namespace Game {

void DestroyObjects::Describe(TypeBuilder<DestroyObjects>& type) {
    type.Field<&DestroyObjects::destroyTime>().Field<&DestroyObjects::disableColliderTime>().Method(
        "DisableCollider", &DestroyObjects::DisableCollider);
}

void DestroyObjects::OnStart() {
    CallLater("DisableCollider", disableColliderTime);
    Owner().DestroyAfter(destroyTime);
}

void DestroyObjects::DisableCollider() {
    if (auto collider = Find<Collider>()) collider->SetEnabled(false);
}

void FakeWheel3::Describe(TypeBuilder<FakeWheel3>& type) {
    type.Field<&FakeWheel3::targetObject>()
        .Field<&FakeWheel3::rotationAxis>()
        .Field<&FakeWheel3::wheelRadius>();
}

void FakeWheel3::OnStart() {
    if (!targetObject) targetObject = Owner().Parent();
    if (targetObject) lastPosition = targetObject->Position();
}

void FakeWheel3::OnFrame() {
    if (!targetObject || wheelRadius <= 0) return;
    auto place = targetObject->Position();
    auto way = place - std::exchange(lastPosition, place);
    auto ahead = Dot(way, targetObject->Rotation() * Vector3{0, 0, 1});
    if (ahead == 0) return;
    auto degrees = ahead / (wheelRadius * 2 * Pi) * 360;
    Owner().SetLocalRotation(Owner().LocalRotation() * Quaternion::AngleAxis(degrees, rotationAxis));
}

void ScaleOnProximity::Describe(TypeBuilder<ScaleOnProximity>& type) {
    type.Field<&ScaleOnProximity::triggerDistance>().Field<&ScaleOnProximity::targetScale>();
}

void ScaleOnProximity::OnFrame() {
    auto player = Player::Instance->Get();
    if (!player || triggerDistance <= 0) return;
    auto away = (player->Owner().Position() - Owner().Position()).Length();
    Owner().SetLocalScale(Mix(originalScale, originalScale * targetScale, 1 - away / triggerDistance));
}

void TriggerPassing::Describe(TypeBuilder<TriggerPassing>& type) {
    type.Field<&TriggerPassing::passingObjects>();
}

void TriggerPassing::Pass(void (TouchListener::*call)(Collider&), Collider& other) {
    for (auto& object : std::vector(passingObjects)) {
        if (!object) continue;
        for (Ref<TouchListener> listener : object->FindAll<TouchListener>()) {
            if (listener) (listener.Get()->*call)(other);
        }
    }
}

void UpgradeParticle::Describe(TypeBuilder<UpgradeParticle>& type) {
    type.Field<&UpgradeParticle::particleSystem>();
}

void UpgradeParticle::OnStart() {
    UpgradeController::OnUpgradeIncreased.Add(this, [this](auto&) {
        Owner().SetActive(true);
        if (particleSystem) particleSystem->Play();
    });
    Owner().SetActive(false);
}

void UpgradeParticle::OnFrame() {
    if (!particleSystem || !particleSystem->IsAlive()) Owner().SetActive(false);
}

void TriggerDrag::Describe(TypeBuilder<TriggerDrag>& type) { type.Field<&TriggerDrag::dragAmount>(); }

void TriggerDrag::OnInside(Collider& other) {
    auto body = other.AttachedTo();
    if (auto driver = body ? body->Find<VehicleDriver>() : nullptr) driver->IncreaseDrag(dragAmount, 1);
}

void RegisterSceneHelpers(TypeRegistry& types) {
    AddComponent<DestroyObjects>(types, "Game.DestroyObjects");
    AddComponent<FakeWheel3>(types, "Game.FakeWheel3");
    AddComponent<ScaleOnProximity>(types, "Game.ScaleOnProximity");
    AddComponent<UpgradeParticle>(types, "Game.UpgradeParticle");
    AddComponent<TriggerDrag>(types, "Game.TriggerDrag");
    AddComponent<TriggerPassing>(types, "Game.TriggerPassing");
}

}  // namespace Game
