#include "game/shell/stores/GunStoreWindow.h"
#include "game/shell/values/UpgradeController.h"
#include "game/world/people/NetworkRocket.h"
#include "game/world/people/Weapon.h"
#include "game/world/people/WeaponsController.h"
#include "game/world/vehicles/VehicleHealth.h"
#include "tests/game/people/PeopleTest.h"

namespace Game {
namespace {

class WeaponsTest : public PeopleTest {
protected:
    WeaponsTest() {
        GunStoreWindow::Instance = Ref(World::Current().CreateInactive("Store")->Add<GunStoreWindow>());
    }
    static size_t CountBullets() { return World::Current().FindAll<NetworkBullet>().size(); }

    Health& player = MakePlayer();
    WeaponsController& weapons = *player.Find<WeaponsController>();
};

TEST_F(WeaponsTest, AimingShootsTheEquippedGunAtItsOwnPace) {
    auto& bot = MakeBot({0.3f, 0, 8});
    bot.UpdateHealth(1000);
    input->ChangelAimInput(true);
    app.Advance(1s);
    EXPECT_EQ(bot.currentHealth, 1000);  // no gun is equipped

    GunStoreWindow::EquipedGunName = "pistol";
    app.Advance(3s);
    auto shots = (1000 - bot.currentHealth) / weapons.currentWeapon->damage;
    EXPECT_GE(shots, 7);
    EXPECT_LE(shots, 10);
    EXPECT_EQ(player.currentHealth, 100);

    input->ChangelAimInput(false);
    app.Advance(6s);
    EXPECT_EQ(CountBullets(), 0u);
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

TEST_F(WeaponsTest, NothingIsFiredWithoutBullets) {
    auto weapon = World::Current().Create("Gun")->Add<Weapon>();
    weapon->bulletPerShot = 0;
    weapons.currentWeapon = weapon;
    weapons.ShootBullet({0, 0, 1});
    EXPECT_EQ(weapons._lastTimeShoot, 0);
    weapon->bulletPerShot = 1;
    weapons.ShootBullet({0, 0, 1});  // it has no bullet to copy
    EXPECT_EQ(CountBullets(), 0u);
    weapon->shootingWeapon = true, weapon->damage = 99;
    EXPECT_EQ(weapon->GetMeleeWeapon(), 10);
}

TEST_F(WeaponsTest, WithoutTheCharactersBonusOnlyTheUpgradeCounts) {
    EXPECT_EQ(Player::PowerMultiplier(), 1);
    UpgradeController::powerMultiplier = 3;
    EXPECT_EQ(Player::PowerMultiplier(), 1);  // no upgrades in the scene
    World::Current().Create("Upgrades")->Add<UpgradeController>();
    UpgradeController::powerMultiplier = 3;
    EXPECT_EQ(Player::PowerMultiplier(), 3);
}

TEST_F(WeaponsTest, NobodyShootsBeforeHeStandsAgain) {
    GunStoreWindow::EquipedGunName = "pistol";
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
    for (auto weapon : player.Owner().FindAllBelow<Weapon>(true)) {
        if (weapon->Owner().Name() == "rocket") weapons.currentWeapon = weapon;
    }
    weapons.currentWeapon->Owner().SetActive(true);
    auto muzzle = weapons.currentWeapon->CurrentWeaponBulletSpawnPoint->Position();
    weapons.ShootBullet(Vector3{0, 1, 20} - muzzle);
    app.Advance(3s);
    EXPECT_EQ(hit.currentHealth, 1000 - weapons.currentWeapon->damage - 200);
    EXPECT_EQ(beside.currentHealth, 800);
    EXPECT_EQ(away.currentHealth, 1000);
    EXPECT_EQ(player.currentHealth, player.maxHealth);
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
