#include "game/base/Deeds.h"
#include "game/world/loot/DroppedMoney.h"
#include "game/world/loot/DroppedRubin.h"
#include "game/world/vehicles/VehicleSync.h"
#include "platform/core/Random.h"
#include "platform/core/Text.h"
#include "tests/game/world/people/PeopleTest.h"

namespace Game {
namespace {

class HealthTest : public PeopleTest {
protected:
    /// Counts how often the page of a failed mission is requested within `time`.
    int CountFailPages(std::chrono::duration<double> time) {
        int count = 0;
        ScopedConnection connection = ResultsWindow::OnShowResultsWindowEvent.Add([&] { ++count; });
        app.Advance(time);
        return count;
    }
};

TEST_F(HealthTest, ACarKnocksOverWhomItDoesNotKillAndNobodyWhoAlreadyLies) {
    int knockedOver = 0;
    ScopedConnection deeds =
        Deeds::OnDeed.Add([&](auto deed, float) { knockedOver += deed == "carmageddon"; });
    auto& weak = MakeBot({0, 0, 3});
    auto& strong = MakeBot({2, 0, 3});
    for (auto who : {&weak, &strong}) who->UpdateHealth(30);
    weak.TakeDamage(40, AttackType::Car, {}, true);
    strong.TakeDamage(20, AttackType::Car, {}, true);
    EXPECT_TRUE(weak.isDeath);
    EXPECT_FALSE(weak.isKnockedOver);
    EXPECT_TRUE(strong.isKnockedOver);
    EXPECT_FALSE(strong.isDeath);
    EXPECT_TRUE(strong.droppedMoney);
    app.Advance(1s);
    EXPECT_TRUE(IsFallen(strong));
    strong.TakeDamage(1, AttackType::Car, {}, true);
    EXPECT_EQ(strong.currentHealth, 9);
    EXPECT_EQ(knockedOver, 1);

    app.Advance(14s);
    EXPECT_FALSE(strong.IsUnconscious());
    EXPECT_FALSE(strong.IsLying());
    EXPECT_FALSE(IsFallen(strong));
    EXPECT_NEAR(strong.Owner().Position().y, 0, 0.05f);
    EXPECT_TRUE(IsFallen(weak));
}

TEST_F(HealthTest, NobodyGetsUpBelowAVehicle) {
    auto& bot = MakeBot();
    bot.TakeDamage(10, AttackType::Car, {}, true);
    app.Advance(1s);
    auto bus = World::Current().CreateInactive("Bus");
    bus->SetLayer(Layers::ByName("Vehicles"));
    bus->SetPosition(bot.ragdollMainRigidbody->Position() + Vector3{0, 1.4f, 0});
    bus->Add<Collider>()->size = {3, 2, 11};
    bus->SetActive(true);
    app.Advance(15s);
    EXPECT_TRUE(IsFallen(bot));
    bus->Destroy();
    app.Advance(10s);
    EXPECT_FALSE(IsFallen(bot));
}

TEST_F(HealthTest, WhoLiesBelowAParkedVehicleGetsUpBesideIt) {
    for (auto kind : {"Bus", "Truck"}) {
        auto& bot = MakeBot();
        bot.TakeDamage(10, AttackType::Car, {}, true);
        app.Advance(1s);
        auto place = bot.ragdollMainRigidbody->Position();
        auto vehicle = World::Current().Copy(*assets.LoadTemplate(std::string("Game/Vehicles/") + kind));
        vehicle->SetPosition({place.x, 0.1f, place.z});
        vehicle->SetActive(true);
        app.Advance(10s);
        EXPECT_FALSE(IsFallen(bot)) << kind;
        EXPECT_GT(std::abs(bot.Owner().Position().x - vehicle->Position().x), 1.3f) << kind;
        EXPECT_NEAR(bot.Owner().Position().y, 0, 0.1f) << kind;
        vehicle->DestroyNow();
        bot.Owner().DestroyNow();
    }
}

TEST_F(HealthTest, WhoIsShotWhileLyingStaysDown) {
    auto& bot = MakeBot();
    bot.TakeDamage(10, AttackType::Car, {}, true);
    app.Advance(4s);
    bot.TakeDamage(1000, AttackType::Gun, {}, true);
    app.Advance(20s);
    EXPECT_TRUE(bot.isDeath);
    EXPECT_TRUE(IsFallen(bot));
}

TEST_F(HealthTest, WhoIsKilledInTheAirFallsOnLimply) {
    auto& player = MakePlayer({0, 10, 0});
    app.Advance(500ms);
    auto& hips = *player.ragdollMainRigidbody;
    auto height = hips.Position().y;
    player.TakeDamage(1000, AttackType::Gun, {}, false);
    app.Advance(300ms);
    EXPECT_TRUE(IsFallen(player));
    EXPECT_LT(hips.Position().y, height - 1.5f);  // he falls as fast as before
}

TEST_F(HealthTest, TheLivingRecoverAndTheDeadDoNot) {
    auto& living = MakeBot({0, 0, 3});
    auto& dead = MakeBot({2, 0, 3});
    living.regenerateHealth = dead.regenerateHealth = true;
    living.TakeDamage(10, AttackType::Gun, {}, false);
    dead.TakeDamage(100, AttackType::Gun, {}, false);
    app.Advance(4.9s);
    EXPECT_EQ(living.currentHealth, 90);
    app.Advance(5s);
    EXPECT_NEAR(living.currentHealth, 95, 0.2f);
    app.Advance(10s);
    EXPECT_EQ(living.currentHealth, 100);
    EXPECT_EQ(dead.currentHealth, 0);
}

TEST_F(HealthTest, ThePlayersDeathFailsTheMissionOnce) {
    auto& window = MakeWindow<ResultsWindow>("Results");
    auto& player = MakePlayer();
    player.TakeDamage(1000, AttackType::CarExploded, {}, false);
    EXPECT_FALSE(player.isDeath);
    app.Advance(1s);
    player.TakeDamage(1, AttackType::Gun, {}, false);
    EXPECT_TRUE(player.isDeath);
    app.Advance(2.9s);
    EXPECT_FALSE(window.IsShowing());
    EXPECT_GT(CountFailPages(1s), 0);
    EXPECT_EQ(CountFailPages(20s), 0);
}

TEST_F(HealthTest, WhoJumpsOutOfACarLiesForAWhile) {
    auto& player = MakePlayer();
    auto& controller = *player.Find<ThirdPersonController>();
    player.FallFromVehicle(1, {0, 2, 9});
    EXPECT_TRUE(player.IsLying());
    EXPECT_FALSE(controller.IsEnabled());
    auto& shade = *player.Owner().FindChild("Shade");
    app.Advance(2s);
    EXPECT_TRUE(IsFallen(player));
    EXPECT_FALSE(shade.IsActive());  // the shadow must not roll with his body
    app.Advance(7s);
    EXPECT_TRUE(shade.IsActive());
    EXPECT_FALSE(player.IsLying());
    EXPECT_FALSE(IsFallen(player));
    EXPECT_TRUE(controller.IsEnabled());
    EXPECT_GT(player.Owner().Position().z, 2);  // he gets up where he has rolled to
}

/// On a slope, with a wall close to the driver's door.
TEST_F(HealthTest, WhoJumpsOutOfAVehicleSinksIntoNothing) {
    auto& ground = *World::Current().FindByName("Floor");
    ground.SetRotation(Quaternion::FromEuler({8, 0, 0}));
    auto wall = World::Current().Create("Wall");
    wall->Add<Collider>();
    for (auto kind : {"Sedan", "Van", "Bus", "Scooter"}) {
        auto& car = *World::Current().Copy(*assets.LoadTemplate(Format("Game/Vehicles/{0}", kind)));
        car.SetRotation(ground.Rotation());
        auto& player = MakePlayer({-3, 0.5f, 0});
        app.Advance(500ms);
        auto& own = *player.playerInteraction;
        own.GetInVehicle(car.Find<VehicleSync>());
        app.Advance(2s);
        ASSERT_TRUE(own.inVehicle()) << kind;
        auto door = own._myVehicle()->_seats[0].EnterPoint->Position();
        wall->SetPosition({door.x - 0.5f, 0, 0});
        wall->SetLocalScale({0.2f, 60, 60});
        car.Find<Body>()->SetVelocity(car.Rotation() * Vector3{0, 0, 8});
        app.Advance(20ms);
        own.GetOutVehicle();
        for (int i = 0; i < 50 && !IsFallen(player); ++i) app.Advance(20ms);
        ASSERT_TRUE(IsFallen(player)) << kind;
        app.Advance(2s);
        for (auto& limb : player.ragdollRigidbodies) {
            auto place = limb->Owner().Position();
            EXPECT_GT(ground.ToWorld().Inverse().Apply(place).y, 0.45f)
                << kind << ' ' << limb->Owner().Name();
            EXPECT_GT(place.x, wall->Position().x) << kind << ' ' << limb->Owner().Name();
        }
        car.DestroyNow();
        player.Owner().DestroyNow();
    }
}

TEST_F(HealthTest, WhoFallsOutOfAnythingElseLiesUntilHeIsToldToStandUp) {
    auto& player = MakePlayer();
    player.FallFromVehicle(3, {0, 2, 0});
    app.Advance(12s);
    EXPECT_TRUE(IsFallen(player));
    player.StandUp();
    app.Advance(100ms);
    EXPECT_FALSE(IsFallen(player));
}

TEST_F(HealthTest, ABarOfAnyKindShowsHowMuchIsLeft) {
    auto& bot = MakeBot();
    bot.healthBar = World::Current().Create("Bar");
    app.Advance(20ms);
    EXPECT_FALSE(bot.healthBar->IsActive()) << "he is unhurt";
    bot.TakeDamage(25, AttackType::Gun, {}, false);
    app.Advance(20ms);
    EXPECT_EQ(bot.healthBar->LocalScale(), (Vector3{0.75f, 1, 1}));
}

TEST_F(HealthTest, OnlyThePlayerIsWalkedByTheJoystickAfterAFall) {
    auto& bot = MakeBot();
    auto controller = bot.Owner().Add<ThirdPersonController>();
    controller->SetEnabled(false);
    bot.thirdPersonController = controller;
    bot.FallFromVehicle(1, {});
    app.Advance(9s);
    EXPECT_FALSE(bot.IsLying());
    EXPECT_FALSE(controller->IsEnabled());
}

TEST_F(HealthTest, AnExplodedCarThrowsOutWhoMaySurviveIt) {
    auto& player = MakePlayer();
    player.UpdateHealth(150);
    player.TakeDamage(100, AttackType::CarExploded, {}, false);
    app.Advance(400ms);
    EXPECT_GT(player.ragdollMainRigidbody->Position().y, 2);
    app.Advance(14s);
    EXPECT_FALSE(player.IsLying());
    EXPECT_FALSE(IsFallen(player));
}

TEST_F(HealthTest, APunchedPedestrianFightsBack) {
    auto& player = MakePlayer();
    auto& bot = MakeBot();
    bot.TakeDamage(5, AttackType::MMA, {}, false);
    auto mind = bot.Find<PlayerAI>();
    EXPECT_EQ(mind->botType, PlayerAI::BotTypeEnum::Boxer);
    EXPECT_EQ(mind->enemyTarget.Get(), &player.Owner());
    EXPECT_LE(bot.Find<MMAModule>()->defaultDmg, 3) << "more than fighters";
    auto& guard = Make("People/Guard", {5, 0, 3});
    guard.TakeDamage(5, AttackType::MMA, {}, false);
    EXPECT_EQ(guard.playerAI->botType, PlayerAI::BotTypeEnum::GuardShooter);
}

TEST_F(HealthTest, AMissionLearnsOfHitsAndWhetherTheyWereShots) {
    auto& player = MakePlayer();
    auto hit = World::Current().CreateInactive("Hit"), shot = World::Current().CreateInactive("Shot");
    player.OnHitEvent.calls.push_back({hit, {}, std::string(AuthoredCalls::SetActive), {true}});
    player.OnHitByBullet.calls.push_back({shot, {}, std::string(AuthoredCalls::SetActive), {true}});
    player.TakeDamage(1, AttackType::MMA, {}, false);
    EXPECT_TRUE(hit->IsActive());
    EXPECT_FALSE(shot->IsActive());
    player.TakeDamage(1000, AttackType::Gun, {}, false);
    EXPECT_TRUE(shot->IsActive());
}

TEST_F(HealthTest, WhoStandsAboutFlinches) {
    auto& victim = MakeBot();
    app.Advance(100ms);
    auto ahead = victim.Owner().Rotation() * Vector3{0, 0, 1};
    victim.TakeDamage(1, AttackType::MMA, ahead, false);
    EXPECT_EQ(victim.animator->State(), "HitBack");
    app.Advance(2s);
    victim.TakeDamage(1, AttackType::Gun, -ahead, false);
    EXPECT_EQ(victim.animator->State(), "HitFront");
}

TEST_F(HealthTest, ThePlayerDoesNotWaitForEverToLieStill) {
    auto& player = MakePlayer({0, 1000, 0});  // so high that he keeps falling
    player.FallFromVehicle(1, {});
    app.Advance(8300ms);
    EXPECT_TRUE(player.IsLying());
    app.Advance(400ms);
    EXPECT_FALSE(player.IsLying());
}

TEST_F(HealthTest, SomeDropMoneyOrADiamondOnce) {
    for (auto [drawn, money, diamonds] :
         {std::tuple(0.64, 1u, 0u), {0.66, 0u, 1u}, {0.79, 0u, 1u}, {0.81, 0u, 0u}}) {
        auto& bot = MakeBot({60, 0, 0});
        Random::Current().Script({drawn});
        bot.DropMoney();
        bot.DropMoney();
        EXPECT_EQ(World::Current().FindAll<DroppedMoney>().size(), money) << drawn;
        EXPECT_EQ(World::Current().FindAll<DroppedRubin>().size(), diamonds) << drawn;
        for (auto pickup : World::Current().FindAll<DroppedMoney>()) pickup->Owner().Destroy();
        for (auto pickup : World::Current().FindAll<DroppedRubin>()) pickup->Owner().Destroy();
        app.Advance(20ms);
    }
}

TEST_F(HealthTest, DroppedMoneyFallsThroughPeopleAndMovesNobody) {
    auto& bot = MakeBot();
    auto place = bot.Owner().Position();
    for (auto path : {"DroppedMoney", "DroppedRubin", "DroppedPurchaseMoney"}) {
        auto money = World::Current().Copy(*assets.LoadTemplate(path));
        money->SetPosition(place + Vector3{0.2f, 2.5f, 0});
        app.Advance(1s);
        EXPECT_LT(money->Position().y, 0.5f) << path;
        EXPECT_LT((bot.Owner().Position() - place).Length(), 0.01f) << path;
        money->DestroyNow();
    }
}

}  // namespace
}  // namespace Game
