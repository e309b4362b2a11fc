#include "game/world/vehicles/VehicleHealth.h"

#include "game/base/Deeds.h"
#include "game/base/PlaceCopy.h"
#include "game/base/PlaySound.h"
#include "game/world/bots/TrafficCar.h"
#include "game/world/people/Health.h"
#include "game/world/vehicles/VehicleSync.h"
#include "platform/core/Random.h"
#include "platform/scene/World.h"

namespace Game {

namespace {

void ShowBetween(const Ref<SceneObject>& object, int health, int from, int to) {
    if (object) object->SetActive(health >= from && health <= to);
}

}  // namespace

void VehicleHealth::Describe(TypeBuilder<VehicleHealth>& type) {
    type.Field<&VehicleHealth::OnVehicleDestroyed>()
        .Field<&VehicleHealth::VehicleExplosionTemplate>()
        .Field<&VehicleHealth::VehicleDestroyedTemplate>()
        .Field<&VehicleHealth::shouldRegenerateHealth>()
        .Field<&VehicleHealth::engineDemageLevel1>()
        .Field<&VehicleHealth::engineDemageLevel2>()
        .Field<&VehicleHealth::engineDemageLevel3>()
        .Field<&VehicleHealth::bulletsToDestroy>()
        .Method("SetHealth", &VehicleHealth::SetHealth)
        .Method("Regenerate", &VehicleHealth::Regenerate)
        .Method("DestroyVehicle", static_cast<void (VehicleHealth::*)()>(&VehicleHealth::DestroyVehicle))
        .Method("DestroyVehicle", static_cast<void (VehicleHealth::*)(const Vector3&, const Quaternion&)>(
                                      &VehicleHealth::DestroyVehicle))
        .Method("TakeDamage", [](VehicleHealth& health, int32_t amount, bool fromPlayer, bool bullet) {
            health.TakeDamage(amount, fromPlayer, bullet);
        });
}

VehicleHealth* VehicleHealth::Harmed(SceneObject& hit) {
    auto traffic = hit.FindUpward<TrafficCar>();
    if (!traffic) return hit.FindUpward<VehicleHealth>();
    auto hidden = traffic->IsDriving() ? traffic->Owner().FindBelow<VehicleSync>(true) : nullptr;
    if (!hidden) return nullptr;
    hidden->InitializedAutonomousVehicle();
    hidden->FrightenDriver();
    return hidden->Find<VehicleHealth>();
}

void VehicleHealth::OnCreate() { vehicleSync = Find<VehicleSync>(); }

void VehicleHealth::OnFrame() {
    if (shownHealth == currentHealth) return;
    shownHealth = currentHealth;
    ShowBetween(engineDemageLevel1, currentHealth, 45, 64);
    ShowBetween(engineDemageLevel2, currentHealth, 25, 44);
    ShowBetween(engineDemageLevel3, currentHealth, 1, 24);
}

void VehicleHealth::TakeDamage(int amount, bool fromPlayer, bool bullet, float hardness) {
    constexpr float Audible = 0.05f;
    if (isDestroyed) return;
    auto now = World().Time().Time();
    currentHealth -= amount;
    if (now > hornInterval && Random::Current().Unit() < 0.01f) {
        hornInterval = now + 0.5;
        PlaySound("car_horn", &Owner());
    }
    if (shouldRegenerateHealth && !isRegeneratingHealth && !HasPendingCall("Regenerate"))
        CallLater("Regenerate", 0, 0.2f);
    // Play the sounds before the vehicle may explode below: after that, it is inactive and can't play any.
    if (now > audioInterval && hardness > Audible) {
        audioInterval = now + 0.3;
        PlaySound("car_hit", &Owner(), hardness);
        PlaySound("default_hit", &Owner(), hardness);
    }
    if (bullet) {
        ++bulletsHit;
        PlaySound("default_hit", &Owner(), hardness);
    }
    if (currentHealth <= 0) {
        isDestroyed = true;
        if (fromPlayer) Deeds::Tell("destructor");
        DestroyVehicle();
    } else if (bulletsHit > bulletsToDestroy) {
        isDestroyed = true;
        DestroyVehicle();
    }
}

void VehicleHealth::Regenerate() {
    isRegeneratingHealth = true;
    if (currentHealth > 0 && currentHealth < maxHealth) currentHealth += 2;
}

void VehicleHealth::DestroyVehicle() {
    if (isVehicleDestroyed) return;
    isDestroyed = isVehicleDestroyed = true;
    if (vehicleSync) {
        if (vehicleSync->radio) vehicleSync->radio->Destroy();
        std::vector<Ref<Health>> inside;
        for (auto& seat : vehicleSync->_seats) {
            if (auto health = seat.Player() ? seat.Player()->Find<Health>() : nullptr)
                inside.emplace_back(health);
        }
        for (auto& health : inside) health->TakeDamage(100, AttackType::CarExploded, {}, false);
    }
    DestroyVehicle(Owner().Position(), Owner().Rotation());
}

void VehicleHealth::DestroyVehicle(const Vector3& position, const Quaternion& rotation) {
    isDestroyed = isVehicleDestroyed = true;
    // Seconds until the explosion's effects and this inactive vehicle are destroyed.
    constexpr float ExplosionLength = 10, Remembered = 30;
    PlaceCopy(VehicleExplosionTemplate, position, rotation, ExplosionLength);
    wreck = PlaceCopy(VehicleDestroyedTemplate, position, rotation);  // the wreck removes itself later
    Owner().SetActive(false);
    Owner().SetParent(nullptr);
    Owner().DestroyAfter(Remembered);
    OnVehicleDestroyed.Run();
}

void RegisterVehicleHealth(TypeRegistry& types) { AddComponent<VehicleHealth>(types, "Game.VehicleHealth"); }

}  // namespace Game
