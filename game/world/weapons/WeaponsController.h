#pragma once

#include "game/base/Namespaces.h"
#include "platform/physics/Collider.h"

namespace Game {

class Weapon;

/// Fires the weapon in hand, not faster than it can.
class WeaponsController : public Component {
public:
    static void Describe(TypeBuilder<WeaponsController>& type);

    Ref<SceneObject> weaponsParent;
    Ref<Weapon> currentWeapon;
    Ref<SceneObject> meleeWeaponParent;
    double _lastTimeShoot = 0;  ///< since the level was loaded: no shot before
    bool isPlayer = false;

    bool CanShoot() const;
    /// Bullets fly the faster the longer the direction is.
    void ShootBullet(const Vector3& shootingDirection);
    bool IsFree(const Vector3& from, const Vector3& to) const;  ///< for a bullet of his
    void SetCollisions(bool ignoreCollision, SceneObject* tran1, SceneObject* tran2);
    void CalculateDPS();

    void OnCreate() override;

private:
    double SinceLoad() const;
    void Fire(Weapon& weapon, const Vector3& direction);
    float FreeWay(const Vector3& from, const Vector3& way) const;
    Vector3 DrawBack(SceneObject& bullet, const Vector3& direction) const;
    void JoinVolley(SceneObject& bullet);

    double loadedAt = 0;
    std::vector<WeakRef<Collider>> volley;  ///< bullets of the last shot
};

}  // namespace Game
