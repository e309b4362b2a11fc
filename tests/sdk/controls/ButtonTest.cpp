#include "sdk/controls/Button.h"
#include "tests/sdk/controls/ControlsTest.h"

namespace Veltrane::UI {
namespace {

std::vector<std::string> calls;

/// A game's own subclass of Button.
class PlayButton : public Button {
public:
    static void Describe(TypeBuilder<PlayButton>& type) {
        type.Method("Configured", +[] { calls.emplace_back("configured"); });
    }

protected:
    void OnClick() override {
        calls.emplace_back("own");
        Button::OnClick();
    }
};

class ButtonTest : public ControlsTest {
protected:
    ButtonTest() {
        TypeRegistry::Instance().InAssembly("Test");
        AddComponent<PlayButton, Button>(TypeRegistry::Instance(), "Test.PlayButton");
        calls.clear();
        window.Show();
        Finish();
        window.Unfocus();
        button.trackingId = "play";
        Events::EventAction<> action;
        action.classType = "Test.PlayButton";
        action.classMethod = "Configured";
        action.parameterType = Events::ParameterType::Void;
        button.events.actions.push_back(action);
        button.events.Initialize();
        button.Click.Add([](Button&) { calls.emplace_back("listener"); });
        ui->ButtonClicked().Add([](const std::string& id) { calls.push_back("tracked " + id); });
    }

    FreeWindow& window = Make<FreeWindow>("Window");
    PlayButton& button = *Place("Play", {0, 0}, {300, 100}, &window.Owner()).Add<PlayButton>();
    const std::vector<std::string> wholePress{"configured", "own", "listener", "tracked play"};
};

TEST_F(ButtonTest, APressRunsConfiguredCallsThenListenersThenTheReport) {
    Tap(button.Owner());
    EXPECT_EQ(calls, wholePress);
    EXPECT_TRUE(window.IsFocused());

    calls.clear();
    button.trackingId = "";
    button.OnSubmit();
    EXPECT_EQ(calls, (std::vector<std::string>{"configured", "own", "listener"}));
}

TEST_F(ButtonTest, OneThatDoesNotReactOnlyFocusesItsWindow) {
    button.SetInteractable(false);
    Tap(button.Owner());
    EXPECT_TRUE(window.IsFocused());
    button.OnSubmit();
    EXPECT_TRUE(calls.empty());
}

TEST_F(ButtonTest, OnlyThePrimaryButtonPresses) {
    platform::PointerEvent event;
    event.button = platform::PointerButton::Secondary;
    button.OnPointerClick(event);
    EXPECT_TRUE(window.IsFocused());
    EXPECT_TRUE(calls.empty());
}

TEST_F(ButtonTest, ASubmitIsSeenForAsLongAsTheFadeTakes) {
    auto image = button.Find<Image>();
    button.OnSubmit();
    app.Advance(100ms);
    EXPECT_EQ(image->Tint(), button.pressed);
    app.Advance(300ms);
    EXPECT_EQ(image->Tint(), button.normal);
}

TEST_F(ButtonTest, ArrowKeysLeadToTheNearestThatReacts) {
    auto& off = *Place("Off", {300, 0}, {100, 100}, &window.Owner()).Add<Button>();
    off.SetInteractable(false);
    auto& right = *Place("Right", {600, 40}, {100, 100}, &window.Owner()).Add<Button>();
    auto& above = *Place("Above", {450, 400}, {100, 100}, &window.Owner()).Add<Button>();
    Tap(button.Owner());
    Strike(Key::Right);
    EXPECT_TRUE(right.IsSelected());
    Strike(Key::Up);
    EXPECT_TRUE(above.IsSelected());
    Strike(Key::Up);
    EXPECT_TRUE(above.IsSelected());
    button.Select();
    calls.clear();
    Strike(Key::Enter);
    EXPECT_EQ(calls, wholePress);
}

}  // namespace
}  // namespace Veltrane::UI
