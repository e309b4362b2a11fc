#include "game/base/Remark.h"
#include "game/missions/WayToGuards.h"
#include "game/world/bots/CombatZone.h"
#include "tests/game/world/bots/BotsTest.h"

namespace Game {
namespace {

class CombatZoneTest : public BotsTest {
protected:
    CombatZoneTest() {
        auto object = World::Current().CreateInactive("Zone");
        object->SetPosition({0, 0, 50});
        auto collider = object->Add<Collider>();
        collider->size = {10, 10, 10};
        collider->isZone = true;
        zone = object->Add<CombatZone>();
        zone->layerMask = PlayerAI::People();
        reward = World::Current().CreateInactive("Reward");
        zone->OnCombatZoneCleaned.calls.push_back(
            {reward, {}, std::string(AuthoredCalls::SetActive), {true}});
        guard = &MakeMind({0, 0, 53}, Kind::Boxer);
        guard->Owner().SetParent(object);
        object->SetActive(true);
        app.Advance(100ms);
    }

    Health& player = MakePlayer();
    CombatZone* zone;
    SceneObject* reward;
    PlayerAI* guard;
};

TEST_F(CombatZoneTest, GuardsTurnOnThePlayerWhileHeIsInside) {
    EXPECT_FALSE(guard->enemyTarget);
    player.Owner().SetPosition({0, 0, 47});
    app.Advance(100ms);
    EXPECT_EQ(*CombatZone::CurrentZone, Ref<CombatZone>(zone));
    EXPECT_EQ(guard->enemyTarget, &player.Owner());
    player.Owner().SetPosition({0, 0, 0});
    app.Advance(100ms);
    EXPECT_FALSE(*CombatZone::CurrentZone);
    EXPECT_FALSE(guard->enemyTarget);
}

TEST_F(CombatZoneTest, AnotherZoneThatGoesEndsNoFight) {
    auto other = World::Current().Create("Other zone");
    other->Add<CombatZone>();
    player.Owner().SetPosition({0, 0, 47});
    app.Advance(100ms);
    other->SetActive(false);
    EXPECT_EQ(*CombatZone::CurrentZone, Ref<CombatZone>(zone));
}

TEST_F(CombatZoneTest, APlayerWhoIsSwitchedOffHasLeftAllZones) {
    auto other = World::Current().Copy(zone->Owner());
    auto second = other->FindBelow<PlayerAI>();
    player.Owner().SetPosition({0, 0, 47});
    app.Advance(100ms);
    EXPECT_TRUE(guard->enemyTarget && second->enemyTarget);
    player.Owner().SetActive(false);
    app.Advance(1s);
    EXPECT_FALSE(guard->enemyTarget || second->enemyTarget);
}

TEST_F(CombatZoneTest, IsClearedOnceAllAreDeadOrHandcuffed) {
    guard->health->isKnockedOver = true;
    app.Advance(1s);
    EXPECT_FALSE(zone->cleaned);
    EXPECT_EQ(CombatZone::At({0, 0, 46}), zone);
    EXPECT_FALSE(CombatZone::At({0, 0, 44}));
    guard->playerInteraction()->isHandcuffed = true;
    app.Advance(1s);
    EXPECT_TRUE(zone->cleaned);
    EXPECT_FALSE(CombatZone::At({0, 0, 46}));
    EXPECT_TRUE(reward->IsActive());
    reward->SetActive(false);
    app.Advance(1s);
    EXPECT_FALSE(reward->IsActive());
}

TEST_F(CombatZoneTest, TheWayStaysWithOneGuardAndTellsHowManyAreLeft) {
    std::vector<std::string> told;
    auto remarks = Remark::OnRemark.Add([&](const std::string& key) { told.push_back(key); });
    std::vector<PlayerAI*> minds{guard, &MakeMind({0, 0, 53}, Kind::Boxer),
                                 &MakeMind({0, 0, 53}, Kind::Boxer)};
    for (auto mind : minds) {
        mind->ForceIdle();
        mind->SetEnabled(false);
    }
    zone->guards = {minds[0], minds[1], minds[2]};
    auto way = World::Current().Create("Way");
    way->SetPosition({0, 0, 40});
    way->Add<WayToGuards>()->zone = zone;
    auto shownWith = [&](std::array<float, 3> away) {
        for (size_t i = 0; i < away.size(); ++i) minds[i]->Owner().SetPosition({away[i], 0, 47});
        app.Advance(40ms);
        for (int i = 0; i < 3; ++i) {
            if ((way->Position() - minds[static_cast<size_t>(i)]->Owner().Position()).Length() < 0.5f)
                return i;
        }
        return -1;
    };
    EXPECT_EQ(shownWith({1, 2, 3}), -1);
    EXPECT_EQ(way->Position().z, 40);
    EXPECT_EQ(shownWith({10, 20, 30}), 0) << "the guards have left the zone";
    player.Owner().SetPosition({0, 0, 47});
    app.Advance(100ms);
    EXPECT_EQ(shownWith({10, 20, 30}), 0);
    EXPECT_EQ(shownWith({10, 7, 30}), 0);
    EXPECT_EQ(shownWith({10, 4, 30}), 1);
    EXPECT_EQ(shownWith({10, 18, 30}), 1);
    EXPECT_TRUE(told.empty());
    for (auto fallen : {1, 0, 2}) {
        minds[static_cast<size_t>(fallen)]->health->isDeath = true;
        app.Advance(40ms);
    }
    EXPECT_EQ(told, (std::vector<std::string>{"guards_left_2", "guards_left_1"}));
}

}  // namespace
}  // namespace Game
