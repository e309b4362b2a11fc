#include "game/demolition/spare/SpareHelpers.h"

#include "game/money/UpgradeController.h"
#include "game/world/vehicles/VehicleDriver.h"
#include "platform/core/TypeSource.h"
#include "platform/physics/Body.h"
#include "platform/render/Particles.h"
#include "platform/scene/World.h"

namespace Game {

void FakeWheel2::OnFrame() {
    constexpr float Around = 2.0734513f;  // metres: 0.33 m from its middle
    auto seconds = World().Time().Delta();
    if (seconds <= 0) return;
    auto place = Owner().Position();
    auto way = place - std::exchange(lastPos, place);
    way.y = 0;
    velocity = way.Length() / seconds;
    if (velocity <= 0) return;
    v = velocity * seconds * 360 / Around;
    if (v > 360) v -= 360;
    Owner().SetLocalRotation(Owner().LocalRotation() * Quaternion::AngleAxis(v, {1, 0, 0}));
}

void UpgradeParticle::Describe(TypeBuilder<UpgradeParticle>& type) {
    type.Field<&UpgradeParticle::particleSystem>();
}

void UpgradeParticle::OnStart() {
    upgraded = UpgradeController::OnUpgradeIncreased.Add([this](auto&) {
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

void RegisterDemolitionSpareHelpers(TypeRegistry& types) {
    AddComponent<FakeWheel2>(types, "Game.FakeWheel2");
    AddComponent<UpgradeParticle>(types, "Game.UpgradeParticle");
    AddComponent<TriggerDrag>(types, "Game.TriggerDrag");
    AddComponent<ConstructionCompacterController>(types, "Game.ConstructionCompacterController");
}

}  // namespace Game
