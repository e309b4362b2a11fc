#include "sdk/controls/InputField.h"
#include "sdk/effects/Effect.h"
#include "sdk/events/Event.h"
#include "sdk/localization/RegisterTypes.h"
#include "sdk/ui/PredefinedWindows.h"
#include "tests/sdk/controls/ControlsTest.h"

namespace Veltrane::UI {
namespace {

using Kind = InputField::ContentType;

class InputFieldTest : public ControlsTest {
protected:
    InputFieldTest() {
        Localization::RegisterLocalizationTypes(TypeRegistry::Instance());
        Font::SetDefault(Font::MakeTestFont());
        platform::Rectangle::Of(label.Owner()).SetSize({400, 60});
        field.SetTextComponent(&label);
        field.ValueChanged().Add([this](const std::string& text) { ended.push_back(text); });
    }
    ~InputFieldTest() override {
        object.DestroyNow();  // ends the last edit while the members that record it still exist
        Font::SetDefault(nullptr);
    }

    void Begin() {
        field.ActivateInputField();
        Frame();
    }
    void Type(const std::string& text) {
        platform::Input::Current().Type(text);
        Frame();
    }
    void StrikeWith(Key held, Key key) {
        auto& input = platform::Input::Current();
        input.Press(held);
        input.Tap(key);
        Frame();
        input.Release(held);
        Frame();
    }
    /// The field's text after `text` was typed into an empty field of this kind.
    std::string Typed(Kind kind, const std::string& text) {
        field.SetContentType(kind);
        field.SetText("");
        Begin();
        Type(text);
        Strike(Key::Enter);
        return field.Text();
    }
    using Texts = std::vector<std::string>;

