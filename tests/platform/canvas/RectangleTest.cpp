/*
 * Checks how anchors, offsets and pivots turn into corners, sizes and object positions on a
 * canvas. The tests hang rectangles below one panel, then change the panel, the parent or the
 * object and read back what followed. Local positions count from the parent's pivot and anchored
 * positions from the anchors, so many expected numbers convert one into the other.
 */
#include "tests/platform/canvas/CanvasFixture.h"

namespace platform {
namespace {

class RectangleTest : public CanvasFixture {
protected:
    Rectangle& MakeBelow(SceneObject& parent, Vector2 lower, Vector2 upper) {
        auto& rectangle = Rectangle::Of(*World::Current().Create("Inner", &parent));
        rectangle.SetAnchors(lower, upper);
        return rectangle;
    }
    // Spans 100 to 500 across and 100 to 300 up. Its object stands in the middle at 300, 200, so
    // its lower left corner is at -200, -100 for the objects below it.
    Rectangle& panel = Make<Image>("Panel", root, {100, 100, 400, 200})->Place();
};

TEST_F(RectangleTest, CornersKeepTheirDistanceFromTheAnchors) {
    auto& stretched = MakeBelow(panel.Owner(), {0, 0}, {1, 1});
    stretched.SetOffsets({10, 20}, {-30, -40});
    auto& corner = MakeBelow(panel.Owner(), {1, 1}, {1, 1});
    corner.SetPivot({1, 1});
    corner.SetAnchoredPosition({-5, -5});
    corner.SetSize({50, 60});
    EXPECT_EQ(stretched.Corners()[0], (Vector3{110, 120, 0}));
    EXPECT_EQ(stretched.Size(), (Vector2{360, 140}));

    int told = 0;
    stretched.Resized.Add([&] { ++told; });
    // Both of its anchors are the same point, so the panel's growth moves it but leaves its 50 by
    // 60 alone.
    corner.Resized.Add([&] { ADD_FAILURE() << "its size is as before"; });
    // The panel now spans 0 to 600 and 50 to 350. The stretched one keeps its insets and is 600 -
    // 10 - 30 = 560 wide; the other stays 5 inside the corner at 600, 350.
    panel.SetSize({600, 300});  // its middle stays at 300, 200
    EXPECT_EQ(stretched.Corners()[0], (Vector3{10, 70, 0}));
    EXPECT_EQ(stretched.Size(), (Vector2{560, 240}));
    EXPECT_EQ(corner.Corners()[2], (Vector3{595, 345, 0}));
    EXPECT_EQ(told, 1);
}

TEST_F(RectangleTest, MovingTheObjectMovesTheAnchoredPosition) {
    auto& inner = MakeBelow(panel.Owner(), {0, 0}, {0, 0});
    inner.SetAnchoredPosition({10, 10});
    EXPECT_EQ(inner.Owner().LocalPosition(), (Vector3{-190, -90, 0}));

    inner.Owner().SetLocalPosition({0, 0, 7});
    EXPECT_EQ(inner.AnchoredPosition(), (Vector2{200, 100}));
    inner.SetAnchoredPosition({200, 110});
    EXPECT_EQ(inner.Owner().LocalPosition(), (Vector3{0, 10, 7}));

    inner.Owner().SetLocalEuler({0, 0, 30});
    EXPECT_EQ(inner.AnchoredPosition(), (Vector2{200, 110}));
}

TEST_F(RectangleTest, ANewParentKeepsTheAnchorsOrThePlace) {
    auto& wide = Make<Image>("Wide", root, {0, 0, 1000, 200})->Place();
    wide.Owner().SetPosition(panel.Owner().Position());  // so that local positions are the same in both
    auto& anchored = MakeBelow(panel.Owner(), {0, 0}, {0, 0});
    auto& held = MakeBelow(panel.Owner(), {0, 0}, {0, 0});
    auto place = held.Owner().Position();

    // False keeps the anchored position: the wide one begins at 300 - 500 = -200, and half the
    // default width of 100 puts the corner at -250. True keeps the place: 100 is 300 to the right
    // of -200.
    anchored.Owner().SetParent(&wide.Owner(), false);
    held.Owner().SetParent(&wide.Owner(), true);
    EXPECT_EQ(anchored.AnchoredPosition(), (Vector2{0, 0}));
    EXPECT_EQ(anchored.Corners()[0].x, -250);
    EXPECT_EQ(held.Owner().Position(), place);
    EXPECT_EQ(held.AnchoredPosition(), (Vector2{300, 0}));
}

TEST_F(RectangleTest, KnowsItsSizeBeforeItIsEverActive) {
    auto hidden = World::Current().CreateInactive("Hidden", &panel.Owner());
    auto& inner = MakeBelow(*hidden, {0, 0}, {1, 1});
    EXPECT_EQ(inner.Size(), (Vector2{100, 100})) << "below an object without a rectangle";
    Rectangle::Of(*hidden).FillParent();
    inner.SetOffsets({}, {});
    EXPECT_EQ(inner.Size(), (Vector2{400, 200}));
}

TEST_F(RectangleTest, FindsScreenPointsThroughTurnsAndScales) {
    panel.Owner().SetLocalEuler({0, 0, 90});
    panel.Owner().SetLocalScale({2, 2, 1});  // now 400 wide and 800 high around 300, 200
    // After the quarter turn, a point 100 above the middle lies on the panel's own x axis, and the
    // scale of 2 halves its distance to 50.
    auto point = panel.FromScreen({300, 300});
    ASSERT_TRUE(point);
    EXPECT_NEAR(point->x, 50, 1e-3);
    EXPECT_NEAR(point->y, 0, 1e-3);
    EXPECT_TRUE(panel.ContainsScreenPoint({490, 590}));
    EXPECT_FALSE(panel.ContainsScreenPoint({510, 300}));

    // A scale of 0 cannot be inverted, so even the middle has no point to give.
    panel.Owner().SetLocalScale({0, 1, 1});
    EXPECT_FALSE(panel.FromScreen({300, 200}));
}

TEST_F(RectangleTest, ACopyCanBeMovedBeforeItIsEverActive) {
    auto original = World::Current().CreateInactive("Original");
    Rectangle::Of(*original).SetAnchors({0, 0});
    Rectangle::Of(*original).SetAnchoredPosition({10, 10});
    auto copy = World::Current().Copy(*original, &panel.Owner());
    EXPECT_EQ(copy->LocalPosition(), (Vector3{-190, -90, 0}));
    // Activation has to take up this later move and not return to the copied 10, 10.
    copy->SetLocalPosition({0, 0, 0});
    copy->SetActive(true);
    EXPECT_EQ(Rectangle::Of(*copy).AnchoredPosition(), (Vector2{200, 100}));
}

TEST_F(RectangleTest, CopiesStandWhereTheyAreAnchored) {
    panel.SetAnchoredPosition({500, 300});
    auto copy = World::Current().Copy(panel.Owner(), root);
    EXPECT_EQ(Rectangle::Of(*copy).AnchoredPosition(), (Vector2{500, 300}));
    EXPECT_EQ(copy->Position(), panel.Owner().Position());
}

}  // namespace
}  // namespace platform
