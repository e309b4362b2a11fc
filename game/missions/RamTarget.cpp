#include "game/missions/RamTarget.h"

#include <algorithm>

#include "game/base/PlaceCopy.h"
#include "game/base/Remark.h"
#include "game/base/Smoothing.h"
#include "game/world/bots/CarAI.h"
#include "game/world/controls/CameraManager.h"
#include "game/world/vehicles/VehicleHealth.h"
#include "game/world/vehicles/VehicleSync.h"
#include "platform/cameras/CameraRig.h"
#include "platform/scene/World.h"

namespace Game {

void RamTarget::Describe(TypeBuilder<RamTarget>& type) {
    type.Field<&RamTarget::said>().Field<&RamTarget::effect>();
}

void RamTarget::OnHit(const Hit& hit) {
    constexpr float Good = 2;          // m/s; slower touches don't count
    constexpr double Apart = 1.5;      // seconds after a blow in which further hits are ignored
    constexpr float Slowed = 0.8f;     // the car's speed is multiplied by this after each blow
    constexpr float EffectLength = 3;  // seconds
    // Additional health points that each blow takes, so that the car smokes after the first of three blows.
    // Without them it would still have 66 of 100 points, and smoke begins at 64.
    constexpr int Smoke = 4;
    auto car = Find<VehicleHealth>();
    auto other = hit.other ? hit.other->Owner().FindUpward<VehicleSync>() : nullptr;
    auto now = World().Time().Time();
    if (!car || !other || !other->isPlayerInside() || now < nextBlow || hit.speed.Length() < Good) return;
    nextBlow = now + Apart;
    if (hit.pointCount > 0)
        PlaceCopy(effect, hit.points[0].place, FromUpTo(hit.points[0].normal), EffectLength);
    if (blows == said.size()) {
        car->TakeDamage(car->currentHealth, true, false);
        return ShowWreck(*car);
    }
    Remark::Make(said[blows]);
    ++blows;
    auto left = static_cast<float>(said.size() + 1 - blows) / static_cast<float>(said.size() + 1);
    car->SetHealth(
        std::min(car->currentHealth, static_cast<int32_t>(left * VehicleHealth::maxHealth) - Smoke));
    if (auto driver = Find<CarAI>()) driver->desiredSpeed *= Slowed;
}

/// Shows the wreck from the other lane: from behind, the player would see only smoke.
void RamTarget::ShowWreck(const VehicleHealth& car) {
    constexpr float Length = 2.5f;  // seconds
    constexpr Vector3 Aside{-6, 6, -9};
    auto cameras = CameraManager::Ins->Get();
    if (!cameras || !cameras->missionCompletedCamera) return;
    auto heading = Quaternion::FromEuler({0, Owner().Rotation().ToEuler().y, 0});
    cameras->EnableMissionCompletedAnimatedCamera(&Owner(), Length, heading * Aside);
    // The wreck is a new object that still rolls: turn the camera with it.
    if (car.wreck) cameras->missionCompletedCamera->lookAt = car.wreck.Get();
}

void RegisterRamTarget(TypeRegistry& types) { AddComponent<RamTarget>(types, "Game.RamTarget"); }

}  // namespace Game
