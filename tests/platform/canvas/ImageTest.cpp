/*
 * Checks the shape, texture coordinates and picture that an image draws. Simple layouts are
 * compared corner by corner, while partly filled ones are judged by the total area of their
 * triangles and by whether these cover chosen points, whatever way the shape was cut up. The
 * expected numbers come from a picture of 40 by 20 on a square of 100 whose lower left corner is
 * at (100, 100).
 */
#include "tests/platform/canvas/CanvasFixture.h"

namespace platform {
namespace {

class ImageTest : public CanvasFixture {
protected:
    /// The area that the triangles cover, and whether they cover the point.
    float Area() {
        float area = 0;
        // Triangles that overlap are counted twice, so an area that comes out right also speaks
        // against overlaps.
        ForEachTriangle([&](Vector2 a, Vector2 b, Vector2 c) { area += std::abs(Spread(a, b, c)) / 2; });
        return area;
    }
    bool Covers(Vector2 point) {
        bool covers = false;
        ForEachTriangle([&](Vector2 a, Vector2 b, Vector2 c) {
            // A triangle without area would give zeros for a point on its line and so seem to
            // cover it.
            if (Spread(a, b, c) == 0) return;
            auto ab = Spread(a, b, point), bc = Spread(b, c, point), ca = Spread(c, a, point);
            // The point is inside if it lies on the same side of all three edges. Both signs are
            // accepted because the triangles may turn either way, and a point on an edge counts as
            // covered.
            covers |= (ab >= 0 && bc >= 0 && ca >= 0) || (ab <= 0 && bc <= 0 && ca <= 0);
        });
        return covers;
    }

