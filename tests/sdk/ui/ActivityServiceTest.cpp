#include "platform/input/Input.h"
#include "sdk/core/PluginsService.h"
#include "sdk/core/ServiceAttributes.h"
#include "sdk/ui/ActivityService.h"
#include "sdk/ui/PredefinedWindows.h"
#include "tests/sdk/ui/UITest.h"

namespace Veltrane::UI {
namespace {

class ActivityServiceTest : public UITest {
protected:
    std::function<void(bool)> Note(const std::string& what) {
        return [this, what](bool result) { events.push_back(what + (result ? " yes" : " no")); };
    }
    std::vector<std::string> events;
    IActivityService& activity = *Core::Activity;
};

/// A game with two states. It switches when the test says so.
class StateDouble : public CoreService, public States::IStateService {
public:
    struct State : States::IState {
        explicit State(std::string name) : name(std::move(name)) {}
        const std::string& Identifier() const override { return name; }
        Signal<States::IState&>& Exited() override { return exited; }
        std::string name;
        Signal<States::IState&> exited;
    };

    static void Describe(TypeBuilder<StateDouble>& type) { type.With(RequiredServicesAttribute()); }

    void StartUp() override {}
    void ShutDown(std::function<void()> callback) override { callback(); }
    void ProcessBackRequest() override {}
    bool IsStarted() const override { return isStarted; }
    bool IsShuttingDown() const override { return false; }
    bool IsSwitchingState() const override { return isSwitching; }
    void EnterState(const std::string& identifier) override { wanted = identifier; }
    void ExitState(States::IState& state) override { left = state.Identifier(); }
    Signal<>& StartSucceeded() override { return startSucceeded; }
    Signal<States::IState*, States::IState*>& ActiveStateChanged() override { return activeStateChanged; }

    void Start() {
        isStarted = true;
        startSucceeded.Raise();
    }
    void SwitchTo(State& state) {
        isSwitching = false;
        activeStateChanged.Raise(std::exchange(active, &state), &state);
    }

    bool isStarted = true, isSwitching = false;
    std::string wanted, left;
    States::IState* active = nullptr;
    State playing{"playing"}, busy{"activity"};
    Signal<> startSucceeded;
    Signal<States::IState*, States::IState*> activeStateChanged;

private:
    void Initialize() override {}
    void Deinitialize() override {}
};

/// Plug-ins that only say when the player may touch the game.
class PluginsDouble : public CoreService,
                      public Plugins::IPluginsService,
                      private Plugins::ITracking,
                      private Plugins::IConfig {
public:
    static void Describe(TypeBuilder<PluginsDouble>& type) { type.With(RequiredServicesAttribute()); }
    Plugins::ISystem& System() override { return system; }
    Plugins::ITracking& Tracking() override { return *this; }
    Plugins::IConfig& Config() override { return *this; }

private:
    void Initialize() override {}
    void Deinitialize() override {}
    void LogEvent(std::string_view) override {}
    std::string GetParameter(std::string_view, std::string_view) override { return ""; }

    Plugins::ISystem system;
};

class ActivityStateTest : public ActivityServiceTest {
protected:
    ActivityStateTest() {
        TypeRegistry::Instance().Add<StateDouble, CoreService, States::IStateService>("Tests.StateDouble");
        Start(R"({ "servicesFacade": { "servicesConfig": { "stateServiceType": "Tests.StateDouble" } } })");
        states = dynamic_cast<StateDouble*>(Core::States.Get());
        overlay = &Make<ActivityWindow>("Activity");
    }
    IActivityService& Activity() { return *Core::Activity; }

