#include <random>

#include "platform/device/Screen.h"
#include "sdk/ui/PredefinedWindows.h"
#include "tests/sdk/ui/UITest.h"

namespace Veltrane::UI {
namespace {

/// The last window that the back key leads to. It is never hidden.
class Home : public StandardWindow, public IBackRequestHandler {
public:
    void ProcessBackRequest() override {}
};

/// Requests of every kind in any order, also from inside the callbacks of others, then silence: whatever
/// happened, the windows must settle.
class WindowStormTest : public UITest, public ::testing::WithParamInterface<unsigned> {
protected:
    WindowStormTest() {
        if (GetParam() % 2) {
            Start(
                R"({ "UI": { "useCanvasHierarchy": true, "alternativeCanvases": [ { "name": "beside" } ] } })");
        }
        for (auto key : Keys) MakeWindow(key);
    }

    static constexpr const char* Failure = "a listener's own fault";
    static constexpr const char* Keys[] = {"Home",           "Standard 1", "Standard 2", "Simultaneous 1",
                                           "Simultaneous 2", "Modal 1",    "Modal 2",    "Activity",
                                           "Free 1",         "Free 2",     "Hud",        "Queued hud",
                                           "Dialogs"};

    void MakeWindow(const std::string& key) {
        auto is = [&](std::string_view start) { return key.starts_with(start); };
        if (is("Home")) Follow(Make<Home>(key));
        if (is("Standard")) Follow(Make<StandardWindow>(key));
        if (is("Simultaneous")) {
            auto& window = Make<StandardWindow>(key);
            window.supportsSimultaneousTransition = true;
            Follow(window);
        }
        if (is("Modal")) Follow(Make<ModalWindow>(key));
        if (is("Activity")) Follow(Make<ActivityWindow>(key));
        if (is("Free")) Follow(Make<FreeWindow>(key));
        if (is("Hud")) Follow(Make<HudWindow>(key));
        if (is("Queued hud")) {
            auto& window = Make<HudWindow>(key);
            window.hudLayer = HudWindow::HudLayer::OverModal;
            window.useQueue = true;
            Follow(window);
        }
        if (is("Dialogs")) {
            auto origin = World::Current().Create(key)->Add<ModalWindow>();
            origin->key = key;
            origin->useWindowPool = true;
            ui->RegisterWindow(*origin);
        }
    }

    void Follow(Window& window) {
        if (GetParam() % 4 == 3 && Draw(2)) window.alternativeCanvas = "beside";
        auto meddle = [this] { Meddle(); };
        for (auto signal : {&window.WillShow(), &window.Shown(), &window.Enabled(), &window.WillHide(),
                            &window.Hidden(), &window.Disabled()}) {
            signal->Add(meddle);
        }
        if (auto focusable = dynamic_cast<FocusableWindow*>(&window)) {
            focusable->Focused().Add(meddle);
            focusable->Unfocused().Add(meddle);
        }
    }

    unsigned Draw(unsigned count) { return static_cast<unsigned>(random()) % count; }

    /// One callback in eight does something itself, not too deep within each other; some fail.
    void Meddle() {
        if (!isStorming) return;
        if (Draw(30) == 0) {
            Note("fail");
            throw std::runtime_error(Failure);
        }
        if (depth > 2 || Draw(8) != 0) return;
        ++depth;
        Act();
        --depth;
    }

    void Act() {
        std::string key = Keys[Draw(std::size(Keys))];
        auto window = ui->GetWindow(key);
        if (!window) {
            Note("make " + key);
            return MakeWindow(key);
        }
        try {
            Ask(*window, Draw(100));
        } catch (const ArgumentError&) {
            EXPECT_TRUE(window->IsPoolOrigin());  // a pool may have no copy left to show or hide
        }
    }

    void Ask(Window& window, unsigned what) {
        auto meddle = [this] { Meddle(); };
        auto is = [&, from = 0u](unsigned percent, const char* name) mutable {
            from += percent;
            if (what >= from) return false;
            what = 100;
            Note(name + (" " + window.key));
            return true;
        };
        if (is(33, "show")) window.Show(meddle, meddle);
        if (is(10, "show at once")) window.ShowWithoutTransition(meddle, meddle);
        if (is(10, "back key beside")) Core::RequestBack();
        if (window.key == "Home") return;
        if (is(20, "hide")) window.Hide(meddle, meddle);
        if (is(8, "hide at once")) window.HideWithoutTransition(meddle, meddle);
        if (is(3, "another screen beside")) {
            Screen::Current().Resize(static_cast<int>(Draw(2000) + 1), static_cast<int>(Draw(2000) + 1));
        }
        if (is(4, "click")) {
            PointerEvent click;
            if (auto focusable = dynamic_cast<FocusableWindow*>(&window)) focusable->OnPointerClick(click);
        }
        if (window.IsPoolOrigin() && Draw(3) != 0) return;
        if (is(4, "drop")) window.Drop();
        if (is(3, "register again")) {
            ui->UnregisterWindow(&window);
            if (!ui->GetWindow(window.key)) ui->RegisterWindow(window);
        }
        if (is(3, "destroy")) window.Owner().Destroy();
        if (is(2, "unload")) {
            window.SetSourceScene("");
            ui->UnloadAndUnregisterWindow(&window);
        }
    }

