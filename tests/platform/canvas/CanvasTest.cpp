/*
 * Checks how canvases turn a tree of objects into one list of quads, and which image a touch
 * finds. The tests build images with the fixture's helpers, change something, draw into the
 * fixture's list and read its vertices, batches or version. A plain image adds four vertices, so
 * the second quad starts at vertex 4, and a different red value for each image shows the order of
 * drawing. The list keeps the previous result until the next draw, so a check that reads it
 * directly needs a draw before it.
 */
#include "platform/canvas/ClipArea.h"
#include "platform/canvas/ElementGroup.h"
#include "platform/canvas/TextBox.h"
#include "tests/platform/canvas/CanvasFixture.h"

namespace platform {
namespace {

// Counts its paintings and leaves the work to Image, so that a test can tell a canvas that was
// painted again from one whose earlier result was reused.
class CountingImage : public Image {
public:
    void Paint(Brush& brush) override {
        ++painted;
        Image::Paint(brush);
    }
    int painted = 0;
};

class CanvasTest : public CanvasFixture {
protected:
    std::vector<float> Reds() {  // the red values of the quads, which tell them apart
        std::vector<float> reds;
        // The condition draws before each step, so the list is current from the first quad on.
        // Nothing changes between the steps, which keeps the index valid.
        for (size_t i = 0; i < Draw().vertices.size(); i += 4) reds.push_back(list.vertices[i].color.red);
        return reds;
    }
};

// Looks for a touch as soon as it is enabled, while the activation that enabled it is still
// running.
struct Looker : Component {
    static void Describe(TypeBuilder<Looker>&) {}
    void OnEnable() override { Canvases::Current().TouchedAt({1, 1}); }
};

TEST_F(CanvasTest, SomebodyMayLookWhileItsPartsWake) {
    // The window is inactive while it is filled, so SetActive wakes all its parts in one go and
    // Looker's lookup falls into the middle of that. The position given to the late object must
    // still become its anchored position.
    auto window = World::Current().CreateInactive("Window", root);
    window->Add<Looker>();
    auto late = World::Current().Create("Late", window);
    auto place = late->Add<Rectangle>();
    late->SetLocalPosition({5, 5, 0});  // which it takes over as it wakes
    window->SetActive(true);
    app.Advance(std::chrono::milliseconds(20));
    EXPECT_EQ(place->AnchoredPosition(), (Vector2{5, 5}));
}

TEST_F(CanvasTest, PaintsAgainOnlyTheCanvasThatChanged) {
    auto folder = World::Current().Create("Without a rectangle", root);
    auto image = Make<CountingImage>("Here", folder, {0, 0, 10, 10});
    auto other = Make<CountingImage>("There", &MakeCanvas("Other")->Owner(), {0, 0, 10, 10});
    // The first draw paints both images, so the counters can start from zero only after it.
    auto version = Draw().version;
    image->painted = other->painted = 0;

    // None of these calls changes what is drawn.
    image->SetColor(image->OwnColor());
    image->Place().SetAnchoredPosition(image->Place().AnchoredPosition());
    image->Owner().SetLocalScale({1, 1, 1});
    image->SetFillAmount(0.5f);  // no effect: the image's type is not Filled
    World::Current().Create("Elsewhere")->SetPosition({1, 2, 3});
    EXPECT_EQ(Draw().version, version);
    EXPECT_EQ(image->painted, 0);

    struct Change {
        const char* name;
        std::function<void()> make;
    };
    // The changes build on each other: each one is made to the scene that the ones before it left
    // behind.
    for (auto& change : {Change{"colour", [&] { image->SetColor({0, 0, 0, 1}); }},
                         Change{"place", [&] { image->Owner().SetLocalPosition({7, 7, 0}); }},
                         Change{"child", [&] { MakeImage("New", root, {0, 0, 5, 5}); }},
                         Change{"group", [&] { image->Owner().Add<ElementGroup>()->SetAlpha(0.5f); }}}) {
        SCOPED_TRACE(change.name);
        image->painted = 0;
        change.make();
        // The list has not been drawn since the change, so this is still the version from before
        // it.
        version = list.version;
        EXPECT_NE(Draw().version, version);
        // One painting is expected even where another object changed, as with the new child,
        // because the whole canvas is painted again.
        EXPECT_EQ(image->painted, 1);
    }
    // This counter was last reset before the loop, so the check covers all the changes together.
    EXPECT_EQ(other->painted, 0);
}

TEST_F(CanvasTest, DrawsInHierarchyOrderAndCanvasesByTheirOwn) {
    auto first = MakeImage("First", root, {0, 0, 10, 10}, {0.1f});
    MakeImage("Below first", &first->Owner(), {0, 0, 10, 10}, {0.2f});
    auto last = MakeImage("Last", root, {0, 0, 10, 10}, {0.3f});
    auto other = MakeCanvas("Other");
    MakeImage("On other", &other->Owner(), {0, 0, 10, 10}, {0.4f});
    EXPECT_EQ(Reds(), (std::vector{0.1f, 0.2f, 0.3f, 0.4f}));

    last->Owner().SetPlaceAmongSiblings(0);
    EXPECT_EQ(Reds(), (std::vector{0.3f, 0.1f, 0.2f, 0.4f}));
    canvas->SetOrder(1);
    EXPECT_EQ(Reds(), (std::vector{0.4f, 0.3f, 0.1f, 0.2f}));
    // The sequence stays the same for another reason: 0.3 now ends the other canvas, where before
    // it began this one.
    last->Owner().SetParent(&other->Owner());
    EXPECT_EQ(Reds(), (std::vector{0.4f, 0.3f, 0.1f, 0.2f}));
    // Disabling the component hides this image alone, and its child with 0.2 stays. Deactivating
    // the object, as below, takes the child away too.
    first->SetEnabled(false);
    EXPECT_EQ(Reds(), (std::vector{0.4f, 0.3f, 0.2f}));
    first->Owner().SetActive(false);
    EXPECT_EQ(Reds(), (std::vector{0.4f, 0.3f}));
    // The image with 0.3 was moved under this canvas and goes with it, so nothing is left to draw.
    other->Owner().DestroyNow();
    EXPECT_EQ(Reds(), std::vector<float>{});
}

TEST_F(CanvasTest, ACanvasInsideIsAPartUntilItSortsItself) {
    auto inner = World::Current().Create("Inner", root)->Add<Canvas>();
    MakeImage("Inside", &inner->Owner(), {0, 0, 10, 10}, {0.1f});
    MakeImage("After", root, {0, 0, 10, 10}, {0.2f});
    EXPECT_EQ(Reds(), (std::vector{0.1f, 0.2f}));

    // Without this flag the inner canvas is drawn at its place in the hierarchy. With it, its
    // order of 5 lifts it over the outer canvas, so 0.1 comes after 0.2.
    Author(*inner, "sortsItself", true);
    inner->SetOrder(5);
    EXPECT_EQ(Reds(), (std::vector{0.2f, 0.1f}));
    root->Add<ElementGroup>()->SetAlpha(0.5f);
    Draw();
    EXPECT_EQ(list.vertices[4].color.alpha, 0.5f) << "groups reach into it";

    // Disabling the outer canvas hides the inner one as well, although that sorts itself, and
    // enabling it restores the same order.
    canvas->SetEnabled(false);
    EXPECT_EQ(Reds(), std::vector<float>{});
    canvas->SetEnabled(true);
    EXPECT_EQ(Reds(), (std::vector{0.2f, 0.1f}));
}

TEST_F(CanvasTest, ScalesWithTheScreen) {
    struct Case {
        CanvasScaling scaling;
        Vector2 screen;
        float pixelsPerUnit;
    };
    using Mode = CanvasScaling::Mode;
    // With Match, 0 goes by the width (1000 / 500 = 2) and 1 by the height (500 / 500 = 1).
    // Halfway, the ratios 4 and 1 give 2, their geometric mean, where a plain average would give
    // 2.5. Contain takes the smaller ratio and Cover the larger.
    for (auto& each : {Case{{Mode::Fixed, 2, {}, 0}, {1000, 500}, 2},
                       Case{{Mode::Match, 1, {500, 500}, 0}, {1000, 500}, 2},
                       Case{{Mode::Match, 1, {500, 500}, 1}, {1000, 500}, 1},
                       Case{{Mode::Match, 1, {500, 250}, 0.5f}, {1000, 500}, 2},
                       Case{{Mode::Match, 1, {500, 500}, 0.5f}, {2000, 500}, 2},
                       Case{{Mode::Contain, 1, {500, 500}, 0}, {1000, 500}, 1},
                       Case{{Mode::Cover, 1, {500, 500}, 0}, {1000, 500}, 2}}) {
        canvas->SetScaling(each.scaling);
        Screen::Current().Resize(static_cast<int>(each.screen.x), static_cast<int>(each.screen.y));
        EXPECT_NEAR(canvas->PixelsPerUnit(), each.pixelsPerUnit, 1e-5);
        auto& rectangle = Rectangle::Of(*root);
        // The size is in canvas units: at 2 pixels a unit, a screen 1000 pixels wide is 500 units
        // wide.
        EXPECT_NEAR(rectangle.Size().x, each.screen.x / each.pixelsPerUnit, 1e-2);
        EXPECT_NEAR(rectangle.Corners()[0].x, 0, 1e-3);
        EXPECT_NEAR(rectangle.Corners()[2].y, each.screen.y, 1e-2) << "the world's units are pixels";
    }
}

TEST_F(CanvasTest, StaysOnTheScreenWhateverMovesAboveIt) {
    auto above = World::Current().Create("Above");
    root->SetParent(above);
    MakeImage("Image", root, {10, 20, 30, 40});
    above->SetPosition({100, 100, 0});
    above->SetLocalScale({2, 2, 2});
    Draw();
    EXPECT_EQ(Quad(0), (Rect{10, 20, 30, 40}));
}

TEST_F(CanvasTest, GroupsMultiplyAndClipAreasOverlap) {
    auto panel = MakeImage("Panel", root, {100, 100, 100, 100});
    auto inner = MakeImage("Inner", &panel->Owner(), {50, 50, 100, 100});
    panel->Owner().Add<ClipArea>();
    inner->Owner().Add<ClipArea>();
    auto outerGroup = panel->Owner().Add<ElementGroup>();
    auto innerGroup = inner->Owner().Add<ElementGroup>();
    outerGroup->SetAlpha(0.5f);
    innerGroup->SetAlpha(0.5f);
    Draw();
    EXPECT_EQ(list.vertices[4].color.alpha, 0.25f);
    // The panel spans 100 to 200 and the inner image 150 to 250 on both axes, so they share the 50
    // units from 150 on.
    EXPECT_EQ(list.batches[1].clip.area, (Rect{150, 150, 50, 50}));
    Author(*innerGroup, "ignoresGroupsAbove", true);
    EXPECT_EQ(Draw().vertices[4].color.alpha, 0.5f);
    // The panel vanishes with its group, but the inner image ignores that group and keeps its four
    // vertices.
    outerGroup->SetAlpha(0);
    EXPECT_EQ(Draw().vertices.size(), 4u);
}

TEST_F(CanvasTest, ClipsRoundByTheInnermostRadius) {
    auto map = MakeImage("Map", root, {100, 100, 100, 100});
    auto pin = MakeImage("Pin", &map->Owner(), {80, 0, 40, 40});
    Author(*map->Owner().Add<ClipArea>(), "radius", 70.0f);
    pin->Owner().Add<ClipArea>();
    Draw();
    // The pin's area, 180 to 220 by 100 to 140, is cut at the map's right edge, 200. The pin has
    // no radius of its own, so the rounding still follows the map's rectangle, with 70 limited to
    // half its side, 50.
    EXPECT_EQ(list.batches[1].clip, (CanvasClip{{180, 100, 20, 40}, {100, 100, 100, 100}, 50}));
}

TEST_F(CanvasTest, AKeysTintReachesWhatLiesOnIt) {
    auto key = MakeImage("Key", root, {0, 0, 100, 100});
    MakeImage("Icon", &key->Owner(), {0, 0, 10, 10}, {0.5f});
    key->SetTint({0.5f, 1, 1, 1});
    EXPECT_EQ(Reds(), (std::vector{0.5f, 0.5f}));
    // Graphic is named so that the field is looked up in that type and not in Image.
    Author<Graphic>(*key, "tintsInside", true);
    EXPECT_EQ(Reds(), (std::vector{0.5f, 0.25f}));
}

TEST_F(CanvasTest, TouchesReachTheTopmostThatFeelsThem) {
    auto back = MakeImage("Back", root, {0, 0, 100, 100});
    auto front = MakeImage("Front", root, {0, 0, 100, 100}, {0, 0, 0, 0});
    auto other = MakeCanvas("Other");
    auto above = MakeImage("Above", &other->Owner(), {50, 0, 100, 100});
    EXPECT_EQ(Canvases::Current().TouchedAt({10, 10}), front) << "though it is transparent";
    EXPECT_EQ(Canvases::Current().TouchedAt({60, 10}), above);
    EXPECT_EQ(Canvases::Current().TouchedAt({200, 10}), nullptr);

    // A canvas whose raycaster is off is passed over, so the touch falls through to the canvas
    // below.
    other->Find<Raycaster>()->SetEnabled(false);
    EXPECT_EQ(Canvases::Current().TouchedAt({60, 10}), front);
    front->SetFeelsTouches(false);
    EXPECT_EQ(Canvases::Current().TouchedAt({60, 10}), back);
    front->SetFeelsTouches(true);
    auto group = front->Owner().Add<ElementGroup>();
    group->SetBlocksTouches(false);
    EXPECT_EQ(Canvases::Current().TouchedAt({60, 10}), back);
    group->SetBlocksTouches(true);
    group->SetInteractable(false);
    EXPECT_EQ(Canvases::Current().TouchedAt({60, 10}), front) << "it reacts to nothing, yet covers";

    auto clip = Make<ClipArea>("Clip", root, {0, 0, 20, 20});
    // The clip area ends at 20, so the touch at 60 misses the front image and the one at 10 still
    // hits it.
    front->Owner().SetParent(&clip->Owner());
    EXPECT_EQ(Canvases::Current().TouchedAt({60, 10}), back);
    EXPECT_EQ(Canvases::Current().TouchedAt({10, 10}), front);
    canvas->SetEnabled(false);
    EXPECT_EQ(Canvases::Current().TouchedAt({10, 10}), nullptr);
}

TEST_F(CanvasTest, StaysWithItsApplication) {
    auto image = MakeImage("Image", root, {0, 0, 100, 100});
    ASSERT_EQ(Draw().vertices.size(), 4u);
    {
        TestApp later;
        DrawList fresh;
        Canvases::Current().Draw(fresh);
        EXPECT_TRUE(fresh.vertices.empty());
        EXPECT_FALSE(Canvases::Current().TouchedAt({10, 10}));
        // The image is switched off while another application is the current one. The change must
        // still reach the image's own canvas, as the draw after this block shows.
        image->SetEnabled(false);
    }
    EXPECT_TRUE(Draw().vertices.empty());
}

}  // namespace
}  // namespace platform
