#include "platform/canvas/Button.h"
#include "sdk/controls/Button.h"
#include "sdk/controls/InputField.h"
#include "sdk/controls/Slider.h"
#include "sdk/controls/ToggleGroup.h"
#include "sdk/localization/RegisterTypes.h"
#include "sdk/ui/KeyChoice.h"
#include "sdk/ui/MainKey.h"
#include "tests/sdk/controls/ControlsTest.h"

namespace Veltrane::UI {
namespace {

/// What a player expects of the window below: which control is marked, and what the keys have done.
struct Expected {
    std::string marked;  ///< empty before the first key
    bool isMarkSeen = false;
    bool isTyping = false;
    int volume = 5;  ///< tenths
    bool isLoud = false;
    std::string speed = "Slow";
    int oks = 0, closes = 0;

    void Choose(const std::string& control) {
        marked = control;
        isTyping = control == "Name";
    }
    void Strike(Key key);
    void ClickOk();
};

//     Volume ──────●───   Sound
//     Slow     Brisk      Fast
//     Name ────────────────────
//     Ok                  Close
void Expected::Strike(Key key) {
    if (isTyping) {
        if (key == Key::Enter) isTyping = false;
        return;
    }
    if (!std::exchange(isMarkSeen, true)) return Choose(marked.empty() ? "Volume" : marked);
    if (key == Key::Enter) {
        if (marked == "Sound") isLoud = !isLoud;
        if (marked == "Slow" || marked == "Brisk" || marked == "Fast") speed = marked;
        if (marked == "Name") isTyping = true;
        if (marked == "Ok") ++oks;
        if (marked == "Close") ++closes;
        return;
    }
    struct Ways {
        const char *left, *right, *up, *down;
    };
    static const std::map<std::string, Ways> ways{
        {"Volume", {"", "", "", "Slow"}},          {"Sound", {"", "", "", "Fast"}},
        {"Slow", {"", "Brisk", "Volume", "Name"}}, {"Brisk", {"Slow", "Fast", "Volume", "Name"}},
        {"Fast", {"Brisk", "", "Sound", "Name"}},  {"Name", {"", "", "Brisk", "Ok"}},
        {"Ok", {"", "Close", "Name", ""}},         {"Close", {"Ok", "", "Name", ""}},
    };
    auto isRight = key == Key::Right, isAlong = isRight || key == Key::Left;
    if (marked == "Volume" && isAlong) volume = std::clamp(volume + (isRight ? 1 : -1), 0, 10);
    if (marked == "Sound" && isAlong) isLoud = isRight;
    auto& way = ways.at(marked);
    std::string next = key == Key::Left ? way.left : isRight ? way.right : key == Key::Up ? way.up : way.down;
    if (next.empty()) return;
    Choose(next);
    if (isAlong && marked != "Ok" && marked != "Close") speed = marked;
}

void Expected::ClickOk() {
    ++oks;
    Choose("Ok");
    isMarkSeen = false;
}

class KeyChoiceTest : public ControlsTest {
protected:
    KeyChoiceTest() {
        Localization::RegisterLocalizationTypes(TypeRegistry::Instance());
        Font::SetDefault(Font::MakeTestFont());
        Rectangle::Of(window.Owner()).FillParent();
        auto& background = Add<KeyChoice>("Background", {}, {});
        Rectangle::Of(background.Owner()).FillParent();
        volume = &Add<Slider>("Volume", {-300, 300}, {500, 100});
        volume->SetValue(0.5f);
        sound = &Add<Toggle>("Sound", {300, 300}, {160, 100});
        for (auto [name, x] : {std::pair("Slow", -300.0f), {"Brisk", 0.0f}, {"Fast", 300.0f}}) {
            speeds.push_back(&Add<Toggle>(name, {x, 100}, {250, 100}));
            speeds.back()->SetGroup(&group);
        }
        speeds[0]->SetIsOn(true);
        field = &Add<InputField>("Name", {0, -100}, {850, 100});
        field->SetTextComponent(World::Current().Create("Text", &field->Owner())->Add<Label>());
        Add<Button>("Ok", {-200, -300}, {250, 100}).Click.Add([this](Button&) { ++oks; });
        Add<platform::Button>("Close", {300, -300}, {250, 100}).Clicked.Add([this] { ++closes; });
        window.Show();
        Finish();
    }
    ~KeyChoiceTest() override {
        window.Owner().DestroyNow();
        Font::SetDefault(nullptr);
    }

    template <class T>
    T& Add(const char* name, Vector2 position, Vector2 size) {
        return *Place(name, position, size, &window.Owner()).Add<T>();
    }

    /// Lets time pass, so that the keys are taken for meant.
    void Wait() {
        Frame();
        app.Time().Advance(400ms);
        Frame();
    }

