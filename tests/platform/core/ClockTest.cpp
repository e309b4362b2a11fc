/*
 * Checks the clock that turns real time into scaled time and fixed steps, and the random source
 * with its script. Time comes from a ManualTime, so frames have exact lengths and no test has to
 * wait. Each frame moves that time and begins on the clock; TakeFixedSteps then hands out the
 * steps that are due and leaves the remainder for later frames.
 */
#include <gtest/gtest.h>

#include "platform/core/Clock.h"
#include "platform/core/Random.h"

namespace platform {
namespace {

using namespace std::chrono_literals;

class ClockTest : public testing::Test {
protected:
    void Frame(Ticks length) {
        // The time has to move first, since BeginFrame is where the clock notices how much has
        // passed.
        time.Advance(length);
        clock.BeginFrame();
    }
    ManualTime time;
    Clock clock{time};
};

TEST_F(ClockTest, OwesOneStepForEveryFiftiethOfASecond) {
    Frame(100ms);
    EXPECT_EQ(clock.TakeFixedSteps(), 5);
    Frame(10ms);
    EXPECT_EQ(clock.TakeFixedSteps(), 0);
    // 10 ms are left over, half of a step of 20 ms.
    EXPECT_NEAR(clock.StepShare(), 0.5f, 1e-4f);
    Frame(10ms);
    EXPECT_EQ(clock.TakeFixedSteps(), 1);

    int steps = 0;
    for (int i = 0; i < 6000; ++i) {  // a minute and a half at odd frames: no step is lost or won
        Frame(i % 2 ? 13ms : 17ms);
        steps += clock.TakeFixedSteps();
    }
    // Frames of 17 and 13 ms average 15, so 6000 of them last 90 s, which is 4500 steps of 20 ms.
    EXPECT_EQ(steps, 4500);
}

TEST_F(ClockTest, StandsStillUntilTheLastHolderLetsGo) {
    clock.SetScale(0.5f);
    TimeHold menu;
    menu.Take();
    {
        TimeHold video;
        video.Take();
        menu.Release();
        EXPECT_EQ(clock.Scale(), 0);
    }
    // The second hold ended with its block, without a Release, and the scale set before the holds
    // is back.
    EXPECT_EQ(clock.Scale(), 0.5f);
}

TEST_F(ClockTest, ScaleMovesOnlyScaledTime) {
    clock.SetScale(0);
    Frame(100ms);
    EXPECT_EQ(clock.TakeFixedSteps(), 0);
    EXPECT_EQ(clock.Delta(), 0);
    EXPECT_EQ(clock.Time(), 0);
    EXPECT_FLOAT_EQ(clock.UnscaledDelta(), 0.1f);
    clock.SetScale(2);
    Frame(100ms);
    EXPECT_FLOAT_EQ(clock.Delta(), 0.2f);
    EXPECT_EQ(clock.TakeFixedSteps(), 10);
    clock.SetScale(-1);
    EXPECT_EQ(clock.Scale(), 0);
}

TEST_F(ClockTest, AStallMovesTheGameByAThirdOfASecondAtMost) {
    Frame(60s);
    EXPECT_FLOAT_EQ(clock.Delta(), 1.0f / 3);
    EXPECT_FLOAT_EQ(clock.UnscaledDelta(), 60);
    // A third of a second holds 16 whole steps of 20 ms, with 13 ms left over.
    EXPECT_EQ(clock.TakeFixedSteps(), 16);
}

TEST_F(ClockTest, LocalTimeFollowsTheOffset) {
    time.offset = 2h;
    Frame(1s);
    EXPECT_EQ(clock.Now().ticks - clock.UtcNow().ticks, 2h);
    EXPECT_EQ(clock.UtcNow().ticks, time.start.ticks + 1s);
}

TEST(RandomTest, KeepsItsRangesAndRepeatsASeed) {
    Random random(1), same(1);
    bool isLowest = false, isHighest = false;
    for (int i = 0; i < 1000; ++i) {
        auto drawn = random.Range(-2, 2);
        ASSERT_EQ(drawn, same.Range(-2, 2));
        ASSERT_TRUE(drawn >= -2 && drawn < 2);
        isLowest |= drawn == -2;
        isHighest |= drawn == 1;
        auto share = random.Range(5.0f, 6.0f);
        ASSERT_EQ(share, same.Range(5.0f, 6.0f));
        ASSERT_TRUE(share >= 5 && share <= 6);
    }
    EXPECT_TRUE(isLowest && isHighest);
    EXPECT_EQ(random.Range(3, 3), 3);
    // The width of this range is larger than an int can hold, so it must not be computed as one.
    auto widest = random.Range(std::numeric_limits<int>::min(), std::numeric_limits<int>::max());
    EXPECT_LT(widest, std::numeric_limits<int>::max());
}

TEST(RandomTest, AScriptGivesBothEndsOfAFloatButNotTheUpperOfAnInteger) {
    Random random(1);
    // Each draw takes the next number. A 1 gives the upper end of a float range, but 9 for the
    // integers from 0 to 10.
    random.Script({0, 1, 0, 1, 0.5});
    EXPECT_EQ(random.Range(0.1f, 0.3f), 0.1f);
    EXPECT_EQ(random.Range(0.1f, 0.3f), 0.3f);
    EXPECT_EQ(random.Range(0, 10), 0);
    EXPECT_EQ(random.Range(0, 10), 9);
    EXPECT_EQ(random.Unit(), 0.5f);
}

}  // namespace
}  // namespace platform
