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

/// Turns the player's input into punches and shots. Bots have a Player, too, with isPlayer off: its fields
/// lead other components to the person's Health, weapons and other parts.
class Player : public Component {
public:
    static void Describe(TypeBuilder<Player>& type);

    static inline Static<WeakRef<Player>> Instance;  ///< the local player
    static inline Static<bool> IsFightingInMMa{false};

    // Each returns the value of an upgrade, multiplied by the chosen character's bonus. In a scene without an
    // UpgradeController, each returns 1.
    static float EarningsMultiplier();
    static float PowerMultiplier();
    static float HealthValue();

    int32_t playerID = 0;  ///< index of his character in CharactersController
    Ref<PlayerInteraction> playerInteraction;
    Ref<PlayerInventoryModule> inventory;
    Ref<WeaponsController> weaponsController;
    Ref<ManageTPController> manageTPController;
    bool isPlayer = false;
    bool allowShooting = false;
    LayerMask shootingLayers = Layers::All;
    Vector3 aimDirection;  ///< of the last shot: the way from the muzzle to the aim point, in metres
    Ref<IHintArrow> hintArrow;
    Ref<MMAModule> mmaModule;
    Ref<Health> healthModule;
    Ref<ThirdPersonController> thirdPersonController;
    WeakRef<Animator> animator;
    std::vector<WeakRef<Weapon>> weapons;  ///< all weapons that the player has, also hidden ones
    bool isInsideVehicle() const;  ///< whether he sits in a machine such as an excavator; false in a car
    std::optional<RayHit> hit;
    Vector3 collisionPoint;
    Vector3 lastPosition, position;
    float distanceTraveled = 0;  ///< metres walked in the last frame
    double _lastTimePunch = 0;   ///< real time before which no new punch starts
    Ray ray;

    void ActivatePlayer();
    void UpdateHealthHandler();
    void Teleport(const Vector3& newPosition);
    float GetDmgDPS() const;
    /// Whether the object is the player, or part of a vehicle (VehicleSync) with the player inside.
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
    /// Shows the weapon of this name and makes it the current one. Hides all others.
    void TakeWeapon(std::string_view name);
    Vector3 FindAimPoint(const Vector3& muzzle);

    double raisedAt = 0;  ///< game time at which the arms have raised the weapon, so that it can shoot
};

}  // namespace Game
