#pragma once

#include <vector>

#include "game/base/Static.h"
#include "platform/physics/Physics.h"

namespace platform {
class Animator;
}

namespace Game {

class GameInput;
class Health;
class IHintArrow;
class MMAModule;
class ManageTPController;
class PlayerInteraction;
class PlayerInventoryModule;
class ThirdPersonController;
class Weapon;
class WeaponsController;

/// Turns what the player wants into walking, punches and shots. Bots carry one too, switched off: the others
/// read from it whose body it is.
class Player : public Component {
public:
    static void Describe(TypeBuilder<Player>& type);

    static inline Static<WeakRef<Player>> Instance;  ///< the local player
    static inline Static<bool> IsFightingInMMa{false};

    // What upgrades and the chosen character make of the player; 1 without upgrades in the scene
    static float EarningsMultiplier();
    static float PowerMultiplier();
    static float HealthValue();

    int32_t playerID = 0;  ///< among the characters
    Ref<PlayerInteraction> playerInteraction;
    Ref<PlayerInventoryModule> inventory;
    Ref<WeaponsController> weaponsController;
    Ref<ManageTPController> manageTPController;
    bool isPlayer = false;
    bool allowShooting = false;
    LayerMask shootingLayers = Layers::All;
    Vector3 aimDirection;  ///< of the last shot: from the muzzle all the way to the aim point
    Ref<IHintArrow> hintArrow;
    Ref<MMAModule> mmaModule;
    Ref<Health> healthModule;
    Ref<ThirdPersonController> thirdPersonController;
    WeakRef<Animator> animator;
    std::vector<WeakRef<Weapon>> weapons;  ///< all of its own, hidden ones too
    bool isInsideVehicle() const;          ///< one that runs on a VehicleDriver
    std::optional<RayHit> hit;
    Vector3 collisionPoint;
    Vector3 lastPosition, position;
    float distanceTraveled = 0;  ///< in the last frame
    double _lastTimePunch = 0;   ///< real time before which no new punch starts
    Ray ray;

    void ActivatePlayer();
    void UpdateHealthHandler();
    void Teleport(const Vector3& newPosition);
    float GetDmgDPS() const;
    /// The player's body, or a vehicle with the player inside.
    static bool IsPlayer(const SceneObject& object);

    void OnCreate() override;
    void OnEnable() override;
    void OnFrame() override;

private:
    bool HasFreeHands() const;
    void Fight(const GameInput& input);
    void Shoot(const GameInput& input);
    void Fire();
    void LowerWeapon();
    void CountWay();
    static bool IsZoneHostile();
    /// Shows the weapons of the name and takes one of them; hides all others.
    void TakeWeapon(std::string_view name);
    Vector3 FindAimPoint(const Vector3& muzzle);

    double raisedAt = 0;  ///< time from which the weapon is up
};

}  // namespace Game
