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
        zone->OnCombatZoneCleaned.calls.push_back({reward, {}, std::string(AuthoredCalls::SetActive), true});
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
    guard->playerInteraction()->isHandcuffed = true;
    app.Advance(1s);
    EXPECT_TRUE(zone->cleaned);
    EXPECT_TRUE(reward->IsActive());
    reward->SetActive(false);
    app.Advance(1s);
    EXPECT_FALSE(reward->IsActive());
}

}  // namespace
}  // namespace Game
