#include "platform/input/Input.h"
#include "platform/scene/AuthoredCalls.h"
#include "sdk/config/ConfigTools.h"
#include "sdk/core/BackKeyHold.h"
#include "sdk/ui/WaitForWindow.h"
#include "tests/sdk/ui/UITest.h"

namespace Veltrane::UI {
namespace {

using Events = std::vector<std::string>;

class WindowTest : public UITest {
protected:
    void Follow(Window& window) {
        auto add = [&](Signal<>& signal, const char* name) {
            signal.Add([this, name, key = window.key] { events.push_back(key + " " + name); });
        };
        add(window.WillShow(), "will show");
        add(window.Shown(), "shown");
        add(window.Enabled(), "enabled");
        add(window.WillHide(), "will hide");
        add(window.Hidden(), "hidden");
    }
    Events events;
};

TEST_F(WindowTest, ShowsWithinTheCallWhenNothingElseGoesOn) {
    auto& window = Make<StandardWindow>("A");
    Follow(window);
    window.Show([&] { events.push_back("success"); }, [&] { events.push_back("fail"); });
    EXPECT_TRUE(window.IsShowing());
    EXPECT_EQ(ui->GetCurrentFocusedWindow(), &window);
    auto& hud = Make<HudWindow>("Hud");
    hud.Show();
    EXPECT_TRUE(hud.IsShowing()) << "it doesn't wait for the window";
    app.Advance(200ms);
    EXPECT_FALSE(window.IsVisible());
    app.Advance(100ms);
    EXPECT_TRUE(window.IsVisible());
    EXPECT_EQ(events, (Events{"A will show", "A shown", "success", "A enabled"}));
}

TEST_F(WindowTest, WithoutTransitionIsDoneWithinTheCall) {
    auto& window = Make<HudWindow>("Hud");
    Follow(window);
    window.ShowWithoutTransition();
    EXPECT_TRUE(window.IsVisible() && window.IsEnabled());
    window.HideWithoutTransition();
    EXPECT_TRUE(window.IsHidden() && window.IsDisabled());
    EXPECT_FALSE(window.Owner().IsActive());
    EXPECT_EQ(events, (Events{"Hud will show", "Hud shown", "Hud enabled", "Hud will hide", "Hud hidden"}));
}

TEST_F(WindowTest, ScenesCallItByName) {
    auto& window = Make<HudWindow>("Hud");
    AuthoredCalls calls;
    auto call = [&](const char* operation, std::vector<Value> arguments = {}) {
        calls.calls = {{&window.Owner(), &window, operation, std::move(arguments)}};
        calls.Run();
    };
    call("ShowWithoutTransition");
    EXPECT_TRUE(window.IsVisible());
    call("Disable");
    EXPECT_TRUE(window.IsDisabled());
    call("SetKey", {"Other"});
    EXPECT_EQ(window.Key(), "Other");
    call("Drop");
    Finish();
    EXPECT_TRUE(window.IsHidden());
}

TEST_F(WindowTest, RefusesToAppearOrGoBeforeItIsRegistered) {
    auto object = World::Current().Create("Stray");
    auto& window = *object->Add<StandardWindow>();
    auto add = [&](const char* event) { return [this, event] { events.push_back(event); }; };
    window.Show(add("shown"), add("show failed"));
    window.ShowWithoutTransition(add("shown"), add("show failed"));
    window.Hide(add("hidden"), add("hide failed"));
    window.HideWithoutTransition(add("hidden"), add("hide failed"));
    EXPECT_EQ(events, (Events{"show failed", "show failed", "hide failed", "hide failed"}));
    EXPECT_FALSE(window.IsVisible() || window.IsShowing() || window.IsHiding());
}

TEST_F(WindowTest, TakesTouchesAsSoonAsItCanBeSeen) {
    auto takesTouches = [](Window& window) {
        return window.Owner().IsActive() && window.Find<ElementGroup>()->BlocksTouches() &&
               window.Find<ElementGroup>()->IsInteractable();
    };
    auto& standard = Make<StandardWindow>("A");
    auto& modal = Make<ModalWindow>("Modal");
    auto& second = Make<ModalWindow>("Second");
    standard.Show();
    EXPECT_TRUE(standard.IsShowing() && takesTouches(standard));
    EXPECT_FALSE(standard.IsEnabled());
    Finish();
    modal.Show();
    EXPECT_TRUE(takesTouches(modal) && !takesTouches(standard));
    second.ShowWithoutTransition();
    EXPECT_TRUE(modal.IsShowing() && takesTouches(second) && !takesTouches(modal));
    second.HideWithoutTransition();
    EXPECT_FALSE(takesTouches(second));
    Finish();
    EXPECT_TRUE(takesTouches(modal));
}

TEST_F(WindowTest, AStandardWindowTakesTheScreenAndGivesItBack) {
    auto& a = Make<StandardWindow>("A");
    auto& b = Make<StandardWindow>("B");
    a.Show();
    b.Show();
    Finish();
    EXPECT_TRUE(a.IsHidden() && b.IsVisible());
    EXPECT_EQ(ui->GetWindowsHistory(), (std::vector<Window*>{&a, &b}));
    ui->PushWindowToHistory("A");
    EXPECT_EQ(ui->GetWindowsHistory(), (std::vector<Window*>{&b, &a}));
    ui->PushWindowToHistory("B");
    EXPECT_FALSE(ui->IsHistoryInTransition());
    b.Hide();
    EXPECT_TRUE(ui->IsHistoryInTransition());
    Finish();
    EXPECT_TRUE(a.IsVisible() && a.IsEnabled() && b.IsHidden());
    EXPECT_EQ(ui->GetCurrentFocusedWindow(), &a);
    EXPECT_FALSE(ui->IsHistoryInTransition() || ui->IsFocusInTransition());

    auto args = std::make_shared<ShowCallArgs>();
    args->ClearHistoryWhenShown = true;
    b.Show(args);
    Finish();
    EXPECT_EQ(ui->GetWindowsHistory(), (std::vector<Window*>{&b}));
}

TEST_F(WindowTest, SimultaneousWindowsCrossOver) {
    auto& a = Make<StandardWindow>("A");
    auto& b = Make<StandardWindow>("B");
    a.supportsSimultaneousTransition = b.supportsSimultaneousTransition = true;
    a.Show();
    Finish();
    b.Show();
    EXPECT_TRUE(a.IsHiding() && b.IsShowing());
    Finish();
    b.Hide();
    EXPECT_TRUE(a.IsShowing() && b.IsHiding());
    Finish();
    EXPECT_TRUE(a.IsVisible() && b.IsHidden());
    EXPECT_FALSE(ui->IsHistoryInTransition() || ui->IsFocusInTransition());
}

TEST_F(WindowTest, AWindowThatComesBackDuringItsHideStaysOnTop) {
    auto& a = Make<StandardWindow>("A");
    auto& b = Make<StandardWindow>("B");
    a.Show();
    b.Show();
    Finish();
    b.Hide();
    app.Advance(100ms);
    b.Show();
    Finish();
    EXPECT_TRUE(b.IsVisible() && b.IsEnabled() && a.IsHidden());
    EXPECT_EQ(ui->GetWindowsHistory(), (std::vector<Window*>{&a, &b}));
    EXPECT_FALSE(ui->IsHistoryInTransition() || ui->IsFocusInTransition());
    b.Hide();
    Finish();
    EXPECT_TRUE(a.IsVisible());
}

TEST_F(WindowTest, AHideCutShortEndsItsHistoryTransition) {
    auto& a = Make<StandardWindow>("A");
    int started = 0, ended = 0;
    ui->HistoryTransitionWillStart().Add([&](IWindow*, IWindow*) { ++started; });
    ui->HistoryTransitionEnded().Add([&](IWindow*, IWindow*) { ++ended; });
    a.Show();
    Finish();
    a.Hide();
    app.Advance(100ms);
    a.Show();
    Finish();
    EXPECT_TRUE(a.IsVisible());
    EXPECT_FALSE(ui->IsHistoryInTransition());
    EXPECT_EQ(started, 2);
    EXPECT_EQ(ended, 2);
}

TEST_F(WindowTest, AModalWindowLocksTheOthers) {
    auto& standard = Make<StandardWindow>("A");
    auto& hud = Make<HudWindow>("Hud");
    auto& overModal = Make<HudWindow>("Money");
    overModal.hudLayer = HudWindow::HudLayer::OverModal;
    auto& first = Make<ModalWindow>("First");
    auto& second = Make<ModalWindow>("Second");
    for (Window* window : std::initializer_list<Window*>{&standard, &hud, &overModal}) window->Show();
    first.Show();
    Finish();
    EXPECT_TRUE(standard.IsDisabled() && hud.IsDisabled() && overModal.IsEnabled() && first.IsEnabled());
    second.Show();
    Finish();
    EXPECT_TRUE(first.IsDisabled() && second.IsEnabled());
    second.Hide();
    Finish();
    EXPECT_TRUE(first.IsEnabled() && standard.IsDisabled());
    first.Hide();
    Finish();
    EXPECT_TRUE(standard.IsEnabled() && hud.IsEnabled());
}

TEST_F(WindowTest, AStandardWindowShownBelowAModalOneWaitsForTheLock) {
    auto& modal = Make<ModalWindow>("Modal");
    auto& standard = Make<StandardWindow>("A");
    modal.Show();
    standard.Show();
    Finish();
    EXPECT_EQ(ui->GetCurrentFocusedWindow(), &modal);
    EXPECT_TRUE(standard.IsVisible() && standard.IsDisabled());
    modal.Hide();
    Finish();
    EXPECT_TRUE(standard.IsEnabled());
}

TEST_F(WindowTest, EachModalWindowIsDisabledOnce) {
    auto& first = Make<ModalWindow>("First");
    auto& second = Make<ModalWindow>("Second");
    int disabled = 0;
    first.Disabled().Add([&] { ++disabled; });
    first.Show();
    Finish();
    second.Show();
    Finish();
    EXPECT_EQ(disabled, 1);
    second.Hide();
    Finish();
    EXPECT_TRUE(first.IsEnabled());
    first.Hide();
    Finish();
    EXPECT_EQ(disabled, 2);
}

TEST_F(WindowTest, TheBackKeyFollowsPatches) {
    Start(R"({"UI":{"enableBack":true}})");
    int count = 0;
    auto press = [&](Key key) {
        auto& shown = Make<FreeWindow>(std::to_string(++count));
        shown.ShowWithoutTransition();
        Input::Current().Tap(key);
        Finish();
        auto isGone = shown.IsHidden();
        shown.HideWithoutTransition();
        return isGone;
    };
    EXPECT_TRUE(press(Key::Back));
    ConfigTools::ApplyPatch(R"({"UI":{"inputSystemBackKeyCode":65}})");
    EXPECT_FALSE(press(Key::Back));
    EXPECT_TRUE(press(Key::Backspace));
    ConfigTools::ApplyPatch(R"({"UI":{"enableBack":false}})");
    EXPECT_FALSE(press(Key::Back));
    ConfigTools::DeleteLastConfigPatch();
}

TEST_F(WindowTest, TheBackKeyClosesTheTopmostWindowUnlessSomethingElseHoldsIt) {
    struct Note : HudWindow, IBackRequestHandler {
        void ProcessBackRequest() override { UIElement::Hide(); }
    };
    auto& below = Make<Note>("Below");
    auto& window = Make<FreeWindow>("Window");
    auto& above = Make<Note>("Above");
    above.hudLayer = HudWindow::HudLayer::OverStandard;
    for (Window* each : std::initializer_list<Window*>{&below, &window, &above})
        each->ShowWithoutTransition();
    auto press = [this] {
        Input::Current().Tap(Key::Back);
        Finish();
    };
    BackKeyHold hold;
    hold.Take();
    press();
    EXPECT_TRUE(above.IsVisible() && window.IsVisible());
    hold.Release();
    press();
    EXPECT_TRUE(above.IsHidden() && window.IsVisible());
    press();
    EXPECT_TRUE(window.IsHidden() && below.IsVisible());
}

struct Removal {
    const char* name;
    bool isHiding;  ///< removed during its hide, else during its show
    bool isDestroyed;
};
class RemovedWindowTest : public WindowTest, public ::testing::WithParamInterface<Removal> {};

TEST_P(RemovedWindowTest, LeavesNothingLockedBehind) {
    auto& standard = Make<StandardWindow>("A");
    auto& modal = Make<ModalWindow>("Modal");
    standard.Show();
    Finish();
    if (GetParam().isHiding) {
        modal.Show();
        Finish();
        modal.Hide();
    } else {
        // Overriding a hide holds the queue until the show has ended.
        modal.ShowWithoutTransition();
        modal.Hide();
        app.Advance(100ms);
        modal.Show();
    }
    app.Advance(60ms);
    ASSERT_TRUE(GetParam().isHiding ? modal.IsHiding() : modal.IsShowing());
    EXPECT_TRUE(standard.IsDisabled());
    if (GetParam().isDestroyed) {
        modal.Owner().Destroy();
    } else {
        ui->UnregisterWindow(&modal);
    }
    Finish();
    EXPECT_TRUE(standard.IsEnabled());
    EXPECT_EQ(ui->GetCurrentFocusedWindow(), &standard);
    EXPECT_FALSE(ui->IsFocusInTransition());
    auto& next = Make<StandardWindow>("B");
    next.Show();
    Finish();
    EXPECT_TRUE(next.IsVisible() && standard.IsHidden());
}

INSTANTIATE_TEST_SUITE_P(InEveryWay, RemovedWindowTest,
                         ::testing::Values(Removal{"Showing", false, false}, Removal{"Hiding", true, false},
                                           Removal{"ShowingAndDestroyed", false, true},
                                           Removal{"HidingAndDestroyed", true, true}),
                         [](auto& info) { return std::string(info.param.name); });

TEST_F(WindowTest, RequestsThatCancelOutLeaveNoMark) {
    auto& busy = Make<StandardWindow>("Busy");
    auto& window = Make<StandardWindow>("A");
    busy.Show();
    bool wasCalled = false;
    window.Show([&] { wasCalled = true; }, [&] { wasCalled = true; });
    EXPECT_TRUE(window.IsRegisteredInShowQueue());
    window.Hide();
    Finish();
    EXPECT_TRUE(window.IsHidden());
    EXPECT_FALSE(window.IsRegisteredInShowQueue() || window.IsRegisteredInHideQueue());
    EXPECT_FALSE(wasCalled);
}

/// Nothing is a detour that somebody asked to see, or to see no more.
TEST_F(WindowTest, HidesAreNoDetours) {
    auto& busy = Make<StandardWindow>("Busy");
    auto& a = Make<FreeWindow>("A");
    auto& b = Make<FreeWindow>("B");
    for (Window* window : std::initializer_list<Window*>{&a, &b}) window->ShowWithoutTransition();
    busy.Show();
    a.Hide();
    b.Hide();
    a.Hide();
    Finish();
    EXPECT_TRUE(a.IsHidden() && b.IsHidden());

    a.ShowWithoutTransition();
    busy.Hide();
    a.Hide();
    b.Show();
    a.Hide();
    Finish();
    EXPECT_TRUE(a.IsHidden() && b.IsVisible());
}

Routine Visit(IWindow* window, int& step) {
    co_yield WaitForWindowShow(window);
    step = 1;
    co_yield WaitForWindowHide(window);
    step = 2;
}

TEST_F(WindowTest, RoutinesWaitForWindows) {
    auto& before = Make<StandardWindow>("Before");
    auto& window = Make<StandardWindow>("A");
    int step = 0, stepWithout = 0;
    before.Show();
    Finish();
    auto host = World::Current().Create("Host")->Add<WindowGroup>();
    host->StartRoutine(Visit(&window, step));
    host->StartRoutine(Visit(nullptr, stepWithout));
    app.Advance(300ms);  // the other window is being hidden
    EXPECT_EQ(step, 0);
    EXPECT_EQ(stepWithout, 2);
    app.Advance(300ms);
    EXPECT_EQ(step, 1);
    Finish();
    EXPECT_EQ(step, 2);
}

TEST_F(WindowTest, AFreeWindowGivesTheFocusBackAtOnceAndTakesItWhenClicked) {
    auto& a = Make<FreeWindow>("A");
    auto& b = Make<FreeWindow>("B");
    a.Show();
    b.Show();
    Finish();
    EXPECT_TRUE(b.IsFocused());
    PointerEvent click;
    a.OnPointerClick(click);
    EXPECT_TRUE(a.IsFocused() && !b.IsFocused());
    EXPECT_GT(a.Owner().PlaceAmongSiblings(), b.Owner().PlaceAmongSiblings());
    a.Hide();
    EXPECT_TRUE(a.IsHiding() && b.IsFocused());
    a.Enable();
    EXPECT_TRUE(a.IsDisabled()) << "as long as it hides";
}

TEST_F(WindowTest, DroppingTheTopBringsBackTheOneBelow) {
    auto& a = Make<StandardWindow>("A");
    auto& b = Make<StandardWindow>("B");
    auto& hud = Make<HudWindow>("Hud");
    a.groupIdentifier = b.groupIdentifier = hud.groupIdentifier = "shop";
    hud.useQueue = true;
    auto& base = Make<StandardWindow>("Base");
    for (Window* window : std::initializer_list<Window*>{&base, &a, &b, &hud}) window->Show();
    Finish();
    ui->DropWindowsFromGroup("shop");
    Finish();
    EXPECT_TRUE(base.IsVisible() && a.IsHidden() && b.IsHidden() && hud.IsHidden());
    EXPECT_EQ(ui->GetWindowsHistory(), (std::vector<Window*>{&base}));
    EXPECT_FALSE(ui->IsHistoryInTransition());
}

TEST_F(WindowTest, APoolOriginShowsCopies) {
    auto object = World::Current().Create("Dialog");
    Rectangle::Of(*object);
    auto origin = object->Add<ModalWindow>();
    origin->key = "Dialog";
    origin->useWindowPool = true;
    ui->RegisterWindow(*origin);
    EXPECT_THROW(origin->Hide(), ArgumentError);
    origin->Show();
    origin->Show();
    Finish();
    ASSERT_TRUE(ui->GetWindow("Dialog1") && ui->GetWindow("Dialog2"));
    EXPECT_TRUE(ui->GetWindow("Dialog2")->IsVisible() && ui->GetWindow("Dialog2")->IsEnabled());
    origin->Hide();
    Finish();
    EXPECT_FALSE(ui->GetWindow("Dialog2"));
    EXPECT_TRUE(ui->GetWindow("Dialog1")->IsEnabled());
    origin->Show();
    Finish();
    EXPECT_TRUE(ui->GetWindow("Dialog2"));
    EXPECT_FALSE(ui->GetWindow("Dialog3"));

    origin->Show();
    origin->Show();  // waits for its turn
    origin->Hide();
    EXPECT_FALSE(ui->GetWindow("Dialog4"));
    Finish();
    EXPECT_TRUE(ui->GetWindow("Dialog3")->IsVisible());
}

TEST_F(WindowTest, KeysAreUniqueAndFollowARename) {
    auto& a = Make<HudWindow>("A");
    Make<HudWindow>("A");
    EXPECT_TRUE(log.Has(LogLevel::Error, "[ui] A window with key A is already registered in hierarchy."));
    EXPECT_EQ(ui->GetWindow("A"), &a);
    a.SetKey("B");
    EXPECT_FALSE(ui->GetWindow("A"));
    EXPECT_EQ(ui->ShowWindow("B"), &a);
    EXPECT_FALSE(ui->ShowWindow("Nobody"));
}

TEST_F(WindowTest, WindowsAreFoundByWhatTheyAre) {
    auto& hud = Make<HudWindow>("Hud");
    auto& a = Make<FreeWindow>("A");
    auto& b = Make<StandardWindow>("B");
    EXPECT_EQ(ui->GetWindows<IFocusable>(), (std::vector<IFocusable*>{&a, &b}));
    EXPECT_EQ(ui->GetWindows(TypeOf<IFocusable>()), (std::vector<Window*>{&a, &b}));
    EXPECT_EQ(ui->GetWindow(TypeOf<HudWindow>()), &hud);
    EXPECT_EQ(ui->GetWindow<ModalWindow>(), nullptr);
    EXPECT_EQ(ui->GetWindow(TypeOf<ModalWindow>()), nullptr);
}

TEST_F(WindowTest, ButtonsReportTheirClicks) {
    std::vector<std::string> clicked;
    ui->ButtonClicked().Add([&](const std::string& id) { clicked.push_back(id); });
    dynamic_cast<IButtonWasClickedMethodHandler&>(*ui).ButtonWasClicked("shop");
    EXPECT_EQ(clicked, (std::vector<std::string>{"shop"}));
}

TEST_F(WindowTest, AnErrorInAListenerHoldsNothingUp) {
    auto& a = Make<StandardWindow>("A");
    auto& b = Make<StandardWindow>("B");
    for (auto signal : {&a.WillShow(), &a.Shown(), &a.Enabled(), &a.WillHide(), &a.Hidden()}) {
        signal->Add([] { throw std::runtime_error("oops"); });
    }
    a.Show([] { throw std::runtime_error("oops"); });
    Finish();
    EXPECT_TRUE(a.IsVisible() && a.IsEnabled());
    b.Show();
    Finish();
    EXPECT_TRUE(b.IsVisible() && a.IsHidden());
    EXPECT_FALSE(ui->IsFocusInTransition() || ui->IsHistoryInTransition());
}

TEST_F(WindowTest, HidingTwoAtOnceBringsBackTheOneBelowThem) {
    auto& base = Make<StandardWindow>("Base");
    auto& a = Make<StandardWindow>("A");
    auto& b = Make<StandardWindow>("B");
    for (auto window : {&base, &a, &b}) window->Show();
    Finish();
    b.Hide();
    a.Hide();
    Finish();
    EXPECT_TRUE(base.IsVisible() && a.IsHidden() && b.IsHidden());
    EXPECT_EQ(ui->GetWindowsHistory(), (std::vector<Window*>{&base}));
}

TEST_F(WindowTest, PressingBackQuicklyNeverEndsOnAnEmptyScreen) {
    struct Home : StandardWindow, IBackRequestHandler {
        void ProcessBackRequest() override {}
    };
    auto& home = Make<Home>("Home");
    for (auto between = 0ms; between < 400ms; between += 20ms) {
        auto& garage = Make<StandardWindow>("Garage");
        for (auto window : std::initializer_list<Window*>{&home, &garage, &Make<FreeWindow>("Note"),
                                                          &Make<FreeWindow>("Second note")}) {
            window->Show();
        }
        Finish();
        for (int i = 0; i < 5; ++i) {
            Core::RequestBack();
            app.Advance(between);
        }
        Finish();
        EXPECT_TRUE(home.IsVisible() || garage.IsVisible()) << between.count() << " ms";
        for (auto key : {"Garage", "Note", "Second note"}) ui->GetWindow(key)->Owner().Destroy();
        app.Advance(0s);
    }
}

TEST_F(WindowTest, TakingTheTopAwayBringsBackTheOneBelowUnlessAnotherComes) {
    auto& a = Make<StandardWindow>("A");
    auto& b = Make<StandardWindow>("B");
    auto& c = Make<StandardWindow>("C");
    a.Show();
    b.Show();
    Finish();
    Follow(a);
    ui->UnregisterWindow(&b);
    c.Show();
    Finish();
    EXPECT_TRUE(c.IsVisible());
    EXPECT_EQ(events, Events{});
    c.Owner().Destroy();
    Finish();
    EXPECT_TRUE(a.IsVisible() && a.IsEnabled());
}

TEST_F(WindowTest, AWindowComesAlsoWhenTheOneThatMakesRoomIsTakenAway) {
    auto& a = Make<StandardWindow>("A");
    auto& b = Make<StandardWindow>("B");
    a.Show();
    Finish();
    b.Show();
    app.Advance(100ms);
    ASSERT_TRUE(a.IsHiding());
    a.Owner().Destroy();
    Finish();
    EXPECT_TRUE(b.IsVisible());
}

TEST_F(WindowTest, ADialogCanRestartTheSdkAndBeGone) {
    auto& below = Make<StandardWindow>("Below");
    auto& dialog = Make<ModalWindow>("Dialog");
    below.Show();
    dialog.Show();
    Finish();
    below.Hide();
    Ref<Window> gone(&dialog);
    dialog.Hide([] { Core::Deinitialize([] { Core::Initialize(); }); });
    Finish();
    EXPECT_TRUE(Core::IsInitialized());
    EXPECT_FALSE(gone);
    ui = Core::UI;
    auto& next = Make<StandardWindow>("Below");
    next.Show();
    Finish();
    EXPECT_TRUE(next.IsVisible() && next.IsEnabled());
}

TEST_F(WindowTest, WindowsOfASceneComeAndGoWithIt) {
    Resources::Current().Provide("scenes/City", R"({ "objects": [ { "name": "Windows",
        "components": [ { "Veltrane.UI.Internal.WindowGroup": {} } ],
        "children": [
            { "name": "Map", "components": [ { "Veltrane.UI.StandardWindow": { "key": "Map" } } ] },
            { "name": "Plain", "children": [
                { "name": "Radar", "components": [
                    { "Veltrane.UI.HudWindow": { "key": "Radar", "visibleOnActivation": true } } ] } ] } ] } ] })");
    World::Current().LoadNow("City");
    ASSERT_TRUE(ui->GetWindow("Map") && ui->GetWindow("Radar"));
    EXPECT_TRUE(ui->GetWindow("Map")->IsHidden());
    EXPECT_FALSE(ui->GetWindow("Map")->Owner().IsActive());
    EXPECT_TRUE(ui->GetWindow("Radar")->IsVisible());
    ui->ShowWindow("Map");
    Finish();
    EXPECT_TRUE(ui->GetWindow("Map")->IsVisible());
    ui->UnloadAndUnregisterWindow("Map");
    EXPECT_EQ(log.Count(LogLevel::Error), 1u);
    auto city = World::Current().LoadNow("City");
    Finish();
    ASSERT_TRUE(ui->GetWindow("Map"));
    EXPECT_TRUE(ui->GetWindow("Map")->IsHidden());

    // A reload in the middle of each transition, while another window waits for its turn
    auto& kept = Make<StandardWindow>("Kept");
    kept.Owner().KeepThroughLoads();
    kept.SetSourceScene("");
    for (auto isHiding : {false, true}) {
        ui->ShowWindow("Map");
        if (isHiding) {
            Finish();
            ui->HideWindow("Map");
        }
        app.Advance(100ms);
        ASSERT_TRUE(ui->GetWindow("Map")->IsInTransition());
        kept.Show();
        city = World::Current().LoadNow("City");
        EXPECT_TRUE(ui->GetWindow("Map")->IsHidden());
        Finish();
        EXPECT_TRUE(kept.IsVisible() && kept.IsEnabled());
        kept.HideWithoutTransition();
    }
    World::Current().Unload(city);
    Finish();
    EXPECT_FALSE(ui->GetWindow("Map") || ui->GetWindow("Radar"));
}

TEST_F(WindowTest, TheSdkShutsDownInTheMiddleOfATransition) {
    auto& a = Make<StandardWindow>("A");
    auto& b = Make<StandardWindow>("B");
    a.Show();
    Finish();
    a.Hide();
    app.Advance(100ms);
    a.Show();  // other windows wait until this show has ended
    b.Show();
    Core::ShutDown(true);
    Finish();
    EXPECT_FALSE(Core::IsInitialized());
}

}  // namespace
}  // namespace Veltrane::UI
