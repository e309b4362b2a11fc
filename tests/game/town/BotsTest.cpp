#include "tests/game/town/TownTest.h"

namespace Game {
namespace {

TEST_F(TownTest, ADriverOfItsOwnGoesRoundTheBlock) {
    ASSERT_TRUE(app.Start("Workbench/Bots"));
    Pass(1s);
    auto taxi = World::Current().FindByName("Taxi");
    auto isInWest = false, isBack = false;
    for (int i = 0; i < 60 && !isBack; ++i) {
        Pass(1s);
        auto place = taxi->Position();
        isInWest |= place.x < -15;
        isBack = isInWest && place.x > 15;
    }
    EXPECT_TRUE(isBack);
}

}  // namespace
}  // namespace Game
