#include "platform/canvas/ClipArea.h"
#include "platform/canvas/Rectangle.h"
#include "platform/canvas/TextBox.h"
#include "sdk/tester/DocumentBinding.h"
#include "sdk/util/UIElementExtensions.h"
#include "tests/sdk/tester/OverlayFixture.h"

using namespace Veltrane;
using namespace Veltrane::TesterGUI;
using testing::ElementsAre;
using Rows = ElementFactoryExtensions;

namespace {

/// One of each control, and what they told.
class EveryControl : public ITesterGUIFoldout {
public:
    static inline std::vector<std::string> heard;
    static inline std::shared_ptr<IElementFactory> factory;
    static inline std::shared_ptr<Button> button;
    static inline std::shared_ptr<Toggle> toggle;
    static inline std::shared_ptr<Slider> slider;
    static inline std::shared_ptr<DropDown> choice;
    static inline std::shared_ptr<TextField> field;

    std::string Name() const override { return "Every control"; }
    void FillContent(IElementFactory& given) override {
        factory = given.shared_from_this();
        auto hear = [](const std::string& text) { heard.push_back(text); };
        auto row = Rows::AddRow(given, "Row");
        button = Rows::AddButton(*row, "Press", [=] { hear("pressed"); });
        toggle = Rows::AddToggle(given, "Switch", false, [=](bool value) { hear(value ? "on" : "off"); });
        slider =
            Rows::AddSlider(given, "Size", 0, [=](float value) { hear(value > 0.4f ? "large" : "small"); });
        choice = Rows::AddDropdownField(given, "Colour", hear, {"red", "green", "blue"});
        field = Rows::AddTextField(given, "Name", "", hear);
    }
};

class ControlsTest : public OverlayFixture {
protected:
    ControlsTest() {
        TypeRegistry::Instance().Add<EveryControl, ITesterGUIFoldout>("Veltrane.TesterGUI.EveryControl");
        EveryControl::heard.clear();
        Storage::Current().SetString("TesterGuiPrefs_FoldoutPref", "Every control");
        // Small enough for all controls to fit on the screen.
        Storage::Current().SetString("TesterGuiPrefs_TESTERGUI_DPI", "300");
        Overlay().Show();
        Pass(3);
    }
    ~ControlsTest() override {
        Overlay().Hide();
        EveryControl::factory = nullptr;
        Core::Reset();
    }
    /// Presses the object. `across` is the position from its left edge (0) to its right edge (1).
    void Press(SceneObject& object, float across = 0.5f) {
        auto corners = Rectangle::Of(object).Corners();
        Vector2 at{corners[0].x + (corners[2].x - corners[0].x) * across, (corners[0].y + corners[2].y) / 2};
        Input::Current().PointerDown(at);
        Pass(1);
        Input::Current().PointerUp(at);
        Pass(3);
    }
    using Controls = EveryControl;
};

TEST_F(ControlsTest, AreWorkedWithAFinger) {
    ASSERT_TRUE(Controls::button->Body()) << "the section opened last opens by itself";
    Press(*Controls::button->Body());
    Press(*Controls::toggle->Body());
    Press(*Controls::toggle->Body());
    Press(*Controls::slider->Body(), 0.6f);
    EXPECT_THAT(Controls::heard, ElementsAre("pressed", "on", "off", "large"));
    EXPECT_NEAR(Controls::slider->Value(), 0.6f, 0.05f);
    auto number = Controls::slider->Body()->FindChild("Value")->Find<TextBox>();
    EXPECT_EQ(std::stof(number->Text()), Controls::slider->Value()) << "it reads back the same";

    Controls::heard.clear();
    Press(*Controls::choice->Body()->FindChild("Field"));
    auto list = World::Current().FindByName("Around choices");
    ASSERT_TRUE(list);
    Press(*list->Children()[0]->Children()[2]);
    EXPECT_EQ(Controls::choice->Value(), "blue");
    EXPECT_FALSE(World::Current().FindByName("Around choices"));

    Press(*Controls::field->Body()->FindChild("Field"));
    Input::Current().Type("Ida");
    Pass(2);
    EXPECT_EQ(Controls::field->Text(), "Ida");
    EXPECT_THAT(Controls::heard, ElementsAre("blue", "I", "Id", "Ida"));
    Input::Current().Tap(Key::Back);
    Pass(2);
    EXPECT_TRUE(Overlay().IsVisible()) << "the key ended the writing";
}

/// The slider for the overlay's scale changes its own size and place while it is dragged.
TEST_F(ControlsTest, TheScaleFollowsTheFinger) {
    auto track = World::Current().FindByName("ScreenScaleSlider")->FindChild("Track");
    auto corners = Rectangle::Of(*track).Corners();
    auto at = [&](float share) {
        return Vector2{corners[0].x + (corners[3].x - corners[0].x) * share, corners[0].y};
    };
    auto& input = Input::Current();
    input.PointerDown(at(0));
    Pass(2);
    for (auto share : {0.25f, 0.5f, 0.75f, 0.5f}) {
        input.PointerMove(at(share));
        Pass(2);
        EXPECT_NEAR(FloatParam(DocumentBinding::DPIKey).Value(), 60 + 240 * share, 0.5f);
    }
    input.PointerUp(at(0.5f));
    Pass(1);
}

TEST_F(ControlsTest, FramesKeepRoomAroundWhatIsInThem) {
    using Looks = Utility::UIElementExtensions;
    auto plain = Rows::AddLabel(*Controls::factory, "Rain");
    auto bubble = Looks::MakeElementBubble(Looks::AddLabel(Controls::factory->Content(), "Rain"));
    Pass(1);
    auto sizeOf = [](SceneObject* object) { return Rectangle::Of(*object).Size(); };
    auto lone = sizeOf(plain->Body()), framed = sizeOf(bubble->Body()),
         whole = sizeOf(bubble->Body()->Parent());
    EXPECT_EQ(framed, (Vector2{lone.x - 18, lone.y}));
    EXPECT_EQ(whole, (Vector2{lone.x, lone.y + 20}));
    EXPECT_TRUE(bubble->Body()->Parent()->Find<ClipArea>());
    bubble->SetFrame({});
    EXPECT_FALSE(bubble->Body()->Parent()->Find<ClipArea>());
    Controls::factory->Content()->Remove(*bubble);
    Pass(1);
    EXPECT_FALSE(World::Current().FindByName("Frame"));
}

TEST_F(ControlsTest, GreyOnesDoNothing) {
    Controls::button->SetEnabled(false);
    Controls::toggle->SetEnabled(false);
    Controls::slider->SetEnabled(false);
    Controls::button->Click();
    Pass(1);
    Press(*Controls::button->Body());
    Press(*Controls::toggle->Body());
    Press(*Controls::slider->Body(), 0.6f);
    EXPECT_THAT(Controls::heard, testing::IsEmpty());
}

TEST_F(ControlsTest, RepeatedCallsRestWhileTheSectionIsClosed) {
    auto calls = 0;
    Rows::ExecuteEvery(
        *Controls::factory,
        [&] {
            if (++calls == 3) throw std::runtime_error("not now");
        },
        100, true);
    Pass(50);
    EXPECT_EQ(calls, 10);
    Controls::factory->SetExpanded(false);
    Pass(50);
    EXPECT_EQ(calls, 10);
    Overlay().Hide();
    Pass(50);
    EXPECT_EQ(calls, 10);
}

TEST_F(ControlsTest, ACallThatReplacesAllLeavesTheNewOnesAlone) {
    auto& content = *Controls::factory->Content();
    auto calls = 0;
    content.EachFrame([&] {
        content.DisconnectAll();
        content.EachFrame([&] { return ++calls > 0; });
        return false;
    });
    Pass(3);
    EXPECT_GE(calls, 2);
}

}  // namespace
