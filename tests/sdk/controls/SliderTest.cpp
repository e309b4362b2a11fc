#include "sdk/controls/Slider.h"
#include "tests/sdk/controls/ControlsTest.h"

namespace Veltrane::UI {
namespace {

/// A slider 400 wide, with a fill and a handle 40 wide.
class SliderTest : public ControlsTest {
protected:
    SliderTest() {
        fill.SetOffsets({}, {});
        slider.SetFillRect(&fill);
        slider.SetHandleRect(&handle);
        handle.SetSizeBeyondAnchors({40, 0});
        slider.ValueChanged().Add([this](float value) { told.push_back(value); });
    }
    void Drag(SceneObject& from, Vector2 share, Vector2 way) {
        auto& input = platform::Input::Current();
        auto start = OnScreen(from, share);
        input.PointerDown(start);
        Frame();
        input.PointerMove(start + way);
        Frame();
        input.PointerUp(start + way);
        Frame();
    }

    SceneObject& object = Place("Slider", {0, 0}, {400, 60});
    platform::Rectangle& fill = platform::Rectangle::Of(Place("Fill", {0, 0}, {0, 0}, &object));
    platform::Rectangle& handle = platform::Rectangle::Of(Place("Handle", {0, 0}, {40, 60}, &object));
    Slider& slider = *object.Add<Slider>();
    std::vector<float> told;
};

TEST_F(SliderTest, ATouchBesideTheHandleJumpsThereAndOneOnItDoesNot) {
    Tap(object, {0.75f, 0.5f});
    EXPECT_NEAR(slider.Value(), 0.75f, 0.01f);
    EXPECT_NEAR(fill.UpperAnchor().x, 0.75f, 0.01f);
    auto before = slider.Value();
    Tap(handle.Owner(), {0.9f, 0.5f});
    EXPECT_EQ(slider.Value(), before);
    EXPECT_EQ(told.size(), 1u);
    Drag(handle.Owner(), {0.9f, 0.5f}, {-100, 0});
    EXPECT_NEAR(slider.Value(), 0.5f, 0.01f);
}

TEST_F(SliderTest, ArrowKeysAlongItChangeTheValue) {
    slider.Select();
    Strike(Key::Right);
    EXPECT_NEAR(slider.Value(), 0.1f, 1e-5f);
    slider.SetDirection(Slider::Direction::RightToLeft);
    Strike(Key::Right);
    EXPECT_NEAR(slider.Value(), 0, 1e-5f);
    slider.SetMaxValue(3);
    slider.SetWholeNumbers(true);
    Strike(Key::Left);
    EXPECT_EQ(slider.Value(), 1);
    auto& above = *Place("Above", {0, 300}, {100, 100}).Add<Slider>();
    Strike(Key::Up);
    EXPECT_TRUE(above.IsSelected());
}

TEST_F(SliderTest, RunsTheOtherWayOnAMirroredScreen) {
    Screen::Current().SetMirrored(true);
    Tap(object, {0.25f, 0.5f});
    EXPECT_NEAR(slider.Value(), 0.75f, 0.01f);
    slider.Select();
    Strike(Key::Right);
    EXPECT_NEAR(slider.Value(), 0.65f, 0.01f);
}

TEST_F(SliderTest, KeepsTheValueInItsRange) {
    slider.SetMaxValue(10);
    slider.SetWholeNumbers(true);
    slider.SetValue(2.5f);
    EXPECT_EQ(slider.Value(), 2);  // halves are rounded to the even neighbour
    slider.SetValue(3.5f);
    EXPECT_EQ(slider.Value(), 4);
    slider.SetMinValue(6);
    EXPECT_EQ(told, (std::vector<float>{2, 4, 6}));
    slider.SetValue(1);
    EXPECT_EQ(told.size(), 3u);
    slider.SetMaxValue(6);
    EXPECT_EQ(slider.NormalizedValue(), 0);
    slider.SetNormalizedValue(1);
    EXPECT_EQ(slider.Value(), 6);
}

TEST_F(SliderTest, TakesNoValueThatIsNoNumber) {
    slider.SetMinValue(-1);
    slider.SetValue(NAN);
    EXPECT_EQ(slider.Value(), -1);
    slider.SetMaxValue(INFINITY);
    slider.SetValue(INFINITY);
    EXPECT_GE(handle.LowerAnchor().x, 0);
    EXPECT_GE(fill.UpperAnchor().x, 0);
}

TEST_F(SliderTest, AFilledImageShowsTheValueItself) {
    auto image = fill.Find<Image>();
    *static_cast<Image::Kind*>(TypeOf<Image>().FindField("kind")->In(image)) = Image::Kind::Filled;
    slider.SetValue(0.25f);
    EXPECT_EQ(image->FillAmount(), 0.25f);
    EXPECT_EQ(fill.UpperAnchor(), (Vector2{1, 1}));

    told.clear();
    slider.OnAnimationApplied();
    EXPECT_TRUE(told.empty());
    image->SetFillAmount(0.9f);
    slider.OnAnimationApplied();
    EXPECT_EQ(told, std::vector<float>{0.25f});
}

TEST_F(SliderTest, TurnsWithItsLayout) {
    slider.SetValue(0.3f);
    slider.SetDirection(Slider::Direction::TopToBottom, true);
    EXPECT_EQ(platform::Rectangle::Of(object).Size(), (Vector2{60, 400}));
    EXPECT_EQ(handle.Size(), (Vector2{60, 40}));
    EXPECT_NEAR(handle.LowerAnchor().y, 0.7f, 1e-5f);
    EXPECT_NEAR(fill.LowerAnchor().y, 0.7f, 1e-5f);
}

}  // namespace
}  // namespace Veltrane::UI
