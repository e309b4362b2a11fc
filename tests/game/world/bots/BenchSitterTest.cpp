#include "game/world/bots/BenchSitter.h"
#include "game/world/bots/SpawnNPC.h"
#include "game/world/presence/DynamicActivator.h"
#include "platform/models/ModelView.h"
#include "tests/game/world/bots/BotsTest.h"

namespace Game {
namespace {

class BenchSitterTest : public BotsTest {
protected:
    BenchSitterTest() {
        auto object = World::Current().CreateInactive("Crowd");
        crowd = object->Add<SpawnNPC>();
        crowd->npcTemplates = {assets.LoadTemplate("People/Pedestrian")};
        crowd->npcAmount = 3;
        crowd->useRemoteParameters = false;
        MakeWaypoint({0, 0, 40}, object).isCarWaypoint = false;
        object->SetActive(true);
        auto ambience = World::Current().CreateInactive("Ambience");
        auto activator = ambience->Add<DynamicActivator>();
        activator->getAllChildren = true;
        activator->distance = 150;
        sitter = World::Current().Copy(*assets.LoadTemplate("People/Seated"), ambience);
        sitter->Find<ModelView>()->Show(assets.LoadModel("models/man"));
        sitter->SetPosition({0, 0.6f, 5});
        ambience->SetActive(true);
        app.Advance(1s);
    }
    /// Distance in metres from the seat to the nearest person of the crowd.
    float NearestToSeat() {
        auto nearest = 1000.0f;
        for (auto& each : crowd->npcSpawned)
            nearest = std::min(nearest, Between(*each, *sitter->Find<Animator>()));
        return nearest;
    }

    Health& player = MakePlayer();
    SpawnNPC* crowd;
    Ref<SceneObject> sitter;
};

TEST_F(BenchSitterTest, FleesFromViolenceNearbyAndComesBackUnseen) {
    auto& far = MakeBot({0, 0, -30});
    far.TakeDamage(1, AttackType::Gun, {}, false);
    app.Advance(2s);
    EXPECT_TRUE(sitter->IsActive());
    EXPECT_GT(NearestToSeat(), 20);

    player.TakeDamage(1, AttackType::Gun, {}, false);
    app.Advance(900ms);
    EXPECT_FALSE(sitter->IsActive());
    ASSERT_EQ(crowd->npcSpawned.size(), 3u);
    EXPECT_LT(NearestToSeat(), 2);
    app.Advance(4s);
    EXPECT_GT(NearestToSeat(), 8);

    app.Advance(30s);
    EXPECT_FALSE(sitter->IsActive());
    player.Owner().SetPosition({0, 0, -95});
    app.Advance(21s);
    EXPECT_TRUE(sitter->IsActive());
    EXPECT_EQ(sitter->Find<Animator>()->State(), "Sit");
}

TEST_F(BenchSitterTest, GetsUpToBeHandcuffedByWhoStandsBeforeHim) {
    auto& police = *player.Find<PlayerInteraction>();
    player.Owner().SetPosition({0, 0, 2});
    police.FindAndHandcuff();
    EXPECT_TRUE(sitter->IsActive());

    player.Owner().SetPosition({0, 0, 3.5f});
    police.FindAndHandcuff();
    EXPECT_FALSE(sitter->IsActive());
    app.Advance(3s);
    auto isArrested = [](auto& who) { return who && who->playerInteraction()->isHandcuffed; };
    auto arrested = std::ranges::find_if(crowd->npcSpawned, isArrested);
    ASSERT_NE(arrested, crowd->npcSpawned.end());
    EXPECT_LT(Between(**arrested, player), 2);
}

TEST_F(BenchSitterTest, StaysWhereNoCrowdCouldTakeHimIn) {
    crowd->npcTemplates.clear();
    player.TakeDamage(1, AttackType::Gun, {}, false);
    app.Advance(2s);
    EXPECT_TRUE(sitter->IsActive());
    EXPECT_EQ(sitter->Find<Animator>()->State(), "Sit");
}

}  // namespace
}  // namespace Game
