#include "game/world/bots/TrafficController.h"
#include "game/world/bots/TrafficHold.h"
#include "tests/game/world/bots/BotsTest.h"

namespace Game {
namespace {

using TrafficHoldTest = BotsTest;

TEST_F(TrafficHoldTest, TheStreetsStayEmptyWhileAnybodyWantsThemSo) {
    auto traffic = World::Current().Create("Traffic")->Add<TrafficController>();
    TrafficHold race;
    {
        TrafficHold chase;
        race.Take();
        race.Take();
        chase.Take();
        race.Release();
        race.Release();
        EXPECT_FALSE(traffic->IsEnabled());
    }
    EXPECT_TRUE(traffic->IsEnabled());
}

TEST_F(TrafficHoldTest, WhoHeldAFormerScenesTrafficLeavesTheNextOneAlone) {
    auto former = World::Current().Create("Traffic")->Add<TrafficController>();
    TrafficHold race, chase;
    race.Take();
    former->Owner().Destroy();
    app.Advance(20ms);
    auto next = World::Current().Create("Traffic")->Add<TrafficController>();
    chase.Take();
    race.Release();
    EXPECT_FALSE(next->IsEnabled());
}

}  // namespace
}  // namespace Game
