#include "game/world/motion/AnimationMove.h"
#include "tests/game/GameTest.h"

namespace Game {
namespace {

using MotionTest = GameTest;

TEST_F(MotionTest, ASwingComesBackForEver) {
    auto swing = World::Current().Create("Swing")->Add<AnimationMove>();
    swing->moveOffset = {0, 2, 0};
    for (auto height : {2.0f, 0.0f, 2.0f}) {
        app.Advance(1s);
        EXPECT_NEAR(swing->Owner().Position().y, height, 0.1f);
    }
    swing->Owner().SetActive(false);
    app.Advance(1s);
    swing->Owner().SetActive(true);
    for (auto height : {0.0f, 2.0f}) {
        app.Advance(1s);
        EXPECT_NEAR(swing->Owner().Position().y, height, 0.1f);
    }
}

}  // namespace
}  // namespace Game
