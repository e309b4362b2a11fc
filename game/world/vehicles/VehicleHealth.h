#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

class VehicleSync;

/// What a kit vehicle still stands, until it goes up in flames.
class VehicleHealth : public Component {
public:
    static void Describe(TypeBuilder<VehicleHealth>& type);

    static constexpr int maxHealth = 100;

    AuthoredCalls OnVehicleDestroyed;
    Ref<SceneObject> VehicleExplosionTemplate, VehicleDestroyedTemplate;
    bool shouldRegenerateHealth = false;
    Ref<SceneObject> engineDemageLevel1, engineDemageLevel2, engineDemageLevel3;  ///< smoke, more, fire
    int32_t bulletsToDestroy = 20;                                                ///< that it still bears

    int currentHealth = maxHealth;
    bool isRegeneratingHealth = false;
    bool isDestroyed = false;         ///< nothing harms it any more
    bool isVehicleDestroyed = false;  ///< it is gone
    WeakRef<VehicleSync> vehicleSync;
    WeakRef<SceneObject> wreck;                    ///< what lies there instead of the destroyed vehicle
    double hornInterval = 0.5, audioInterval = 0;  ///< game time before which it is silent
    int bulletsHit = 0;

    /// Of what was hit. A car of the traffic leaves it with that, and is harmed as any other.
    static VehicleHealth* Harmed(SceneObject& hit);

    /// How hard it was, from 0 to 1, is heard.
    void TakeDamage(int amount, bool fromPlayer, bool bullet, float hardness = 1);
    void SetHealth(int32_t health) { currentHealth = health; }  ///< a weak one breaks sooner
    void Regenerate();
    void DestroyVehicle();
    void DestroyVehicle(const Vector3& position, const Quaternion& rotation);

    void OnCreate() override;
    void OnFrame() override;

private:
    int shownHealth = 0;  ///< for which the damage is seen
};

}  // namespace Game
