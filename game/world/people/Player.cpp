#include "game/world/people/Player.h"

#include <algorithm>
#include <cmath>

#include "game/base/AchievementTally.h"
#include "game/base/GameState.h"
#include "game/base/IHintArrow.h"
#include "game/money/UpgradeController.h"
#include "game/world/bots/CombatZone.h"
#include "game/world/bots/PlayerAI.h"
#include "game/world/controls/CameraManager.h"
#include "game/world/controls/GameInput.h"
#include "game/world/items/PlayerInventoryModule.h"
#include "game/world/people/AimRig.h"
#include "game/world/people/CharactersController.h"
#include "game/world/people/Health.h"
#include "game/world/people/MMAModule.h"
#include "game/world/people/ManageTPController.h"
#include "game/world/people/ThirdPersonController.h"
#include "game/world/people/VectorExtensionMethods.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/VehicleSync.h"
#include "game/world/weapons/Weapon.h"
#include "game/world/weapons/WeaponsController.h"
#include "platform/animation/Animator.h"
#include "platform/core/TypeSource.h"
#include "platform/device/Screen.h"
#include "platform/physics/Walker.h"
#include "platform/render/Camera.h"

namespace Game {
namespace {

// Progress of two achievements: metres walked, reported every 5 metres, and seconds played, reported every
// second.
Static<AchievementTally> walked{{"walker", 5}}, played{{"playa", 1}};

/// The value of an upgrade, multiplied by the chosen character's bonus. Returns 1 in a scene without an
/// UpgradeController.
float WithBonus(float upgrade, float CharactersController::CharactersParameters::* bonus) {
    if (!*UpgradeController::Instance) return 1;
    auto player = Player::Instance->Get();
    auto characters = CharactersController::Ins->Get();
    auto character = player && characters ? characters->GetCharacterParameters(player->playerID) : nullptr;
    return upgrade * (character ? character->*bonus : 1);
}

template <class T>
void FindIfMissing(Ref<T>& field, const Component& beside) {
    if (!field) field = beside.Find<T>();
}

}  // namespace

void Player::Describe(TypeBuilder<Player>& type) {
    type.Field<&Player::playerID>()
        .Field<&Player::playerInteraction>()
        .Field<&Player::inventory>()
        .Field<&Player::weaponsController>()
        .Field<&Player::manageTPController>()
        .Field<&Player::isPlayer>()
        .Field<&Player::shootingLayers>()
        .Field<&Player::hintArrow>()
        .Field<&Player::mmaModule>()
        .Field<&Player::healthModule>()
        .Field<&Player::thirdPersonController>()
        .Method("ActivatePlayer", &Player::ActivatePlayer)
        .Method("Teleport", &Player::Teleport);
}

float Player::EarningsMultiplier() {
    return WithBonus(UpgradeController::earningsMultiplier,
                     &CharactersController::CharactersParameters::earningsBonus);
}
float Player::PowerMultiplier() {
    return WithBonus(UpgradeController::powerMultiplier,
                     &CharactersController::CharactersParameters::powerBonus);
}
float Player::HealthValue() {
    return WithBonus(UpgradeController::healthValue,
                     &CharactersController::CharactersParameters::healthBonus);
}

void Player::OnCreate() {
    FindIfMissing(manageTPController, *this);
    FindIfMissing(healthModule, *this);
    FindIfMissing(playerInteraction, *this);
    FindIfMissing(inventory, *this);
    FindIfMissing(weaponsController, *this);
    FindIfMissing(mmaModule, *this);
    FindIfMissing(thirdPersonController, *this);
    if (!isPlayer) return;

    animator = Find<Animator>();
    auto parent = weaponsController ? weaponsController->weaponsParent.Get() : nullptr;
    weapons.clear();
    if (parent) {
        for (auto weapon : parent->FindAllBelow<Weapon>(true)) weapons.push_back(weapon);
    }
    LowerWeapon();
    UpgradeController::OnUpdateHealth.Add(this, &Player::UpdateHealthHandler);
    IsFightingInMMa = false;
    Instance = this;
}

void Player::OnEnable() {
    if (!isPlayer) return;
    Instance = this;
    // Zero lets CountWay() skip the first frame: the player hasn't walked here from the last position.
    lastPosition = {};
}

void Player::ActivatePlayer() {
    Instance = this;
    UpdateHealthHandler();
}

void Player::UpdateHealthHandler() {
    FindIfMissing(healthModule, *this);
    if (healthModule) healthModule->UpdateHealth(HealthValue());
}

void Player::Teleport(const Vector3& newPosition) {
    if (healthModule) healthModule->EndFall();  // a limp body would keep its distance from his object
    if (thirdPersonController) thirdPersonController->facesView = false;  // the caller decides where he faces
    if (playerInteraction) playerInteraction->InstantExitVehicle();
    auto walker = Find<Walker>();
    if (walker) walker->SetEnabled(false);
    Owner().SetPosition(newPosition);
    lastPosition = {};
    if (walker) walker->SetEnabled(true);
}

float Player::GetDmgDPS() const {
    auto weapon = weaponsController ? weaponsController->currentWeapon.Get() : nullptr;
    if (!weapon || !weapon->shootingWeapon || weapon->shootingMaxInterval <= 0) return 10;
    return weapon->damage * static_cast<float>(weapon->bulletPerShot) / weapon->shootingMaxInterval;
}

bool Player::IsPlayer(const SceneObject& object) {
    auto vehicle = object.FindUpward<VehicleSync>();
    if (vehicle && vehicle->isPlayerInside()) return true;
    auto player = object.Find<Player>();
    return player && player->isPlayer;
}

void Player::OnFrame() {
    if (!isPlayer) return;
    Instance = this;
    IsFightingInMMa = false;
    if (healthModule && healthModule->IsUnconscious()) return;
    if (playerInteraction && playerInteraction->isPuttingHandcuff) return;
    auto input = GameInput::Ins->Get();
    if (input) {
        if (mmaModule && HasFreeHands()) Fight(*input);
        Shoot(*input);
    }
    CountWay();
}

/// Whether the player can fight and shoot. After a jump out of a car he is conscious, but he can't fight
/// until he stands again.
bool Player::HasFreeHands() const {
    if (healthModule && !healthModule->IsStanding()) return false;
    return !inventory || inventory->HasFreeHands();
}

// Fighting with fists and melee weapons

bool Player::IsZoneHostile() {
    auto zone = CombatZone::CurrentZone->Get();
    return zone && !zone->AllGuardsKnockedOver();
}

void Player::Fight(const GameInput& input) {
    auto isHostile = IsZoneHostile();
    mmaModule->ChangeModuleState(isHostile);
    IsFightingInMMa = isHostile;
    if ((input.isBeatButtonHold || isHostile) && !input.aim)
        TakeWeapon(GameState::EquipedMeleeWeaponName.Get());

    if (input.isMovingInput()) {
        IsFightingInMMa = false;
        return;
    }
    // Seconds until the next punch can start, and seconds after that for which he still turns to his enemy.
    constexpr float BetweenPunches = 0.4f, StillTurning = 1;
    auto now = World().Time().RealTime();
    if (input.isBeatButtonHold) {
        if (mmaModule->HasOpponent()) mmaModule->RotateInstantTowardsEnemy();
        if (_lastTimePunch >= now) return;
        _lastTimePunch = now + BetweenPunches;
        mmaModule->ThrowSinglePunch();
        return;
    }
    if (!mmaModule->HasOpponent()) return;  // never fight a passer-by unasked: he would hit back
    if (isHostile) {
        mmaModule->RotateTowardsEnemy(1);
        if (mmaModule->CanMMAHit()) mmaModule->ThrowPunch();
    }
    if (_lastTimePunch > 0 && now < _lastTimePunch + StillTurning) mmaModule->RotateTowardsEnemy(10);
}

void Player::TakeWeapon(std::string_view name) {
    for (auto& weapon : weapons) {
        if (!weapon) continue;
        auto isIt = weapon->Owner().Name() == name;
        weapon->Owner().SetActive(isIt);
        weapon->SetEnabled(isIt);
        if (isIt && weaponsController) weaponsController->currentWeapon = weapon.Get();
    }
}

// Aiming and shooting

void Player::Shoot(const GameInput& input) {
    auto areHandsFree = HasFreeHands();
    auto gun = GameState::EquipedGunName.Get();
    auto isGun = [&](auto& weapon) { return weapon && weapon->Owner().Name() == gun; };
    PlayerInventoryModule::ShootingAllowed =
        *GameState::gunStore && areHandsFree && std::ranges::any_of(weapons, isGun);
    allowShooting =
        !PlayerInventoryModule::inWeaponWheel && input.aim && PlayerInventoryModule::ShootingAllowed;
    if (inventory) inventory->isAiming = allowShooting;

    constexpr double RaisingTime = 0.25;  // seconds that the arms and the camera need to aim
    auto now = World().Time().Time();
    if (!allowShooting) {
        raisedAt = now + RaisingTime;
        aimDirection = {};  // forget the last shot, or he would turn to its target
    }
    if (allowShooting && weaponsController) {
        TakeWeapon(gun);
        if (animator) animator->SetLayerWeight(1, 1);
        if (now >= raisedAt && weaponsController->CanShoot()) return Fire();
    }
    if (!PlayerInventoryModule::ShootingAllowed || input.isBeatButtonHold || !input.aim) LowerWeapon();
}

void Player::Fire() {
    auto muzzle = weaponsController->currentWeapon->CurrentWeaponBulletSpawnPoint.Get();
    auto from = muzzle ? muzzle->Position() : Owner().Position();
    collisionPoint = FindAimPoint(from);
    aimDirection = collisionPoint - from;
    weaponsController->ShootBullet(aimDirection);
    if (manageTPController) manageTPController->Shoot();
}

void Player::LowerWeapon() {
    if (animator) animator->SetLayerWeight(1, 0);
    if (manageTPController && manageTPController->PlayerRig) manageTPController->PlayerRig->weight = 0;
}

/// The point that the player sees in the middle of the screen, found by a ray away from the camera. The ray
/// starts as far from the camera as he is, because things between the camera and him are no targets. A wall
/// right beside him is ignored, or he would turn round to aim at it.
static Vector3 FindSightedPoint(const Camera& camera, const Vector3& chest, LayerMask layers) {
    constexpr float Ahead = 50, Beside = 1;
    auto middle = Screen::Current().Size() * 0.5f;
    auto farthest = camera.ToWorld(middle, Ahead);
    auto start = camera.ToWorld(middle, std::clamp(camera.ToScreen(chest).z, 0.0f, Ahead));
    auto way = farthest - start;
    auto seen = Physics::Current().Cast({start, Normalized(way), way.Length()}, layers);
    if (!seen) return farthest;
    auto isWallBeside =
        (seen->point - chest).Length() < Beside && !seen->collider->Owner().FindUpward<Health>();
    return isWallBeside ? farthest : seen->point;
}

/// The point that a shot from the muzzle hits. The corner of a wall right in front of the muzzle is ignored
/// if the way from the player's chest is free.
Vector3 Player::FindAimPoint(const Vector3& muzzle) {
    constexpr float Reach = 100, Corner = 1;
    auto manager = CameraManager::Ins->Get();
    auto camera = manager ? manager->GetActiveCamera() : nullptr;
    auto chest = Owner().Position();
    chest.y = muzzle.y;
    auto aimed = camera ? FindSightedPoint(*camera, chest, shootingLayers)
                        : muzzle + Owner().Rotation() * Vector3{0, 0, Reach};
    if (manageTPController) manageTPController->sightedPoint = aimed;
    ray = {muzzle, VectorExtensionMethods::Direction(aimed - muzzle), Reach};
    auto isBesideBarrel = Dot(aimed - muzzle, muzzle - chest) <= 0;
    hit = isBesideBarrel ? std::nullopt : Physics::Current().Cast(ray, shootingLayers);
    auto isPastCorner = hit && hit->distance < Corner && weaponsController->IsFree(chest, aimed);
    if (isBesideBarrel || isPastCorner) return aimed;
    return hit ? hit->point : ray.At(Reach);
}

void Player::CountWay() {
    constexpr float Least = 1e-5f;
    auto place = Owner().Position();
    if (lastPosition.Length() >= Least && !(inventory && inventory->inCar())) {
        distanceTraveled = (place - lastPosition).Length();
        walked->Add(distanceTraveled);
    }
    played->Add(World().Time().Delta());
    lastPosition = position = place;
}

bool Player::isInsideVehicle() const {
    auto interaction = Find<PlayerInteraction>();
    return interaction && interaction->_myVehicleDriver();
}

void RegisterPlayer(TypeRegistry& types) { AddComponent<Player>(types, "Game.Player"); }

}  // namespace Game
