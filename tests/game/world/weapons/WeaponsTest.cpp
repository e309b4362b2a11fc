#include "game/base/GameState.h"
#include "game/money/UpgradeController.h"
#include "game/world/controls/CameraManager.h"
#include "game/world/people/CharactersController.h"
#include "game/world/people/ManageTPController.h"
#include "game/world/vehicles/VehicleHealth.h"
#include "game/world/weapons/ExplosiveObject.h"
#include "game/world/weapons/NetworkRocket.h"
#include "game/world/weapons/Weapon.h"
#include "game/world/weapons/WeaponsController.h"
#include "platform/render/Camera.h"
#include "tests/game/world/people/PeopleTest.h"
#include "tests/support/Ear.h"

namespace Game {
namespace {

class WeaponsTest : public PeopleTest {
protected:
    WeaponsTest() { GameState::gunStore = World::Current().Create("Store")->Add<Component>(); }
    /// Creates a camera that looks over the player's right shoulder.
    void MakeCamera(float upwards = 0) {
        constexpr float Aside = 0.42f;
        auto object = World::Current().Create("Camera");
        object->SetPosition({Aside, 1.4f, -2});
        object->SetRotation(Quaternion::FromEuler({-upwards, 0, 0}));
        object->Add<CameraManager>()->playerCamera = object->Add<Camera>();
    }
    Weapon& Take(const std::string& name) {
        for (auto weapon : player.Owner().FindAllBelow<Weapon>(true)) {
            if (weapon->Owner().Name() == name) weapons.currentWeapon = weapon;
        }
        weapons.currentWeapon->Owner().SetActive(true);
        return *weapons.currentWeapon;
    }
    static size_t CountBullets() { return World::Current().FindAll<NetworkBullet>().size(); }