    SceneObject& object = Place("Field", {0, 0}, {400, 60});
    Label& label = *World::Current().Create("Text", &object)->Add<Label>();
    InputField& field = *object.Add<InputField>();
    Texts ended;
};

TEST_F(InputFieldTest, IsEditedBetweenItsSelectionAndEnter) {
    auto& writing = platform::Input::Current().writing;
    EXPECT_FALSE(writing.Any());
    Tap(object);
    EXPECT_TRUE(field.IsFocused());
    EXPECT_TRUE(writing.Any());
    Type("ab  c ");
    Strike(Key::Left);
    Strike(Key::Left);
    Strike(Key::Backspace);
    Strike(Key::Delete);
    EXPECT_EQ(field.Text(), "ab  ");  // without the last "c" and the blank before it
    EXPECT_EQ(label.Text(), "ab  ");  // every blank of it
    EXPECT_TRUE(ended.empty());
    platform::Input::Current().Press(Key::Enter, true);  // held since before the edit
    Frame();
    EXPECT_TRUE(field.IsFocused());
    Strike(Key::Enter);
    EXPECT_FALSE(field.IsFocused());
    EXPECT_FALSE(writing.Any());
    EXPECT_EQ(ended, Texts{"ab  "});
}

TEST_F(InputFieldTest, EscapeBringsTheOldTextBackAndGoesNoFurther) {
    auto& window = Make<ModalWindow>("Window");
    window.Show();
    Finish();
    field.SetText("old");
    Begin();
    Type("new");  // everything was selected
    EXPECT_EQ(field.Text(), "new");
    Strike(Key::Back);
    EXPECT_EQ(ended, Texts{"old"});
    EXPECT_TRUE(field.WasCanceled());
    Finish();
    EXPECT_TRUE(window.IsVisible());
    Strike(Key::Back);
    Finish();
    EXPECT_FALSE(window.IsVisible());
}

TEST_F(InputFieldTest, ShowsItsBeginningAfterAnEditWhateverListenersThrow) {
    field.ValueChanged().Add([](const std::string&) { throw std::runtime_error("listener"); });
    Begin();
    Type("a" + std::string(100, 'b'));
    EXPECT_EQ(label.Text()[0], 'b');
    Strike(Key::Enter);
    EXPECT_EQ(label.Text()[0], 'a');
}

TEST_F(InputFieldTest, TakesOnlyWhatItsKindAllows) {
    struct Case {
        Kind kind;
        const char *typed, *accepted;
    };
    for (auto& [kind, typed, accepted] : std::initializer_list<Case>{
             {Kind::Standard, "a1 ,\n\tb", "a1 ,b"},
             {Kind::IntegerNumber, "-1-2.3x", "-123"},
             {Kind::DecimalNumber, "1.2.3-", "1.23"},
             {Kind::Alphanumeric, "a-B_ 9é", "aB9"},
             {Kind::Name, "ann mCCOY  o'nEIL d'", "Ann Mccoy O'neil D"},
             {Kind::EmailAddress, "a..b@@c.d e`", "a.b@c.de`"},
             {Kind::Pin, "12a3", "123"},
         }) {
        EXPECT_EQ(Typed(kind, typed), accepted);
    }
    field.SetContentType(Kind::IntegerNumber);
    field.SetText("-5");
    Begin();
    Strike(Key::Home);
    Type("7");  // a digit can't be typed before the minus sign
    EXPECT_EQ(field.Text(), "-5");
    StrikeWith(Key::Control, Key::A);
    Type("7");
    EXPECT_EQ(field.Text(), "7");
}

TEST_F(InputFieldTest, KindsAndTheirPartsGoTogether) {
    field.SetLineType(InputField::LineType::MultiLineNewline);
    EXPECT_EQ(field.ContentKind(), Kind::Standard);
    field.SetContentType(Kind::Password);
    EXPECT_EQ(field.LineKind(), InputField::LineType::SingleLine);
    field.SetLineType(InputField::LineType::MultiLineSubmit);
    EXPECT_EQ(field.ContentKind(), Kind::Custom);
    EXPECT_EQ(field.InputKind(), InputField::InputType::Password);
}

TEST_F(InputFieldTest, ConfiguredEventsSetPropertiesOfFieldsEffectsAndWindows) {
    auto effect = object.Add<Effects::Effect>();
    auto& loading = Make<LoadingWindow>("Loading");
    field.SetText("four");
    Events::Event<> event;
    auto set = [&](Component& target, const char* method, Events::ParameterType kind) {
        auto& action = event.actions.emplace_back();
        action.classType = RuntimeTypeOf(target).FullName();
        action.classMethod = method;
        action.parameterType = kind;
        action.actionComponent = &target;
        action.parameters.intParameter = 3;
        action.parameters.floatParameter = 0.5f;
        action.parameters.boolParameter = true;
    };
    set(field, "SetCaretPosition", Events::ParameterType::Int);
    event.actions.back().parameters.intParameter = 1;
    set(field, "SetSelectionAnchorPosition", Events::ParameterType::Int);
    set(field, "SetShouldHideMobileInput", Events::ParameterType::Bool);
    set(*effect, "SetDurationTime", Events::ParameterType::Float);
    set(loading, "SetLoadingProgress", Events::ParameterType::Float);
    event.Initialize();
    event.Execute();
    EXPECT_EQ(field.CaretPosition(), 1);
    EXPECT_EQ(field.SelectionAnchorPosition(), 3);
    // A phone opens its own keyboard.
    ScreenKeyboard::Open = [](const ScreenKeyboard::Options&) { return nullptr; };
    EXPECT_TRUE(field.ShouldHideMobileInput());
    ScreenKeyboard::Open = nullptr;
    EXPECT_EQ(effect->DurationTime(), 0.5f);
    EXPECT_EQ(loading.LoadingProgress(), 0.5f);
}

TEST_F(InputFieldTest, APasswordIsNeitherShownNorCopied) {
    field.SetContentType(Kind::Password);
    field.SetText("secret");
    EXPECT_EQ(label.Text(), "******");
    Begin();
    StrikeWith(Key::Control, Key::C);
    EXPECT_EQ(platform::Input::Current().ClipboardText(), "");
}

TEST_F(InputFieldTest, CutsAndPastesWords) {
    field.SetText("one two.three");
    Begin();
    Strike(Key::End);
    StrikeWith(Key::Control, Key::Left);
    EXPECT_EQ(field.CaretPosition(), 8);
    StrikeWith(Key::Shift, Key::End);
    StrikeWith(Key::Control, Key::X);
    EXPECT_EQ(field.Text(), "one two.");
    platform::Input::Current().SetClipboardText("a\r\n\tb");
    field.SetLineType(InputField::LineType::MultiLineNewline);
    StrikeWith(Key::Control, Key::V);
    EXPECT_EQ(field.Text(), "one two.ab");
}

/// Long texts would take seconds if the text were built anew for each pasted character.
TEST_F(InputFieldTest, APastedTextIsMadeOnce) {
    field.SetText("old");
    Texts made;
    field.Typed.Add([&](const std::string& text) { made.push_back(text); });
    Begin();
    platform::Input::Current().SetClipboardText("new");
    StrikeWith(Key::Control, Key::V);
    EXPECT_EQ(made, Texts{"new"});
}

TEST_F(InputFieldTest, TheLimitHoldsForWhatIsTyped) {
    field.SetCharacterLimit(3);
    Begin();
    Type("abcd");
    EXPECT_EQ(field.Text(), "abc");
    field.SetText("abcdef");
    EXPECT_EQ(field.Text(), "abcdef");
    Strike(Key::End);
    StrikeWith(Key::Shift, Key::Home);
    field.SetText("x");  // both ends of the selection move to within the shorter text
    EXPECT_EQ(field.SelectionAnchorPosition(), 1);
    EXPECT_EQ(field.SelectionFocusPosition(), 0);
}

TEST_F(InputFieldTest, NoCaretSplitsACharacter) {
    field.SetText("a\U0001F600b");
    Begin();
    Strike(Key::Home);
    Strike(Key::Right);
    Strike(Key::Right);
    EXPECT_EQ(field.CaretPosition(), 3);
    field.SetCaretPosition(2);
    EXPECT_EQ(field.CaretPosition(), 1);
    Strike(Key::Delete);
    EXPECT_EQ(field.Text(), "ab");
}

TEST_F(InputFieldTest, TheCaretGoesWhereTheTouchIs) {
    field.SetText("a  bcd");
    auto place = [this](size_t letter) {
        return label.Place().Corners()[0].x + label.Layout().letters[letter].x - label.Place().Area().x;
    };
    auto y = OnScreen(object).y;
    auto& input = platform::Input::Current();
    for (auto isMirrored : {false, true}) {
        SCOPED_TRACE(isMirrored ? "in a language that is written from right to left" : "");
        Screen::Current().SetMirrored(isMirrored);
        Begin();
        input.PointerDown({place(4) + 1, y});
        Frame();
        EXPECT_EQ(field.CaretPosition(), 4);
        input.PointerMove({place(1) + 1, y});
        Frame();
        input.PointerUp({place(1) + 1, y});
        Frame();
        EXPECT_EQ(field.SelectionAnchorPosition(), 4);
        EXPECT_EQ(field.SelectionFocusPosition(), 1);
        field.DeactivateInputField();
    }
}

TEST_F(InputFieldTest, KeysBehindTheEndOfTheEditAreNotTyped) {
    field.ValueChanged().Add([this](const std::string&) { field.SetText("told"); });
    field.m_OnValidateInput = [this](const std::string&, int, char16_t added) {
        if (added == '!') field.DeactivateInputField();
        return added == '!' ? u'\0' : added;
    };
    Begin();
    auto& input = platform::Input::Current();
    input.Type("a");
    input.Type("!");
    input.Type("b");
    Frame();
    EXPECT_EQ(field.Text(), "told");
}

TEST_F(InputFieldTest, IsNotEditedOnceTheEndOfAnotherEditHasHiddenIt) {
    auto& next = Place("Next", {0, 100}, {400, 60});
    auto& other = *next.Add<InputField>();
    other.SetTextComponent(World::Current().Create("Text", &next)->Add<Label>());
    field.ValueChanged().Add([&](const std::string&) { next.SetActive(false); });
    Begin();
    other.ActivateInputField();
    Frame();
    EXPECT_FALSE(field.IsFocused());
    EXPECT_FALSE(other.IsFocused());
}

TEST_F(InputFieldTest, MayLoseItsLabelInAnEdit) {
    Begin();
    Type("abc");
    field.SetTextComponent(nullptr);
    Finish();
    Type("d");
    field.SetTextComponent(&label);
    Begin();
    label.Owner().DestroyNow();
    Finish();
    Strike(Key::Enter);
    EXPECT_FALSE(field.IsFocused());
}

TEST_F(InputFieldTest, LinesAreReachedByTheArrows) {
    field.SetLineType(InputField::LineType::MultiLineNewline);
    Begin();
    Type("first");
    Strike(Key::Enter);
    Type("second");
    EXPECT_EQ(field.Text(), "first\nsecond");
    Strike(Key::Up);
    EXPECT_EQ(field.CaretPosition(), 5);
    Strike(Key::Home);
    Strike(Key::Down);
    EXPECT_EQ(field.CaretPosition(), 6);
}

TEST(TypedTextTest, CaretsFollowLettersThatRunToTheLeft) {
    TypedText text;
    TypedText::Settings settings{Font::MakeTestFont(), 10,   FontStyle::Normal, TextAlign::Left,
                                 {0, 0, 1000, 20},     false};
    text.Layout(u"ab אבג", settings, 0);
    auto& letters = text.Lines().front().letters;
    auto after = [&](size_t letter) { return letters[letter].x + letters[letter].advance; };
    EXPECT_EQ(text.CaretAt(0), 0);
    EXPECT_EQ(text.CaretAt(3), after(5));  // the first Hebrew letter is the rightmost
    EXPECT_EQ(text.CaretAt(5), after(3));
    EXPECT_EQ(text.CaretAt(6), letters[3].x);
    EXPECT_EQ(text.PositionNear(0, after(3)), 5);
}

TEST(TypedTextTest, ShowsThePartAroundTheCaret) {
    TypedText text;
    auto font = Font::MakeTestFont();
    auto width = font->WidthOf("0123", 10) + 0.1f;
    TypedText::Settings settings{font, 10, FontStyle::Normal, TextAlign::Left, {0, 0, width, 20}, false};
    auto shown = [&](int caret) {
        text.Layout(u"0123456789", settings, caret);
        return text.Lines().front().visual;
    };
    EXPECT_EQ(shown(0), "0123");
    EXPECT_EQ(shown(6), "2345");
    EXPECT_EQ(shown(3), "2345");  // the text scrolls only when the caret would leave the field
    EXPECT_EQ(shown(10), "6789");
    EXPECT_EQ(shown(1), "1234");
}

/// A fake phone keyboard that the test controls.
struct FakeKeyboard : ScreenKeyboard {
    struct State {
        std::string text;
        bool isActive = true, isDone = false, wasCanceled = false;
    };
    explicit FakeKeyboard(State& state) : state(state) {}
    std::string Text() const override { return state.text; }
    void SetText(const std::string& text) override { state.text = text; }
    bool IsActive() const override { return state.isActive; }
    void SetActive(bool isActive) override { state.isActive = isActive; }
    bool IsDone() const override { return state.isDone; }
    bool WasCanceled() const override { return state.wasCanceled; }
    State& state;
};

TEST_F(InputFieldTest, FollowsTheKeyboardOfAPhone) {
    FakeKeyboard::State keyboard;
    ScreenKeyboard::Open = [&](const ScreenKeyboard::Options& options) {
        keyboard = {options.text};
        return std::make_unique<FakeKeyboard>(keyboard);
    };
    field.SetContentType(Kind::IntegerNumber);
    field.SetCharacterLimit(3);
    Begin();
    Frame();
    keyboard.text = "1a2345";
    Frame();
    EXPECT_EQ(keyboard.text, "123");
    EXPECT_EQ(field.Text(), "123");
    keyboard.isDone = true;
    Frame();
    EXPECT_EQ(ended, Texts{"123"});
    Begin();
    Frame();
    keyboard.text = "9";
    Frame();
    keyboard.isActive = false;
    keyboard.wasCanceled = true;
    Frame();
    EXPECT_EQ(ended, (Texts{"123", "123"}));
    ScreenKeyboard::Open = nullptr;
}

TEST_F(InputFieldTest, ShowsWhatIsBeingComposedWhereItWillStand) {
    auto compose = [&](const char* text) {
        platform::Input::Current().Compose(text);
        Frame();
    };
    field.SetText("abcd");
    Begin();
    field.SetSelectionAnchorPosition(1);
    field.SetSelectionFocusPosition(3);
    compose("xyz");
    field.SetCaretPosition(0);  // ignored while a composition is in progress
    EXPECT_EQ(field.CaretPosition(), 4);
    EXPECT_EQ(label.Text(), "axyzd");
    EXPECT_EQ(field.Text(), "abcd");
    compose("");  // the composition is cancelled
    EXPECT_EQ(label.Text(), "abcd");

    compose("xyz");
    platform::Input::Current().Compose("");
    Type("Q");
    EXPECT_EQ(label.Text(), "aQd");
    compose("xyz");
    field.DeactivateInputField();
    EXPECT_EQ(label.Text(), "aQd");
}

}  // namespace
}  // namespace Veltrane::UI
