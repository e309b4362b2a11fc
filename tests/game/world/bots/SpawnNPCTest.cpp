#include "game/base/RemoteParametersController.h"
#include "game/world/bots/BotSpawner.h"
#include "game/world/bots/SpawnNPC.h"
#include "game/world/spare/BotRelocate.h"
#include "game/world/spare/PlayerAIWrapper.h"
#include "tests/game/world/bots/BotsTest.h"

namespace Game {
namespace {

class SpawnNPCTest : public BotsTest {
protected:
    SpawnNPCTest() {
        auto object = World::Current().CreateInactive("Spawner");
        spawner = object->Add<SpawnNPC>();
        spawner->npcTemplates = {assets.LoadTemplate("People/Pedestrian")};
        MakeWaypoint({0, 0, 30}, object);
        spawner->npcAmount = 3;
        spawner->useRemoteParameters = false;
        object->SetActive(true);
    }

    Health& player = MakePlayer();
    SpawnNPC* spawner;
};

TEST_F(SpawnNPCTest, OnlyThoseNearThePlayerAreAwake) {
    app.Advance(1500ms);
    ASSERT_EQ(spawner->npcSpawned.size(), 3);
    EXPECT_EQ(spawner->activePedestrians(), 3);
    player.Owner().SetPosition({0, 0, -80});
    app.Advance(1s);
    EXPECT_EQ(spawner->activePedestrians(), 0);

    WeakRef<PlayerAI> known = spawner->npcSpawned[0];
    spawner->Owner().SetActive(false);
    spawner->Owner().SetActive(true);
    player.Owner().SetPosition({0, 0, 0});
    app.Advance(1500ms);
    EXPECT_EQ(spawner->activePedestrians(), 3);
    EXPECT_TRUE(known);
}

TEST_F(SpawnNPCTest, TheDeadAndTheFallenAreReplacedOutOfSight) {
    app.Advance(1500ms);
    WeakRef<PlayerAI> victim = spawner->npcSpawned[1], fallen = spawner->npcSpawned[2];
    victim->health->TakeDamage(1000, AttackType::Gun, {}, true);
    app.Advance(2s);
    EXPECT_EQ(spawner->npcSpawned[1], victim);
    fallen->health->FallFromVehicle(1, {});
    player.Owner().SetPosition({0, 0, -80});
    app.Advance(1s);
    EXPECT_FALSE(victim);
    EXPECT_FALSE(fallen) << "he couldn't get up any more: that ends when he is switched off";
    ASSERT_TRUE(spawner->npcSpawned[1]);
    EXPECT_FALSE(spawner->npcSpawned[1]->Find<Health>()->isDeath);
}

TEST_F(SpawnNPCTest, AnotherDensityMakesThePopulationAnew) {
    spawner->useRemoteParameters = true;
    RemoteParametersController::PedestriansDensity = 2;
    app.Advance(1s);
    EXPECT_EQ(spawner->npcSpawned.size(), 2);
    auto first = spawner->npcSpawned.front();
    app.Advance(1s);
    EXPECT_TRUE(first) << "the same people stay";
    RemoteParametersController::PedestriansDensity = 4;
    app.Advance(1s);
    EXPECT_EQ(spawner->npcSpawned.size(), 4);
}

TEST_F(SpawnNPCTest, ASpawnerReplacesItsBotWhenThatIsGone) {
    auto bots = World::Current().Create("BotSpawner")->Add<BotSpawner>();
    bots->_playerTemplate = assets.LoadTemplate("People/Pedestrian");
    app.Advance(40ms);
    WeakRef<PlayerAI> first = bots->_spawnedBot;
    ASSERT_TRUE(first && first->isSetAsAi);
    first->Owner().Destroy();
    app.Advance(60ms);
    EXPECT_FALSE(first);
    EXPECT_TRUE(bots->_spawnedBot);
}

TEST_F(SpawnNPCTest, ABotIsBroughtToAWaypointWheneverItsRelocatorIsSwitchedOn) {
    auto object = World::Current().CreateInactive("Relocator");
    auto relocate = object->Add<BotRelocate>();
    auto &here = MakeWaypoint({60, 0, 0}, object), &next = MakeWaypoint({60, 0, 40});
    here.nextWaypoints = {&next};
    auto& mind = MakeMind({0, 0, 5});
    relocate->playerAI = mind.Owner().Add<PlayerAIWrapper>();
    app.Advance(100ms);
    for (auto time : {0, 1}) {
        object->SetActive(true);
        app.Advance(2s);
        EXPECT_NEAR(mind.Owner().Position().x, 60, 1) << time;
        EXPECT_EQ(mind._targetedWaypoint, Ref<AIWaypointSystem>(&next));
        object->SetActive(false);
        mind.Owner().Find<PlayerAIWrapper>()->Teleport({0, 0, 5});
    }
}

TEST_F(SpawnNPCTest, ASpawnerDoesNotFillTheSceneWithWhatIsNoBot) {
    auto bots = World::Current().Create("BotSpawner")->Add<BotSpawner>();
    bots->_playerTemplate = World::Current().CreateInactive("Statue");
    app.Advance(1s);
    EXPECT_FALSE(World::Current().FindByName("Statue(Clone)"));
}

}  // namespace
}  // namespace Game
