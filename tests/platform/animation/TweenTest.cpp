#include <gtest/gtest.h>

#include "platform/animation/Tween.h"
#include "tests/support/TestApp.h"

using namespace platform;
using namespace std::chrono_literals;

TEST(TweenTest, RepeatsBackAndForth) {
    Tween tween{
        .from = 0, .to = 10, .seconds = 2, .ease = Ease::Linear, .repeats = 3, .isBackAndForth = true};
    std::pair<float, float> cases[] = {{0, 0}, {1, 5}, {2, 10}, {3, 5}, {4, 0}, {5, 5}, {6, 10}, {9, 10}};
    for (auto [time, value] : cases) EXPECT_FLOAT_EQ(tween.At(time), value) << time;
    EXPECT_FALSE(tween.IsOver(5.9f));
    EXPECT_TRUE(tween.IsOver(6));
    EXPECT_FLOAT_EQ((Tween{.to = 3, .seconds = 0}.At(0)), 3);
}

TEST(TweenTest, EveryEaseLeadsFromStartToEnd) {
    for (auto ease : {Ease::Linear, Ease::In, Ease::Out, Ease::InOut, Ease::BackIn, Ease::BackOut}) {
        EXPECT_NEAR(Eased(ease, 0), 0, 1e-6f);
        EXPECT_NEAR(Eased(ease, 1), 1, 1e-6f);
    }
    EXPECT_LT(Eased(Ease::BackIn, 0.3f), 0);
    EXPECT_GT(Eased(Ease::BackOut, 0.7f), 1);
}

TEST(TweenTest, RunsOnAComponentUntilItsExactEnd) {
    class Bar : public Component {};
    TestApp app;
    auto bar = World::Current().Create("Bar")->Add<Bar>();
    std::vector<float> shown;
    int ends = 0;
    bar->StartRoutine(RunTween(
        {.to = 1, .seconds = 0.05f, .ease = Ease::Linear}, [&](float value) { shown.push_back(value); },
        [&] { ++ends; }));
    EXPECT_EQ(shown.size(), 1u);
    app.Advance(1s);
    ASSERT_EQ(shown.size(), 4u);
    EXPECT_FLOAT_EQ(shown[1], 0.4f);
    EXPECT_EQ(shown.back(), 1);
    EXPECT_EQ(ends, 1);
}