    void Note(const std::string& what) { story += std::string(depth * 2, ' ') + what + "\n"; }

    /// Lists what is wrong with the windows after all requests have ended; empty if nothing is.
    std::string Faults() {
        std::string faults;
        auto check = [&](bool isRight, const std::string& what) {
            if (!isRight) faults += what + "; ";
        };
        check(!ui->IsHistoryInTransition(), "history in transition");
        check(!ui->IsFocusInTransition(), "focus in transition");

        auto lastStandard = ui->GetTopHistoryWindow();
        check(!lastStandard || lastStandard->IsVisible(), "the history shows nothing");

        auto top = dynamic_cast<FocusableWindow*>(ui->GetCurrentFocusedWindow());
        check(!top || (top->IsFocused() && top->IsVisible()), "the focused window is not at hand");
        std::vector<Window*> visible;
        bool isLocked = false;
        int standards = 0;
        for (auto window : ui->GetWindows()) {
            check(!window->IsInTransition(), window->key + " moves");
            check(!window->IsRegisteredInShowQueue() && !window->IsRegisteredInHideQueue(),
                  window->key + " waits");
            check(window->IsVisible() == window->Owner().IsActive(), window->key + " is half visible");
            auto focusable = dynamic_cast<FocusableWindow*>(window);
            check(!focusable || focusable == top || !focusable->IsFocused(), window->key + " seems focused");
            auto group = window->Owner().Find<ElementGroup>();
            check(!group || group->BlocksTouches() == window->IsEnabled(),
                  window->key + " feels touches or not");
            if (!window->IsVisible()) continue;
            check(!focusable || top, "nothing is focused");
            visible.push_back(window);
            isLocked |= dynamic_cast<ModalWindow*>(window) != nullptr;
            standards += dynamic_cast<StandardWindow*>(window) != nullptr;
        }
        check(standards <= 1, "several standard windows");
        check(standards >= 1, "an empty screen");
        for (auto window : visible) {
            auto hud = dynamic_cast<HudWindow*>(window);
            auto isOverModal = hud && hud->hudLayer == HudWindow::HudLayer::OverModal;
            check(window->IsEnabled() == (!isLocked || isOverModal || window == top),
                  window->key + " is wrongly locked or not");
            for (auto other : visible) {
                check(window->RenderLayer() >= other->RenderLayer() || Place(*window) < Place(*other),
                      window->key + " covers " + other->key);
            }
        }
        return faults;
    }

    static std::pair<int, int> Place(const Window& window) {
        return {window.Canvas()->Order(), window.Owner().PlaceAmongSiblings()};
    }

    std::vector<std::string> Errors() {
        auto errors = log.Texts(LogLevel::Error);
        std::erase_if(errors, [](auto& text) { return text.ends_with(Failure); });
        return errors;
    }

    bool QueueWorks() {
        auto& probe = Make<HudWindow>("Probe");
        probe.useQueue = true;
        probe.Show();
        app.Advance(400ms);
        auto hasCome = probe.IsVisible();
        probe.Owner().Destroy();
        app.Advance(0s);
        return hasCome;
    }

    std::mt19937 random{GetParam()};
    std::string story;
    size_t depth = 0;
    bool isStorming = true;
};

TEST_P(WindowStormTest, Settles) {
    for (int round = 0; round < 60; ++round) {
        isStorming = true;
        story.clear();
        if (auto top = ui->GetTopHistoryWindow()) {
            top->Show();
        } else {
            ui->ShowWindow("Home");
        }
        app.Advance(1s);
        for (auto steps = Draw(12) + 1; steps > 0; --steps) {
            Act();
            if (Draw(2)) app.Advance(std::chrono::milliseconds(Draw(300)));
        }
        isStorming = false;
        app.Advance(6s);
        ASSERT_EQ(Faults(), "") << story;
        ASSERT_TRUE(QueueWorks()) << story;
        ASSERT_EQ(Errors(), std::vector<std::string>{}) << story;
    }
}

INSTANTIATE_TEST_SUITE_P(Seeds, WindowStormTest, ::testing::Range(0u, 24u));

}  // namespace
}  // namespace Veltrane::UI
