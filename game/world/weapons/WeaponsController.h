#pragma once

#include "game/base/Namespaces.h"
#include "platform/physics/Collider.h"

namespace Game {

class Weapon;

/// Fires the weapon in hand. Call ShootBullet() only if CanShoot() is true: it doesn't check that itself.
class WeaponsController : public Component {
public:
    static void Describe(TypeBuilder<WeaponsController>& type);

    Ref<SceneObject> weaponsParent;
    Ref<Weapon> currentWeapon;
    Ref<SceneObject> meleeWeaponParent;
    /// Time from which the next shot is possible (despite its name), in seconds since this component was
    /// created.
    double _lastTimeShoot = 0;
    bool isPlayer = false;

    bool CanShoot() const;
    /// Fires at once. The bullets' speed is Weapon::BulletSpeed times the length of `shootingDirection`.
    void ShootBullet(const Vector3& shootingDirection);
    /// Whether a bullet of this character can fly from `from` to `to` without hitting anything.
    bool IsFree(const Vector3& from, const Vector3& to) const;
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
    std::vector<WeakRef<Collider>> volley;  ///< colliders of the last shot's bullets
};

}  // namespace Game
