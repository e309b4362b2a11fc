#include <gtest/gtest.h>
#include <limits>

#include "platform/animation/Curve.h"

using namespace platform;

TEST(CurveTest, GoesThroughItsKeysAsTheirTangentsSay) {
    Curve ease{{{0, 0, 0, 0}, {1, 1, 2, 2}}};
    EXPECT_FLOAT_EQ(ease.At(0), 0);
    EXPECT_FLOAT_EQ(ease.At(0.5f), 0.25f) << "the parabola that these tangents draw";
    EXPECT_FLOAT_EQ(ease.At(1), 1);

    Curve straight{{{0, 1, 0, -0.006f}, {100, 0.4f, -0.006f, 0}}};
    EXPECT_FLOAT_EQ(straight.At(50), 0.7f);

    auto infinite = std::numeric_limits<float>::infinity();
    Curve jump{{{0, 3, 0, infinite}, {1, 5, 0, 0}}};
    EXPECT_FLOAT_EQ(jump.At(0.99f), 3);
    EXPECT_FLOAT_EQ(jump.At(1), 5);
}

TEST(CurveTest, GoesOnOutsideItsKeysInTheWayAskedFor) {
    Curve curve{{{1, 0, 1, 1}, {3, 2, 1, 1}}};
    struct {
        CurveEnds ends;
        float atMinusHalf, atFourAndAHalf;
    } cases[] = {
        {CurveEnds::Clamp, 0, 2}, {CurveEnds::Loop, 0.5f, 1.5f}, {CurveEnds::BackAndForth, 1.5f, 0.5f}};
    for (auto& [ends, before, after] : cases) {
        curve.before = curve.after = ends;
        EXPECT_FLOAT_EQ(curve.At(-0.5f), before) << static_cast<int>(ends);
        EXPECT_FLOAT_EQ(curve.At(4.5f), after) << static_cast<int>(ends);
    }
    EXPECT_FLOAT_EQ(Curve().At(1), 0);
    EXPECT_FLOAT_EQ((Curve{{{2, 7, 0, 0}}, CurveEnds::Loop, CurveEnds::Loop}.At(5)), 7);
}
