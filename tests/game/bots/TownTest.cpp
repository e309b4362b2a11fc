#include <gmock/gmock.h>

#include "game/world/bots/PlayerAI.h"
#include "game/world/bots/SpawnNPC.h"
#include "game/world/people/Player.h"
#include "platform/physics/Physics.h"
#include "tests/game/GameTest.h"

namespace Game {
namespace {

/// The scene that ships.
class TownTest : public testing::Test {
protected:
    TownTest() : app(ShippedOne()) { StartSdk(); }
    ~TownTest() override { Core::Reset(); }
    AppSetup ShippedOne() {
        AppSetup setup;
        auto manual = std::make_unique<ManualTime>();
        time = manual.get();
        setup.time = std::move(manual);
        setup.randomSeed = 1;
        return setup;
    }
    void Pass(int seconds) {
        for (int i = 0; i < seconds * 50; ++i) {
            time->Advance(20ms);
            app.BeginFrame();
            app.EndFrame();
        }
    }

    static float HeightAboveGround(const SceneObject& object) {
        auto place = object.Position();
        auto ground = Physics::Current().Cast({place + Vector3{0, 0.5f, 0}, {0, -1, 0}, 5}, 1);
        return ground ? place.y - ground->point.y : 5;
    }

    ManualTime* time = nullptr;
    App app;
};

TEST_F(TownTest, PeopleGetOnAndComeAlong) {
    ASSERT_TRUE(World::Current().LoadNow("Town"));
    Pass(2);
    auto spawner = World::Current().FindAny<SpawnNPC>();
    auto& people = spawner->npcSpawned;
    EXPECT_GT(spawner->activePedestrians(), 25);
    std::vector<std::pair<Ref<PlayerAI>, Vector3>> before;
    for (auto& each : people) before.emplace_back(each, each->Owner().Position());
    Pass(15);
    int remaining = 0, moved = 0, hovering = 0;
    for (auto& [who, place] : before) {
        if (!who) continue;
        ++remaining;
        moved += (who->Owner().Position() - place).Length() > 3;
        hovering += who->moveSpeedTarget == 0 && std::abs(HeightAboveGround(who->Owner())) > 0.08f;
    }
    EXPECT_GT(moved, remaining / 2);  // others stand for a while, or turn back
    EXPECT_EQ(hovering, 0);  // of those who stand

    auto& player = *Player::Instance->Get();
    player.Teleport({0, 1, 8});
    Pass(3);
    EXPECT_GT(spawner->activePedestrians(), 20);
    for (auto& each : people) EXPECT_LT((each->Owner().Position() - player.Owner().Position()).Length(), 80);
}

}  // namespace
}  // namespace Game
