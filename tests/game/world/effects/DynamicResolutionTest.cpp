#include "game/world/effects/DynamicResolution.h"
#include "platform/device/Screen.h"
#include "platform/render/Scenery.h"
#include "tests/game/GameTest.h"

namespace Game {

class DynamicResolutionTest : public GameTest {
protected:
    DynamicResolutionTest() { Screen::Current().Resize(2400, 1080); }

    /// Runs for `duration` at `rate` frames per second.
    void Run(std::chrono::milliseconds duration, int rate) {
        auto frame = std::chrono::duration_cast<Ticks>(1s) / rate;
        for (Ticks left = duration; left > Ticks(0); left -= frame) {
            app.Time().Advance(frame);
            app.BeginFrame();
            app.EndFrame();
        }
    }
    DynamicResolution& Make(bool waits, int32_t changes) {
        auto object = World::Current().CreateInactive("Resolution");
        auto made = object->Add<DynamicResolution>();
        made->OnlyOnSceneChange = waits;
        made->InvokeRecursively = changes;
        object->SetActive(true);
        return *made;
    }
    static std::optional<Vector2> Painted() { return Scenery::Current().worldResolution; }
};

TEST_F(DynamicResolutionTest, AChangeWaitsForTheNextEnabling) {
    auto& resolution = Make(true, 1);
    Run(5s, 25);
    EXPECT_EQ(resolution.currentwidth, 1968);
    EXPECT_EQ(resolution.currentheight, 885);
    EXPECT_FALSE(Painted());
    EXPECT_EQ(resolution.InvokeRecursively, 0);
    resolution.SetEnabled(false);
    resolution.SetEnabled(true);
    EXPECT_EQ(Painted(), (Vector2{1968, 885}));
}

TEST_F(DynamicResolutionTest, GoesDownToSeventyPercentAndUpAgain) {
    auto& resolution = Make(false, -1);
    resolution.BasedOnSceneAvg = false;
    Run(20s, 20);
    EXPECT_EQ(Painted(), (Vector2{1680, 756}));
    Run(30s, 60);
    EXPECT_EQ(Painted(), (Vector2{2400, 1080}));
}

TEST_F(DynamicResolutionTest, OnlyAFirstLookMayReduceStrongly) {
    auto& resolution = Make(false, 1);
    Run(5s, 60);
    Run(20s, 15);
    EXPECT_EQ(resolution.currentwidth, 2208);  // 92 % of the full width
}

TEST_F(DynamicResolutionTest, AnApplicationThatWasAsleepIsNotSlow) {
    for (auto usesAverage : {false, true}) {
        auto& resolution = Make(false, -1);
        resolution.BasedOnSceneAvg = usesAverage;
        Run(3s, 60);
        Run(1s, 50);  // the resolution was reduced once, so averages are measured anew
        app.Time().Advance(5min);
        Run(10s, 60);
        EXPECT_EQ(resolution.currentwidth, 2400) << usesAverage;
    }
}

TEST_F(DynamicResolutionTest, KeepsItsShareOfAWindowThatIsResized) {
    auto& resolution = Make(false, 1);
    Run(5s, 25);
    ASSERT_EQ(Painted(), (Vector2{1968, 885}));
    Screen::Current().Resize(1200, 1080);
    EXPECT_EQ(Painted(), (Vector2{984, 885}));
    EXPECT_EQ(resolution.minimalwidth, 840);
    for (auto pulled = 1200; pulled < 1500; ++pulled) Screen::Current().Resize(pulled, 1080);
    for (auto pulled = 1500; pulled >= 1200; --pulled) Screen::Current().Resize(pulled, 1080);
    EXPECT_EQ(Painted(), (Vector2{984, 885}));
}

}  // namespace Game