    std::shared_ptr<Picture> picture = std::make_shared<Picture>(40, 20);
    Image* image = MakeImage("Image", root, {100, 100, 100, 100});

private:
    // Twice the signed area of the triangle, positive if its corners run counterclockwise: (0, 0),
    // (1, 0), (0, 1) gives 1.
    static float Spread(Vector2 a, Vector2 b, Vector2 c) {
        return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
    }
    template <class Visit>
    void ForEachTriangle(Visit visit) {
        Draw();
        for (size_t i = 0; i < list.indices.size(); i += 3) {
            visit(list.vertices[list.indices[i]].position, list.vertices[list.indices[i + 1]].position,
                  list.vertices[list.indices[i + 2]].position);
        }
    }
};

TEST_F(ImageTest, ShowsThePictureUprightAndInItsShape) {
    image->SetPicture(picture);
    Draw();
    EXPECT_EQ(list.batches[0].picture, picture);
    EXPECT_EQ(list.vertices[0].position, (Vector2{100, 100}));
    EXPECT_EQ(list.vertices[0].texture, (Vector2{0, 1})) << "its lowest row";
    Author(*image, "fit", Image::Fit::Inside);
    Draw();
    // The picture is twice as wide as high, so at a width of 100 it is 50 high, with 25 left free
    // below and above.
    EXPECT_EQ(Quad(0), (Rect{100, 125, 100, 50}));
    Author(*image, "fit", Image::Fit::Cover);
    Draw();
    EXPECT_EQ(Quad(0), (Rect{100, 100, 100, 100}));
    // At a height of 100 the picture would be 200 wide. Only its middle half fits, from 0.25 to
    // 0.75 of its width.
    EXPECT_EQ(list.vertices[0].texture, (Vector2{0.25f, 1}));
    EXPECT_EQ(list.vertices[2].texture, (Vector2{0.75f, 0}));
}

TEST_F(ImageTest, AnArrowPointsTheOtherWayWhereAllIsMirrored) {
    image->SetPicture(picture);
    Author(*image, "showsWay", true);
    // The value is both the switch and the expected result: mirrored, the lower left corner shows
    // the picture's right edge, 1.
    for (float lowerLeft : {0.0f, 1.0f}) {
        Screen::Current().SetMirrored(lowerLeft == 1);
        Draw();
        EXPECT_EQ(list.vertices[0].texture, (Vector2{lowerLeft, 1}));
    }
}

TEST_F(ImageTest, AStandInIsShownInEveryKind) {
    auto standIn = std::make_shared<Picture>(1, 1);
    image->SetPicture(picture);
    image->SetStandIn(standIn);
    image->SetFillAmount(0.5f);
    for (auto kind : {Image::Kind::Plain, Image::Kind::Sliced, Image::Kind::Filled}) {
        Author(*image, "kind", kind);
        for (auto way : {Image::FillWay::Vertical, Image::FillWay::Radial}) {
            Author(*image, "fillWay", way);
            Draw();
            EXPECT_EQ(list.batches[0].picture, standIn);
        }
    }
}

TEST_F(ImageTest, SlicedKeepsItsCornersAndPressesThemWithoutRoom) {
    picture->border = {10, 5, 10, 5};
    image->SetPicture(picture);
    Author(*image, "kind", Image::Kind::Sliced);
    Draw();
    ASSERT_EQ(list.vertices.size(), 9u * 4);
    EXPECT_EQ(Quad(0), (Rect{100, 100, 10, 5}));
    // The upper right corner of the first quad lies where the borders end: 10 / 40 = 0.25 from the
    // left and 5 / 20 from the bottom, which is 0.75 counted from the top.
    EXPECT_EQ(list.vertices[2].texture, (Vector2{0.25f, 0.75f}));
    EXPECT_EQ(Quad(4), (Rect{110, 105, 80, 90}));
    EXPECT_EQ(Quad(8), (Rect{190, 195, 10, 5}));

    // The side borders need 20 but get 10, so the corners shrink to half in both directions, 5 by
    // 2.5. The middle column has no width and is left out, which leaves 2 columns of 3 rows.
    image->Place().SetSize({10, 100});
    Draw();
    ASSERT_EQ(list.vertices.size(), 6u * 4) << "nothing is left between the corners";
    EXPECT_EQ(Quad(0), (Rect{145, 100, 5, 2.5f}));
}

TEST_F(ImageTest, FillsFromTheSideItIsTold) {
    using Way = Image::FillWay;
    using Side = Image::Side;
    struct Case {
        Way way;
        Side origin;
        bool clockwise;
        float amount;
        Vector2 inside, outside;  ///< as shares of the image
    };
    Author(*image, "kind", Image::Kind::Filled);
    // Each pair of points lies close to an edge of the filled part, one on either side. Clockwise
    // from the bottom, 0.875 passes left, top and right and leaves out the last eighth, where
    // (0.55, 0.05) lies.
    for (auto& each : {Case{Way::Horizontal, Side::Left, true, 0.3f, {0.29f, 0.9f}, {0.31f, 0.1f}},
                       Case{Way::Horizontal, Side::Right, true, 0.3f, {0.71f, 0.9f}, {0.69f, 0.1f}},
                       Case{Way::Vertical, Side::Bottom, true, 0.3f, {0.9f, 0.29f}, {0.1f, 0.31f}},
                       Case{Way::Vertical, Side::Top, true, 0.3f, {0.9f, 0.71f}, {0.1f, 0.69f}},
                       Case{Way::Radial, Side::Top, true, 0.25f, {0.55f, 0.95f}, {0.45f, 0.95f}},
                       Case{Way::Radial, Side::Top, false, 0.25f, {0.45f, 0.95f}, {0.55f, 0.95f}},
                       Case{Way::Radial, Side::Right, true, 0.5f, {0.05f, 0.45f}, {0.5f, 0.55f}},
                       Case{Way::Radial, Side::Bottom, true, 0.875f, {0.95f, 0.45f}, {0.55f, 0.05f}},
                       Case{Way::Radial, Side::Left, true, 0.125f, {0.1f, 0.8f}, {0.2f, 0.95f}}}) {
        SCOPED_TRACE(testing::Message()
                     << int(each.way) << " from " << int(each.origin) << ": " << each.amount);
        Author(*image, "fillWay", each.way);
        Author(*image, "fillOrigin", each.origin);
        Author(*image, "isClockwise", each.clockwise);
        image->SetFillAmount(each.amount);
        auto place = [](Vector2 share) { return Vector2{100 + share.x * 100, 100 + share.y * 100}; };
        EXPECT_TRUE(Covers(place(each.inside)));
        EXPECT_FALSE(Covers(place(each.outside)));
        // This holds for the radial cases because they use multiples of an eighth, and the axes
        // and diagonals cut a square into eight equal parts.
        EXPECT_NEAR(Area(), each.amount * 100 * 100, 1);
    }
    // Amounts beyond the range act like its ends: 2 fills the whole image and -1 draws nothing.
    image->SetFillAmount(2);
    EXPECT_NEAR(Area(), 100 * 100, 1);
    image->SetFillAmount(-1);
    EXPECT_TRUE(Draw().vertices.empty());
}

}  // namespace
}  // namespace platform