    std::string State() const {
        auto selected = platform::EventSystem::Current()->Selected();
        std::string speed;
        for (auto toggle : speeds) speed += toggle->IsOn() ? toggle->Owner().Name() : "";
        return Describe(selected ? selected->Name() : "", field->IsFocused(),
                        static_cast<int>(std::lround(volume->Value() * 10)), sound->IsOn(), speed, oks,
                        closes);
    }
    static std::string State(const Expected& expected) {
        return Describe(expected.marked, expected.isTyping, expected.volume, expected.isLoud, expected.speed,
                        expected.oks, expected.closes);
    }
    static std::string Describe(const std::string& marked, bool isTyping, int volume, bool isLoud,
                                const std::string& speed, int oks, int closes) {
        return Format("{0}{1}, volume {2}, sound {3}, {4}, Ok {5}, Close {6}", marked,
                      isTyping ? " (typing)" : "", volume, isLoud ? "on" : "off", speed, oks, closes);
    }

    FreeWindow& window = Make<FreeWindow>("Window");
    ToggleGroup& group = *window.Owner().Add<ToggleGroup>();
    Slider* volume = nullptr;
    Toggle* sound = nullptr;
    std::vector<Toggle*> speeds;
    InputField* field = nullptr;
    int oks = 0, closes = 0;
};

/// A sequence that contains each order of `length` numbers below `count` (a De Bruijn sequence).
std::vector<int> EveryOrder(int count, int length) {
    std::vector<int> sequence, digits(static_cast<size_t>(count * length));
    std::function<void(int, int)> extend = [&](int t, int p) {
        if (t > length) {
            if (length % p == 0) sequence.insert(sequence.end(), digits.begin() + 1, digits.begin() + p + 1);
            return;
        }
        digits[t] = digits[t - p];
        extend(t + 1, p);
        for (int next = digits[t - p] + 1; next < count; ++next) {
            digits[t] = next;
            extend(t + 1, t);
        }
    };
    extend(1, 1);
    return sequence;
}

/// Whatever was clicked or selected before, each key has one effect, on the marked control.
TEST_F(KeyChoiceTest, EachKeyHasOneEffectInEveryOrder) {
    constexpr std::pair<Key, const char*> Keys[] = {{Key::Left, "left"},   {Key::Right, "right"},
                                                    {Key::Up, "up"},       {Key::Down, "down"},
                                                    {Key::Enter, "enter"}, {Key::None, "click"}};
    Expected expected;
    std::string last;
    std::set<std::string> met;
    for (auto number : EveryOrder(std::size(Keys), 4)) {
        auto [key, name] = Keys[number];
        last = (last.size() > 60 ? last.substr(last.size() - 60) : last) + " " + name;
        if (key == Key::None) {
            Tap(*window.Owner().FindChild("Ok"));
            expected.ClickOk();
        } else {
            Strike(key);
            expected.Strike(key);
        }
        Wait();
        ASSERT_EQ(State(), State(expected)) << "after …" << last;
        met.insert(expected.marked);
    }
    EXPECT_EQ(met.size(), 8u) << "every control can be marked";
}

TEST_F(KeyChoiceTest, AfterAClickEnterPressesTheMainKeyAtOnce) {
    window.Owner().FindChild("Close")->Add<MainKey>();
    Tap(*window.Owner().FindChild("Ok"));
    Wait();
    Strike(Key::Enter);
    EXPECT_EQ(closes, 1);
    EXPECT_EQ(oks, 1) << "only the click";
}

/// An answer to a dialog may open a page, for example a video, and the dialog closes beneath it.
TEST_F(KeyChoiceTest, AWindowThatHasClosedBeneathAPageBeginsWithItsMainKey) {
    window.Owner().FindChild("Ok")->Add<MainKey>();
    auto page = World::Current().CreateInactive("Page");
    page->Add<platform::EventSystem>()->takesOver = true;
    window.Owner().FindChild("Close")->Find<platform::Button>()->Clicked.Add([&] {
        page->SetActive(true);
        window.Hide();
    });
    for (auto key : {Key::Right, Key::Right, Key::Enter}) {
        Strike(key);
        Wait();
    }
    Finish();
    ASSERT_TRUE(closes == 1 && window.IsHidden());
    page->Destroy();
    window.Show();
    Finish();
    Wait();
    Strike(Key::Enter);
    EXPECT_EQ(closes, 1);
    EXPECT_EQ(oks, 1);
}

/// The key may have been meant for the window that has just closed by itself.
TEST_F(KeyChoiceTest, KeysPressNothingRightAfterAnotherWindowHasClosed) {
    window.Owner().FindChild("Ok")->Add<MainKey>();
    auto& cover = Place("Cover", {}, {});
    Rectangle::Of(cover).FillParent();
    cover.SetPlaceAmongSiblings(1000);
    Wait();
    cover.Destroy();
    Frame();
    Strike(Key::Enter);
    EXPECT_EQ(oks, 0);
    Wait();
    Strike(Key::Enter);
    EXPECT_EQ(oks, 1);
}

}  // namespace
}  // namespace Veltrane::UI