    StateDouble* states;
    ActivityWindow* overlay;
};

TEST_F(ActivityServiceTest, CountsItsUsers) {
    auto& overlay = Make<ActivityWindow>("Activity");
    activity.Enter([](bool) {});
    activity.Exit([](bool) {});
    activity.Enter(Note("first"));
    activity.Enter(Note("second"));
    EXPECT_TRUE(events.empty());
    Finish();
    activity.Enter(Note("third"));
    EXPECT_EQ(events, (std::vector<std::string>{"first yes", "second yes", "third yes"}));
    activity.Exit(Note("out"));
    activity.Exit();
    Finish();
    EXPECT_TRUE(overlay.IsVisible());
    EXPECT_EQ(events.size(), 3u);
    activity.Exit();
    Finish();
    EXPECT_TRUE(overlay.IsHidden());
    EXPECT_EQ(events.back(), "out yes");
    activity.Exit(Note("once more"));
    EXPECT_EQ(events.back(), "once more no");
    activity.Enter(false, Note("at once"));
    EXPECT_TRUE(overlay.IsVisible());
    EXPECT_EQ(events.back(), "at once yes");
}

TEST_F(ActivityServiceTest, EachCallerHearsOnceWhenTheOverlayIsStillOnItsWay) {
    auto& overlay = Make<ActivityWindow>("Activity");
    activity.Enter(true, [](bool) { throw std::runtime_error("oops"); });
    activity.Enter(Note("in"));
    app.Advance(100ms);
    activity.Exit();
    activity.Exit(Note("out"));
    Finish();
    EXPECT_TRUE(overlay.IsHidden());
    EXPECT_EQ(events, (std::vector<std::string>{"in no", "out yes"}));
    activity.Enter(Note("again"));
    Finish();
    EXPECT_EQ(events.back(), "again yes");
    EXPECT_EQ(events.size(), 3u);
}

TEST_F(ActivityServiceTest, WorksWithoutAnOverlay) {
    activity.Enter(Note("in"));
    activity.Exit(Note("out"));
    EXPECT_EQ(events, (std::vector<std::string>{"in yes", "out yes"}));
}

TEST_F(ActivityServiceTest, AnOverlayHiddenLateComesBackForTheNextUser) {
    auto& overlay = Make<ActivityWindow>("Activity");
    auto& busy = Make<StandardWindow>("Busy");
    activity.Enter();
    Finish();
    busy.Show();
    activity.Exit();  // waits until the other window has been shown
    EXPECT_TRUE(overlay.IsVisible());
    activity.Enter();
    Finish();
    EXPECT_TRUE(overlay.IsVisible() && overlay.IsEnabled());
    EXPECT_TRUE(busy.IsDisabled());
}

TEST_F(ActivityServiceTest, TheBackKeyStopsAtTheOverlay) {
    auto& window = Make<StandardWindow>("A");
    auto& overlay = Make<ActivityWindow>("Activity");
    window.Show();
    activity.Enter();
    Finish();
    platform::Input::Current().Tap(Key::Back);
    Finish();
    EXPECT_TRUE(window.IsVisible() && overlay.IsVisible());
    activity.Exit();
    Finish();
    platform::Input::Current().Tap(Key::Back);
    Finish();
    EXPECT_TRUE(window.IsHidden());
}

TEST_F(ActivityServiceTest, PluginsForbidTouchesAndAllowThemAgain) {
    TypeRegistry::Instance().Add<PluginsDouble, CoreService, Plugins::IPluginsService>("Tests.PluginsDouble");
    Start(R"({ "servicesFacade": { "servicesConfig": { "pluginsServiceType": "Tests.PluginsDouble" } } })");
    Core::Plugins->System().DisableAllTouches.Raise();
    EXPECT_TRUE(Core::Activity->IsEntered());
    Core::Plugins->System().EnableAllTouches.Raise();
    EXPECT_FALSE(Core::Activity->IsEntered());
}

TEST_F(ActivityStateTest, ShowsTheOverlayWhileTheGameIsInItsState) {
    Activity().Enter(Note("in"));
    EXPECT_EQ(states->wanted, "activity");
    EXPECT_TRUE(overlay->IsHidden());
    states->SwitchTo(states->busy);
    Finish();
    EXPECT_TRUE(overlay->IsVisible());
    Activity().Exit(Note("out"));
    Finish();
    EXPECT_TRUE(overlay->IsHidden());
    EXPECT_EQ(states->left, "activity");
    EXPECT_EQ(events, (std::vector<std::string>{"in yes", "out yes"}));
}

TEST_F(ActivityStateTest, WaitsForTheStartAndForASwitch) {
    states->isStarted = false;
    Activity().Enter(Note("early"));
    Activity().Exit(Note("out"));
    states->Start();
    EXPECT_EQ(states->wanted, "");
    EXPECT_EQ(events, (std::vector<std::string>{"early no", "out yes"}));

    states->isSwitching = true;
    Activity().Enter(Note("in"));
    EXPECT_EQ(states->wanted, "");
    states->SwitchTo(states->playing);
    EXPECT_EQ(states->wanted, "activity");
}

TEST_F(ActivityStateTest, AnExitDuringASwitchIsTakenBackByTheNextUser) {
    Activity().Enter(Note("in"));
    states->isSwitching = true;
    Activity().Exit(Note("out"));
    Activity().Enter(Note("again"));
    EXPECT_EQ(events, (std::vector<std::string>{"out no", "again yes"}));
    states->SwitchTo(states->busy);
    Finish();
    EXPECT_TRUE(overlay->IsVisible());
    EXPECT_EQ(events.back(), "in yes");
}

TEST_F(ActivityStateTest, EachCallerHearsOnceHoweverShortTheActivityWas) {
    Activity().Enter(Note("in"));
    states->SwitchTo(states->busy);
    app.Advance(100ms);
    Activity().Exit(Note("out"));  // while the overlay is appearing
    Finish();
    EXPECT_EQ(events, (std::vector<std::string>{"in no", "out yes"}));
    events.clear();
    Activity().Enter(Note("in"));
    states->isSwitching = true;
    Activity().Exit(Note("out"));  // before the switch to the new state has ended
    states->SwitchTo(states->busy);
    Finish();
    EXPECT_EQ(events, (std::vector<std::string>{"in no", "out no"}));
}

TEST_F(ActivityStateTest, ComesBackAfterAnInterruptionAndIsLeftInTheEnd) {
    Activity().Enter();
    states->SwitchTo(states->busy);
    Finish();
    states->busy.exited.Raise(states->busy);
    Finish();
    EXPECT_TRUE(overlay->IsHidden() && Activity().IsEntered());
    states->wanted = "";
    states->SwitchTo(states->playing);
    EXPECT_EQ(states->wanted, "activity");
    EXPECT_TRUE(overlay->IsVisible());
    states->SwitchTo(states->busy);
    Activity().Exit();
    Finish();
    EXPECT_TRUE(overlay->IsHidden());
    EXPECT_EQ(states->left, "activity");
}

}  // namespace
}  // namespace Veltrane::UI
