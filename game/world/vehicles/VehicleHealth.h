#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

class VehicleSync;

/// The health of a car or an aeroplane, which explodes when no health is left.
class VehicleHealth : public Component {
public:
    static void Describe(TypeBuilder<VehicleHealth>& type);

    static constexpr int maxHealth = 100;

    AuthoredCalls OnVehicleDestroyed;
    Ref<SceneObject> VehicleExplosionTemplate, VehicleDestroyedTemplate;
    bool shouldRegenerateHealth = false;
    /// Effects that show how damaged the vehicle is, one at a time: thin smoke, thick smoke, fire.
    Ref<SceneObject> engineDemageLevel1, engineDemageLevel2, engineDemageLevel3;
    int32_t bulletsToDestroy = 20;  ///< number of bullets that the vehicle survives; the next one destroys it

    int currentHealth = maxHealth;
    bool isRegeneratingHealth = false;
    bool isDestroyed = false;         ///< if set, TakeDamage() does nothing
    bool isVehicleDestroyed = false;  ///< the vehicle has exploded
    WeakRef<VehicleSync> vehicleSync;
    WeakRef<SceneObject> wreck;  ///< the burnt-out car that replaces the destroyed vehicle
    /// Game times in seconds. Until then, a hit doesn't sound the horn or play the sound of a hit again.
    double hornInterval = 0.5, audioInterval = 0;
    int bulletsHit = 0;

    /// The health of the vehicle that the object belongs to; null when there is none. Call this only to
    /// damage the vehicle, because the call takes a traffic car out of the traffic and makes its driver flee.
    static VehicleHealth* Harmed(SceneObject& hit);

    /// `hardness`, from 0 to 1, is the volume of the sounds.
    void TakeDamage(int amount, bool fromPlayer, bool bullet, float hardness = 1);
    void SetHealth(int32_t health) { currentHealth = health; }
    void Regenerate();
    void DestroyVehicle();
    void DestroyVehicle(const Vector3& position, const Quaternion& rotation);

    void OnCreate() override;
    void OnFrame() override;

private:
    int shownHealth = 0;  ///< health for which smoke and fire were last updated
};

}  // namespace Game