    Health& player = MakePlayer();
    WeaponsController& weapons = *player.Find<WeaponsController>();
};

TEST_F(WeaponsTest, AimingShootsTheEquippedGunAtItsOwnPace) {
    auto& bot = MakeBot({0.3f, 0, 8});
    bot.UpdateHealth(1000);
    auto& camera = player.Find<ManageTPController>()->WeaponAimCamera =
        World::Current().CreateInactive("Aim");
    input->ChangelAimInput(true);
    app.Advance(1s);
    EXPECT_TRUE(camera->IsActive());
    EXPECT_EQ(bot.currentHealth, 1000);  // unhurt: the player has no gun in his hands

    GameState::EquipedGunName = "pistol";
    app.Advance(3s);
    auto shots = (1000 - bot.currentHealth) / weapons.currentWeapon->damage;
    EXPECT_GE(shots, 7);
    EXPECT_LE(shots, 10);
    EXPECT_EQ(player.currentHealth, 100);

    input->ChangelAimInput(false);
    app.Advance(6s);
    EXPECT_FALSE(camera->IsActive());
    EXPECT_EQ(CountBullets(), 0u);
}

/// This must hold for guns with any length of barrel.
TEST_F(WeaponsTest, WhoIsInTheSightIsHit) {
    MakeCamera();
    for (auto gun : {"pistol", "rifle", "shotgun", "rocket"}) {
        for (auto distance : {0.44f, 0.7f, 1.1f, 1.5f, 2.0f, 5.0f, 15.0f}) {
            player.player->Teleport({});
            player.Owner().SetRotation({});
            player.UpdateHealth(1000);  // heals the player, whom rockets hurt, too
            auto& bot = MakeBot({0.42f, 0, distance});
            bot.droppedMoney = true;  // he drops nothing that could hide the next bot
            Take(gun).BulletSpread = 0;
            GameState::EquipedGunName = gun;
            input->ChangelAimInput(true);
            app.Advance(1200ms);
            EXPECT_LT(bot.currentHealth, 100) << gun << ", " << distance << " m";
            input->ChangelAimInput(false);
            bot.Owner().Destroy();
            app.Advance(2s);
        }
    }
}

TEST_F(WeaponsTest, TheBulletsOfAShotgunDoNotStopEachOther) {
    auto& bot = MakeBot({0, 0, 3});
    bot.UpdateHealth(1000);
    auto& gun = Take("shotgun");
    gun.BulletSpread = 0;
    Ear ear;
    weapons.ShootBullet(bot.Owner().Position() + Vector3{0, 1, 0} -
                        gun.CurrentWeaponBulletSpawnPoint->Position());
    app.Advance(500ms);
    EXPECT_EQ(bot.currentHealth, 1000 - 6 * gun.damage);
    EXPECT_EQ(ear.Count("sounds/shotgun"), 1);
}

TEST_F(WeaponsTest, NoBarrelReachesThroughAWall) {
    auto& bot = MakeBot({0, 0, 3});
    auto wall = World::Current().CreateInactive("Wall");
    wall->SetPosition({0, 1, 0.5f});
    wall->Add<Collider>()->size = {4, 2, 0.1f};
    wall->SetActive(true);
    GameState::EquipedGunName = "rifle";
    input->ChangelAimInput(true);
    app.Advance(200ms);  // the first shot comes after a short delay
    auto muzzle = weapons.currentWeapon->CurrentWeaponBulletSpawnPoint->Position();
    ASSERT_GT(muzzle.z, 0.6f);
    weapons.ShootBullet(bot.Owner().Position() + Vector3{0, 1, 0} - muzzle);
    app.Advance(500ms);
    EXPECT_EQ(bot.currentHealth, 100);
}

/// The camera and the player's chest can see past the corner, so the shot must pass, too.
TEST_F(WeaponsTest, ACornerBeforeTheMuzzleStopsNoShot) {
    MakeCamera();
    auto& bot = MakeBot({0.42f, 0, 8});
    bot.UpdateHealth(1000);
    GameState::EquipedGunName = "rifle";
    input->ChangelAimInput(true);
    app.Advance(200ms);
    auto muzzle = weapons.currentWeapon->CurrentWeaponBulletSpawnPoint->Position();
    auto way = Normalized(Vector3{0.42f, muzzle.y, 7.7f} - muzzle);
    for (auto [away, isHit] : {std::pair{0.3f, true}, std::pair{-0.2f, true}, std::pair{1.5f, false}}) {
        auto corner = World::Current().CreateInactive("Corner");
        corner->SetPosition(muzzle + way * away);
        corner->Add<Collider>()->size = {0.12f, 3, 0.1f};
        corner->SetActive(true);
        app.Advance(500ms);  // until earlier bullets have landed
        auto before = bot.currentHealth;
        app.Advance(1500ms);
        EXPECT_EQ(bot.currentHealth < before, isHit) << away;
        corner->Destroy();
    }
}

/// The sight lies on a wall beside him or right in front of him.
TEST_F(WeaponsTest, WhoAimsAtAWallDoesNotTurnRound) {
    MakeCamera();
    GameState::EquipedGunName = "rifle";
    input->ChangelAimInput(true);
    auto wall = World::Current().CreateInactive("Wall");
    wall->Add<Collider>()->size = {3, 3, 4};
    wall->SetActive(true);
    for (auto place : {Vector3{1.9f, 1, 2.2f}, Vector3{0, 1, 2.5f}, Vector3{0, 1, 3.1f}}) {
        wall->SetPosition(place);
        for (int shots = 0; shots < 10; ++shots) {
            app.Advance(200ms);
            auto yaw = std::remainder(player.Owner().Rotation().ToEuler().y, 360.0f);
            EXPECT_NEAR(yaw, 0, 25) << place.z;
        }
    }
}

TEST_F(WeaponsTest, WhoAimsAgainLooksAheadWhateverHeShotAtBefore) {
    GameState::EquipedGunName = "pistol";
    for (auto yaw : {0.0f, 120.0f}) {
        player.Owner().SetRotation(Quaternion::FromEuler({0, yaw, 0}));
        input->ChangelAimInput(true);
        app.Advance(200ms);
        EXPECT_NEAR(player.Owner().Rotation().ToEuler().y, yaw, 1);
        app.Advance(1s);
        input->ChangelAimInput(false);
        app.Advance(200ms);
    }
}

TEST_F(WeaponsTest, ABodyLiesStillThatFellWhileAiming) {
    MakeCamera(30);
    GameState::EquipedGunName = "pistol";
    input->ChangelAimInput(true);
    app.Advance(1s);
    player.TakeDamage(1000, AttackType::Gun, {}, false);
    app.Advance(5s);
    EXPECT_TRUE(player.Find<Ragdoll>()->IsSlowerThan(0.5f));
}

TEST_F(WeaponsTest, ABulletHarmsVehiclesByWholePoints) {
    auto car = World::Current().CreateInactive("Car");
    car->SetPosition({0, 1, 6});
    car->Add<Collider>()->size = {3, 3, 1};
    auto health = car->Add<VehicleHealth>();
    car->SetActive(true);
    auto gun = player.Owner().World().FindAll<Weapon>(true).back();
    gun->Owner().SetActive(true);
    gun->damage = 20.9f;
    weapons.currentWeapon = gun;
    weapons.ShootBullet({0, 0, 6});
    app.Advance(1s);
    EXPECT_EQ(health->currentHealth, 80);
    EXPECT_FALSE(World::Current().FindAny<Projectile>()->_projectileModel->IsActive()) << "it sticks there";
}

/// On vehicles, no such sound is played: they have their own for hits.
TEST_F(WeaponsTest, AShotAtAWallIsHeardThereOnce) {
    auto wall = World::Current().CreateInactive("Wall");
    wall->SetPosition({0, 1, 6});
    wall->Add<Collider>()->size = {8, 8, 1};
    wall->SetActive(true);
    Take("shotgun").BulletSpread = 0;
    auto countImpacts = [&] {
        Ear ear;
        weapons.ShootBullet({0, 0, 6});
        app.Advance(1s);
        return ear.Count("sounds/impact_1") + ear.Count("sounds/impact_2");
    };
    EXPECT_EQ(countImpacts(), 1);
    wall->Add<VehicleHealth>();
    EXPECT_EQ(countImpacts(), 0);
}

TEST_F(WeaponsTest, AShotHasAsManyBulletsAsTheGunSays) {
    auto& gun = Take("pistol");
    size_t fired = 0;
    for (auto bullets : {0u, 1u, 5u}) {
        gun.bulletPerShot = static_cast<int32_t>(bullets);
        weapons.ShootBullet({0, 0, 1});
        EXPECT_EQ(CountBullets(), fired += bullets);
    }
}

TEST_F(WeaponsTest, AGunStrikesWithTenPoints) {
    auto& gun = Take("pistol");
    gun.damage = 99;
    EXPECT_EQ(gun.GetMeleeWeapon(), 10);
}

TEST_F(WeaponsTest, ABatStrikesHarderThanFists) {
    auto& fists = *player.Find<MMAModule>();
    auto harm = [&](const char* weapon) {
        Take(weapon);
        auto& bot = MakeBot({0, 0, 1.2f});
        fists.ThrowSinglePunch();
        app.Advance(1s);
        bot.Owner().Destroy();
        return fists.dmg;
    };
    auto byFists = harm("fists");
    EXPECT_GT(harm("bat"), byFists);
}

TEST_F(WeaponsTest, WithoutTheCharactersBonusOnlyTheUpgradeCounts) {
    EXPECT_EQ(Player::PowerMultiplier(), 1);
    UpgradeController::powerMultiplier = 3;
    EXPECT_EQ(Player::PowerMultiplier(), 1);  // the scene has no upgrades
    World::Current().Create("Upgrades")->Add<UpgradeController>();
    UpgradeController::powerMultiplier = 3;
    EXPECT_EQ(Player::PowerMultiplier(), 3);
}

TEST_F(WeaponsTest, ABoughtUpgradeAndTheCharacterStrengthenThePlayer) {
    World::Current().Create("Upgrades")->Add<UpgradeController>();
    auto& characters =
        World::Current().Create("Characters")->Add<CharactersController>()->charactersParameters;
    characters.resize(1);
    characters[0].powerBonus = characters[0].healthBonus = 2;
    UpgradeController::powerMultiplier = 3;
    UpgradeController::healthValue = 70;
    UpgradeController::OnUpdateHealth.Raise();
    EXPECT_EQ(player.currentHealth, 140);

    auto& gun = Take("pistol");
    EXPECT_EQ(player.Find<MMAModule>()->GetDmg(), 10 * 6);
    weapons.ShootBullet({0, 0, 1});
    EXPECT_EQ(World::Current().FindAny<Projectile>()->Damage, gun.damage * 6);
}

TEST_F(WeaponsTest, NobodyShootsBeforeHeStandsAgain) {
    GameState::EquipedGunName = "pistol";
    input->ChangelAimInput(true);
    player.FallFromVehicle(1, {});
    app.Advance(2s);
    EXPECT_EQ(CountBullets(), 0u);
    app.Advance(6s);
    EXPECT_GT(CountBullets(), 0u);
}

TEST_F(WeaponsTest, ARocketHarmsAllAroundTwice) {
    auto& hit = Make("People/Guard", {0, 0, 20});
    auto& beside = Make("People/Guard", {2, 0, 20});
    auto& away = Make("People/Guard", {9, 0, 20});
    for (auto who : {&hit, &beside, &away}) who->UpdateHealth(1000);
    auto muzzle = Take("rocket").CurrentWeaponBulletSpawnPoint->Position();
    weapons.ShootBullet(Vector3{0, 1, 20} - muzzle);
    app.Advance(3s);
    EXPECT_EQ(hit.currentHealth, 1000 - weapons.currentWeapon->damage - 200);
    EXPECT_EQ(beside.currentHealth, 800);
    EXPECT_EQ(away.currentHealth, 1000);
    EXPECT_EQ(player.currentHealth, player.maxHealth);
}

TEST_F(WeaponsTest, AGasBarrelExplodesAtTheSecondBulletAndHurtsWhoStandsBesideIt) {
    auto barrel = World::Current().Copy(*assets.LoadTemplate("Game/City/GasBarrel"));
    barrel->SetPosition({0, 0, 30});
    auto& explosive = *barrel->Find<ExplosiveObject>();
    auto& beside = Make("People/Guard", {2, 0, 30});
    auto& away = Make("People/Guard", {20, 0, 30});
    for (auto who : {&beside, &away}) who->UpdateHealth(1000);
    auto muzzle = Take("pistol").CurrentWeaponBulletSpawnPoint->Position();
    auto shoot = [&] {
        weapons.ShootBullet(Vector3{0, 0.5f, 30} - muzzle);
        app.Advance(1s);
    };
    shoot();
    EXPECT_EQ(explosive.currentHealth, 50);
    EXPECT_EQ(beside.currentHealth, 1000);
    shoot();
    EXPECT_TRUE(explosive.isExploded);
    auto left = beside.currentHealth;
    EXPECT_LT(left, 950);
    EXPECT_EQ(away.currentHealth, 1000);
    shoot();
    EXPECT_EQ(explosive.currentHealth, 0);
    EXPECT_EQ(beside.currentHealth, left);
}

TEST_F(WeaponsTest, WhoWasThrownOverStaysWhereHeLiesAndGetsUpBeforeHeWalks) {
    auto& bot = Make("People/Guard", {0, 0, 30});
    bot.UpdateHealth(1000);
    auto explode = [&](float x) {
        auto barrel = World::Current().Copy(*assets.LoadTemplate("Game/City/GasBarrel"));
        barrel->SetPosition({x, 0, 30});
        barrel->Find<ExplosiveObject>()->TakeDamage(100);
        app.Advance(40ms);
    };
    explode(1);
    app.Advance(1s);
    auto place = bot.ragdollMainRigidbody->Position();
    ASSERT_LT(place.x, -1.5f);
    explode(0);
    EXPECT_LT((bot.ragdollMainRigidbody->Position() - place).Length(), 0.5f);

    auto getsUp = [&] { return bot.animator->State().starts_with("standingup"); };
    for (int i = 0; i < 500 && !getsUp(); ++i) app.Advance(20ms);
    ASSERT_TRUE(getsUp());
    app.Advance(1s);
    EXPECT_FALSE(bot.IsStanding());
    app.Advance(2s);
    EXPECT_TRUE(bot.IsStanding());
}

TEST_F(WeaponsTest, AGasBarrelExplodesBeforeEveryVehicleAndComesBackOnceItsPlaceIsFree) {
    constexpr Vector3 Place{0, 0, 95};  // so far away that the player doesn't see it come back
    for (auto kind : {"Sedan", "Truck"}) {
        auto barrel = World::Current().Copy(*assets.LoadTemplate("Game/City/GasBarrel"));
        barrel->SetPosition(Place);
        auto& explosive = *barrel->Find<ExplosiveObject>();
        auto vehicle = World::Current().Copy(*assets.LoadTemplate(std::string("Game/Vehicles/") + kind));
        vehicle->SetPosition(Place - Vector3{0, 0, 5});
        vehicle->Find<Body>()->SetVelocity({0, 0, 12});
        app.Advance(1s);
        EXPECT_TRUE(explosive.isExploded) << kind;
        vehicle->SetPosition(Place);
        vehicle->Find<Body>()->SetVelocity({});
        app.Advance(25s);
        EXPECT_TRUE(explosive.isExploded) << kind;
        vehicle->DestroyNow();
        app.Advance(20s);
        EXPECT_FALSE(explosive.isExploded) << kind;
        barrel->DestroyNow();
    }
}

TEST_F(WeaponsTest, OnlyStepsCountAsWalked) {
    auto& walker = *player.player;
    walker.Teleport({5, 0, 0});
    app.Advance(40ms);
    walker.Teleport({50, 0, 0});
    app.Advance(20ms);
    EXPECT_LT(walker.distanceTraveled, 1);
    player.Owner().SetActive(false);
    player.Owner().SetPosition({0, 0, 50});
    player.Owner().SetActive(true);
    app.Advance(20ms);
    EXPECT_LT(walker.distanceTraveled, 1);
}

}  // namespace
}  // namespace Game
