#include "game/world/items/PlayerInventoryModule.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/VehicleSync.h"
#include "game/world/weapons/WeaponsController.h"
#include "tests/game/world/bots/BotsTest.h"

namespace Game {
namespace {

using PlayerAITest = BotsTest;

TEST_F(PlayerAITest, PedestriansDecideByOrderOrChance) {
    auto& mind = MakeMind({0, 0, 5});
    app.Advance(40ms);
    struct {
        bool idle, running;
        double drawn;
        Action expected;
    } cases[] = {{false, false, 0.5, Action::Walking},
                 {false, false, 0.9, Action::Idle},
                 {false, true, 0.9, Action::Running},
                 {true, true, 0.5, Action::Idle}};
    for (auto& each : cases) {
        mind.forceIdle = each.idle;
        mind.forceRunning = each.running;
        mind.currentActionTime = 0;
        if (!each.idle && !each.running) Random::Current().Script({each.drawn});
        mind.OnFrame();
        EXPECT_EQ(mind.CurrentAction, each.expected);
        EXPECT_GE(mind.currentActionTime, 3);
    }
}

TEST_F(PlayerAITest, APedestrianWalksFromWaypointToWaypoint) {
    auto &first = MakeWaypoint({0, 0, 10}), &second = MakeWaypoint({10, 0, 10});
    first.nextWaypoints = {Ref<AIWaypointSystem>(&second)};
    auto& mind = MakeMind({0, 0, 2});
    mind._targetedWaypoint = &first;
    Random::Current().Script({0.5, 1});  // he walks for 6 s
    app.Advance(5500ms);
    EXPECT_EQ(mind.currentWaypoint, &second);
    EXPECT_GT(mind.Owner().Position().x, 0.5f);
    EXPECT_NEAR(mind.agent->Velocity().Length(), 2, 0.2f);
    for (auto [action, speed] : {std::pair(Action::Idle, 0.0f), {Action::Walking, 2.0f}}) {
        mind.ChangeAction(action);
        app.Advance(1s);
        EXPECT_NEAR(mind.agent->Velocity().Length(), speed, 0.2f);
    }
}

/// The wall stands for a parked car or another obstacle that isn't on the map of ways.
TEST_F(PlayerAITest, WhoIsHeldOnHisWayTurnsBack) {
    auto wall = World::Current().CreateInactive("Wall");
    wall->SetPosition({0, 1.5f, 4});
    wall->Add<Collider>()->size = {20, 3, 1};
    wall->SetActive(true);
    auto &beyond = MakeWaypoint({0, 0, 10}), &before = MakeWaypoint({0, 0, -20});
    beyond.nextWaypoints = {Ref<AIWaypointSystem>(&before)};
    auto& mind = MakeMind({0, 0, 2});
    mind._targetedWaypoint = &beyond;
    mind.ForceFearfulRunning();
    app.Advance(15s);
    EXPECT_LT(mind.Owner().Position().z, -10);
}

TEST_F(PlayerAITest, TheHurtRunForGood) {
    auto &far = MakeWaypoint({0, 0, 100}), &near = MakeWaypoint({0, 0, 5});
    far.nextWaypoints = {Ref<AIWaypointSystem>(&near)};
    auto& mind = MakeMind({0, 0, 5});
    mind._targetedWaypoint = &far;
    app.Advance(40ms);
    mind.health->TakeDamage(0, AttackType::Gun, {}, true);
    app.Advance(8s);
    EXPECT_EQ(mind.CurrentAction, Action::Running);
    EXPECT_GT(mind.Owner().Position().z, 40);
}

TEST_F(PlayerAITest, FrightPassesUnlessOneIsHurt) {
    for (auto isHurt : {false, true}) {
        auto& mind = MakeMind({0, 0, 5});
        mind.FleeFrom({});
        if (isHurt) mind.health->TakeDamage(0, AttackType::Gun, {}, true);
        app.Advance(19s);
        EXPECT_TRUE(mind.forceRunning);
        app.Advance(2s);
        EXPECT_EQ(mind.forceRunning, isHurt);
    }
}

/// Straight on, the way leads past the fight again. The bot must not take it at the first corner, nor
/// after a shot on the way there.
TEST_F(PlayerAITest, NobodyFleesThroughTheFight) {
    constexpr Vector3 Fight{0, 0, 20};
    auto &corner = MakeWaypoint({0, 0, 0}), &beyond = MakeWaypoint({0, 0, 50}),
         &away = MakeWaypoint({-40, 0, -4});
    for (auto waypoint : {&corner, &beyond, &away}) waypoint->isCarWaypoint = false;
    for (auto isHurt : {false, true}) {
        corner.nextWaypoints = {Ref<AIWaypointSystem>(&beyond), Ref<AIWaypointSystem>(&away)};
        auto& mind = MakeMind({0, 0, 6});
        mind.FleeFrom(Fight);
        if (isHurt) mind.health->TakeDamage(0, AttackType::Gun, {}, true);
        for (int i = 0; i < 100; ++i) {
            app.Advance(100ms);
            ASSERT_GT((mind.Owner().Position() - Fight).Length(), 13) << i;
        }
        EXPECT_LT(mind.Owner().Position().x, -20);
    }
}

/// A mission's waypoints form a ring or a single line, and vanish when it ends.
TEST_F(PlayerAITest, NobodyFleesToTheWaypointsOfAMission) {
    auto &spot = MakeWaypoint({0, 0, -4}), &nextSpot = MakeWaypoint({4, 0, -4});
    auto &street = MakeWaypoint({0, 0, -20}), &left = MakeWaypoint({-20, 0, -20}),
         &right = MakeWaypoint({20, 0, -20});
    for (auto waypoint : {&spot, &nextSpot, &street, &left, &right}) waypoint->isCarWaypoint = false;
    spot.nextWaypoints = {Ref<AIWaypointSystem>(&nextSpot)};
    nextSpot.nextWaypoints = {Ref<AIWaypointSystem>(&spot)};
    street.nextWaypoints = {Ref<AIWaypointSystem>(&left), Ref<AIWaypointSystem>(&right)};
    auto& mind = MakeMind({0, 0, 6});
    mind.FleeFrom({0, 0, 20});
    EXPECT_EQ(mind.currentWaypoint, &street);
}

TEST_F(PlayerAITest, WhoCouldOnlyFleeBackStandsStillUntilTheFrightHasPassed) {
    auto &end = MakeWaypoint({0, 0, 0}), &back = MakeWaypoint({0, 0, 60});
    end.isCarWaypoint = back.isCarWaypoint = false;
    end.nextWaypoints = {Ref<AIWaypointSystem>(&back)};
    constexpr Vector3 Danger{0, 0, 20};
    for (auto isHurt : {false, true}) {
        auto& mind = MakeMind({0, 0, 6});
        mind._targetedWaypoint = &end;
        app.Advance(40ms);
        if (isHurt) {  // a hurt person keeps running, and hears of the danger while he runs
            mind.health->TakeDamage(0, AttackType::Gun, {}, true);
            mind.KeepAwayFrom(Danger);
        } else {
            mind.FleeFrom(Danger);
        }
        app.Advance(5s);
        auto place = mind.Owner().Position();
        EXPECT_LT(place.z, 2);
        app.Advance(10s);
        EXPECT_LT((mind.Owner().Position() - place).Length(), 0.1f);
        app.Advance(15s);
        EXPECT_GT(mind.Owner().Position().z, 5);
        mind.Owner().SetActive(false);
    }
}

TEST_F(PlayerAITest, ThePunchedFightBack) {
    auto& player = MakePlayer();
    auto& mind = MakeMind({0, 0, 4});
    app.Advance(40ms);
    mind.health->TakeDamage(1, AttackType::MMA, {}, true);
    EXPECT_EQ(mind.botType, Kind::Boxer);
    EXPECT_LE(mind.health->maxHealth, 0.5f * player.maxHealth);
    for (int i = 0; i < 20 && player.currentHealth == player.maxHealth; ++i) app.Advance(500ms);
    EXPECT_LT(player.currentHealth, player.maxHealth);
    EXPECT_LT(Between(mind, player), 2);
}

TEST_F(PlayerAITest, TheHandcuffedDoNothing) {
    auto& player = MakePlayer();
    auto& mind = MakeMind({0, 0, -1.2f}, Kind::Boxer);  // face to face with the player
    app.Advance(40ms);
    mind.SetEnemyTarget(&player.Owner());
    mind.playerInteraction()->isHandcuffed = true;
    app.Advance(4s);
    EXPECT_EQ(player.currentHealth, player.maxHealth);
}

TEST_F(PlayerAITest, TheHandcuffedStandBeforeWhoeverCaughtThem) {
    auto& player = MakePlayer();
    auto& thief = MakeMind({0, 0, 2});
    app.Advance(100ms);
    player.playerInteraction->Handcuff(thief.playerInteraction());
    app.Advance(3s);
    EXPECT_NEAR(thief.Owner().Position().y, 0, 0.05f);
    EXPECT_NEAR(Between(thief, player), 0.55f, 0.1f);
}

TEST_F(PlayerAITest, WhoAreHandcuffedFromOneSpotStandBesideEachOther) {
    auto& player = MakePlayer();
    std::vector<PlayerAI*> thieves;
    for (auto aside : {-1.0f, 0.0f, 1.0f}) thieves.push_back(&MakeMind({aside, 0, 2}));
    app.Advance(100ms);
    for (auto thief : thieves) {
        player.playerInteraction->Handcuff(thief->playerInteraction());
        app.Advance(200ms);
        EXPECT_NEAR(Between(*thief, player), 0.55f, 0.1f);
    }
    for (auto [one, other] : {std::pair{0, 1}, {1, 2}, {0, 2}})
        EXPECT_GT(Between(*thieves[one], *thieves[other]), 0.7f);
}

TEST_F(PlayerAITest, AGangStandsAnArmsLengthApart) {
    auto& player = MakePlayer();
    player.UpdateHealth(1e6f);
    std::vector<PlayerAI*> gang;
    for (int i = 0; i < 6; ++i)
        gang.push_back(&MakeMind({0.7f * static_cast<float>(i % 2), 0, 6 + 0.7f * static_cast<float>(i / 2)},
                                 Kind::Boxer));
    app.Advance(40ms);
    for (auto mind : gang) mind->SetEnemyTarget(&player.Owner());
    app.Advance(10s);
    for (auto one : gang) {
        EXPECT_LT(Between(*one, player), 1.8f);
        for (auto other : gang) {
            if (one == other) continue;
            EXPECT_GT(Between(*one, *other), 0.75f);
        }
    }
}

TEST_F(PlayerAITest, NobodyIsHandcuffedIntoAWall) {
    auto wall = World::Current().CreateInactive("Wall");
    wall->SetPosition({0, 1.5f, 0.9f});
    wall->Add<Collider>()->size = {6, 3, 1};
    wall->SetActive(true);
    auto& player = MakePlayer();
    auto& thief = MakeMind({0, 0, -2});
    app.Advance(100ms);
    player.playerInteraction->Handcuff(thief.playerInteraction());
    EXPECT_LT(thief.Owner().Position().z, 0.2f);
}

TEST_F(PlayerAITest, OnlyStandingMembersOfOtherGroupsAreEnemies) {
    auto& mind = MakeMind({});
    MakeMind({0, 0, 2}, Kind::Pedestrian, 1);
    auto& fallen = MakeMind({0, 0, 3}, Kind::Pedestrian, 2);
    auto& enemy = MakeMind({0, 0, 8}, Kind::Pedestrian, 2);
    MakeMind({0, 0, 9}, Kind::Pedestrian, 2);
    app.Advance(40ms);
    fallen.health->isKnockedOver = true;
    EXPECT_EQ(mind.FindClosestEnemy(PlayerAI::People(), 20), enemy.health.Get());
    EXPECT_EQ(mind.FindClosestEnemy(PlayerAI::People(), 5), nullptr);
}

TEST_F(PlayerAITest, AGuardShootsWhoComesNearAndReturnsToItsPost) {
    auto post = World::Current().Create("Post");
    auto& guard = MakeMind({}, Kind::GuardShooter);
    guard.protectedObject = post;
    auto& player = MakePlayer({0, 0, 60});
    app.Advance(1500ms);
    EXPECT_EQ(guard.enemyTarget, &player.Owner());
    EXPECT_GT(guard.Owner().Position().z, 0.5f);  // the guard follows the player
    player.Owner().SetPosition({0, 0, 15});
    for (int i = 0; i < 20 && player.currentHealth == player.maxHealth; ++i) app.Advance(500ms);
    EXPECT_LT(player.currentHealth, player.maxHealth);
    player.Owner().SetPosition({0, 0, 95});
    app.Advance(12s);
    EXPECT_LT((guard.Owner().Position() - post->Position()).Length(), 1.5f);
    EXPECT_FALSE(guard.enemyTarget);
}

TEST_F(PlayerAITest, AScenesEventGivesAGuardItsPost) {
    auto post = World::Current().Create("Post");
    post->SetPosition({0, 0, 20});
    auto& guard = MakeMind({}, Kind::GuardShooter);
    AuthoredCalls entered;
    entered.calls.push_back({&guard.Owner(), &guard, "SetProtectedObject", {Ref<SceneObject>(post)}});
    entered.Run();
    app.Advance(6s);
    EXPECT_LT((guard.Owner().Position() - post->Position()).Length(), 2);
}

TEST_F(PlayerAITest, APatrolRunsOnWhileItFights) {
    auto& player = MakePlayer({0, 0, 40});
    auto& mind = MakeMind({}, Kind::PatrolShooter);
    mind._targetedWaypoint = &MakeWaypoint({12, 0, 0});
    app.Advance(100ms);
    EXPECT_EQ(mind.CurrentAction, Action::Running);
    for (int i = 0; i < 40 && mind.CurrentAction == Action::Running; ++i) app.Advance(100ms);
    EXPECT_EQ(mind.CurrentAction, Action::Shooting);
    EXPECT_GT(mind.Owner().Position().x, 10);

    player.isDeath = true;  // no other enemy is left
    app.Advance(5s);
    EXPECT_FALSE(mind.enemyTarget);
    EXPECT_TRUE(mind.isStopped);
}

TEST_F(PlayerAITest, WhoShootsGoesOnWhenThePlayerGetsIntoAVehicle) {
    auto& player = MakePlayer({0, 0, 20});
    auto& patrol = MakeMind({8, 0, 0}, Kind::PatrolShooter);
    auto& guard = MakeMind({-8, 0, 0}, Kind::GuardShooter);
    guard.protectedObject = World::Current().Create("Post");
    app.Advance(1500ms);
    auto car = World::Current().Create("Car")->Add<VehicleSync>();
    car->_seats.resize(1);
    auto sit = [&](bool isInside) {
        auto& interaction = *player.Find<PlayerInteraction>();
        isInside ? car->SeatAtOnce(interaction) : car->ExitingInstant(interaction);
    };
    sit(true);
    app.Advance(10s);
    EXPECT_EQ(patrol.enemyTarget, &player.Owner());
    EXPECT_EQ(guard.enemyTarget, &player.Owner());
    player.Owner().SetPosition({0, 0, 200});  // as if the player had driven away
    app.Advance(10s);
    EXPECT_FALSE(patrol.enemyTarget || guard.enemyTarget);
}

/// Enemies of all kinds wait while the player is in a menu, and leave him alone once he has won.
TEST_F(PlayerAITest, NobodyHarmsThePlayerInAMenuOrAfterAWin) {
    for (auto kind : {Kind::Boxer, Kind::GuardShooter, Kind::PatrolShooter}) {
        SCOPED_TRACE(static_cast<int>(kind));
        auto& player = MakePlayer();
        player.UpdateHealth(1000);
        auto& enemy = MakeMind({0.5f, 0, 1.2f}, kind);
        enemy.currentWaypoint = &MakeWaypoint(enemy.Owner().Position());
        enemy.protectedObject = &player.Owner();
        enemy.ChangeBotType(kind);
        enemy.SetEnemyTarget(&player.Owner());
        auto suffers = [&](std::chrono::seconds time) {
            auto before = player.currentHealth;
            app.Advance(time);
            return player.currentHealth < before;
        };
        EXPECT_TRUE(suffers(6s));
        GameState::IsPlayerAway = true;
        EXPECT_FALSE(suffers(6s));
        EXPECT_EQ(enemy.moveSpeedTarget, 0);
        GameState::IsPlayerAway = false;
        EXPECT_TRUE(suffers(6s));
        ASSERT_TRUE(enemy.IsAfterPlayer());
        enemy.MakePeace();
        app.Advance(1s);  // time for bullets that were already fired
        EXPECT_FALSE(suffers(6s));
        enemy.Owner().Destroy();
        player.Owner().Destroy();
        app.Advance(40ms);
    }
}

TEST_F(PlayerAITest, WhoIsThrownOutOfAnExplodedCarShootsNobody) {
    auto& guard = MakeMind({}, Kind::GuardShooter);
    guard.protectedObject = World::Current().Create("Post");
    auto& player = MakePlayer({0, 0, 10});
    guard.health->TakeDamage(100, AttackType::CarExploded, {}, false);
    app.Advance(1s);  // time for bullets that were already fired
    auto before = player.currentHealth;
    app.Advance(3s);
    EXPECT_EQ(player.currentHealth, before);
}

}  // namespace
}  // namespace Game
