#include <gmock/gmock.h>

#include "platform/core/TypeSource.h"
#include "sdk/core/ServiceAttributes.h"
#include "tests/sdk/ui/UITest.h"

namespace Veltrane::UI {
namespace {

/// Starts before the window manager, which can't do without it, and takes as long as the test wants.
class SlowService : public AsyncCoreService {
public:
    static void Describe(TypeBuilder<SlowService>& type) {
        type.With(RequiredServicesAttribute{}).With(ServiceInitializationConfigurationAttribute{true});
    }
    static inline bool isSlow = false;
    static inline std::function<void(bool)> report;

protected:
    void Initialize(std::function<void(bool)> callback) override {
        report = callback;
        if (!isSlow) report(true);
    }
    void Deinitialize(std::function<void()> callback) override { callback(); }
};

class SlowStartTest : public UITest {
protected:
    SlowStartTest() {
        TypeRegistry::Instance().Add<SlowService, AsyncCoreService>("Tests.SlowService");
        Core::Reset();
        SlowService::isSlow = true;
        Core::Initialize();
        ui = Core::UI;
    }
    ~SlowStartTest() override {
        SlowService::isSlow = false;
        SlowService::report = nullptr;
    }

    void CallEverything() {
        auto object = World::Current().Create("Early");
        auto window = object->Add<StandardWindow>();
        window->key = "Early";
        ui->RegisterWindow(*window);
        EXPECT_FALSE(ui->GetWindow("Early"));
        EXPECT_TRUE(ui->GetWindows().empty());
        EXPECT_FALSE(ui->GetWindow<IWindow>());
        EXPECT_FALSE(ui->ShowWindow("Early"));
        EXPECT_FALSE(ui->HideWindow("Early"));
        EXPECT_FALSE(ui->LoadAndRegisterWindow("UI/Window"));
        EXPECT_FALSE(ui->GetCurrentFocusedWindow());
        EXPECT_FALSE(ui->GetTopHistoryWindow());
        EXPECT_TRUE(ui->GetWindowsHistory().empty());
        EXPECT_FALSE(ui->HideCurrentFocusedWindow());
        EXPECT_FALSE(ui->IsHistoryInTransition() || ui->IsFocusInTransition() || ui->IsShrankToSafeArea());
        EXPECT_FALSE(ui->WindowsPools().GetWindowPool(*window));
        EXPECT_THROW(ui->WindowsPools().GetPooledWindowInstance(*window), ArgumentError);
        ui->PushWindowToHistory("Early");
        ui->RemoveWindowFromHistory(*window);
        ui->DropWindowsFromGroup("");
        ui->LookForNewWindows();
        ui->CleanUpCanvases();
        ui->Layer();
        ui->Camera();
        Core::RequestBack();
        window->Show();
        window->Hide();
        window->Drop();
        ui->UnregisterWindow(window);
        ui->UnloadAndUnregisterWindow(window);
    }
};

TEST_F(SlowStartTest, NothingIsFoundOrShownBeforeTheWindowManagerHasStarted) {
    ASSERT_TRUE(ui && Core::IsInitializing());
    std::vector<std::string> shown;
    ui->WindowShown().Add([&](IWindow& window) { shown.push_back(window.Key()); });
    CallEverything();
    app.Advance(1s);
    SlowService::report(true);
    ASSERT_TRUE(Core::IsInitialized());
    EXPECT_EQ(ui, Core::UI);
    Make<StandardWindow>("Late").Show();
    Finish();
    EXPECT_EQ(shown, std::vector<std::string>{"Late"});
}

TEST_F(SlowStartTest, NorAfterAFailedStart) {
    SlowService::report(false);
    EXPECT_FALSE(Core::IsInitialized() || Core::IsInitializing());
    ASSERT_TRUE(ui);
    CallEverything();
    app.Advance(1s);
    SlowService::isSlow = false;
    Core::Initialize();
    EXPECT_TRUE(Core::IsInitialized());
}

/// A window whose author made mistakes.
class FaultyWindow : public StandardWindow {
public:
    static inline std::function<void(FaultyWindow&)> onInitialize, onDeinitialize, onShow, onHide;

protected:
    void ExecuteShow(const ShowArgs& args) override {
        if (onShow) onShow(*this);
        StandardWindow::ExecuteShow(args);
    }
    void ExecuteHide(const HideArgs& args) override {
        if (onHide) onHide(*this);
        StandardWindow::ExecuteHide(args);
    }
    void Initialize() override {
        if (onInitialize) onInitialize(*this);
    }
    void Deinitialize() override {
        if (onDeinitialize) onDeinitialize(*this);
    }
};

class FaultyWindowTest : public UITest {
protected:
    FaultyWindowTest() {
        AddComponent<FaultyWindow, StandardWindow>(TypeRegistry::Instance(), "Tests.FaultyWindow");
    }
    ~FaultyWindowTest() override {
        for (auto call : {&FaultyWindow::onInitialize, &FaultyWindow::onDeinitialize, &FaultyWindow::onShow,
                          &FaultyWindow::onHide}) {
            *call = nullptr;
        }
    }

    /// Creates windows below a common group, as in a scene.
    void MakeGroup(std::initializer_list<const char*> keys) {
        auto group = World::Current().CreateInactive("Group");
        for (auto key : keys) World::Current().Create(key, group)->Add<FaultyWindow>()->key = key;
        group->Add<WindowGroup>();
        group->SetActive(true);
        ui->LookForNewWindows();
    }
    static void Fail(FaultyWindow& window) {
        if (window.key != "Sound") throw std::runtime_error("the author's fault");
    }
};

TEST_F(FaultyWindowTest, CostsTheOthersNothing) {
    FaultyWindow::onInitialize = FaultyWindow::onDeinitialize = Fail;
    MakeGroup({"First", "Sound", "Last"});
    for (auto key : {"First", "Sound", "Last"}) {
        ASSERT_TRUE(ui->GetWindow(key)) << key;
        EXPECT_EQ(ui->GetWindow(key)->IsInitialized(), std::string(key) == "Sound");
    }
    ui->ShowWindow("Sound");
    Finish();
    EXPECT_TRUE(ui->GetWindow("Sound")->IsVisible());

    FaultyWindow::onInitialize = nullptr;
    MakeGroup({"Well begun"});
    Core::Deinitialize();
    EXPECT_FALSE(Core::IsInitialized());
    EXPECT_THAT(log.Texts(LogLevel::Error),
                ::testing::ElementsAre(::testing::HasSubstr("'First'"), ::testing::HasSubstr("'Last'"),
                                       ::testing::HasSubstr("'Well begun'")));
}

TEST_F(FaultyWindowTest, WindowsThatComeWhileTheManagerIsStoppedAreFoundByItsNextStart) {
    auto clearServiceInstances = false;
    Core::ShutDown(clearServiceInstances);
    app.Advance(1s);
    MakeGroup({"Late"});
    app.Advance(1s);
    Core::Initialize();
    EXPECT_TRUE(Core::UI->GetWindow("Late"));
}

TEST_F(FaultyWindowTest, PreloadedItDoesNotStopTheStart) {
    Resources::Current().Provide(
        "Faulty",
        R"({"name":"Faulty","components":[{"Platform.Rectangle":{}},{"Tests.FaultyWindow":{"key":"Faulty"}}]})");
    FaultyWindow::onInitialize = Fail;
    Start(R"({"UI":{"predefinedWindowsConfiguration":{"preloadedWindowsTemplatesPaths":["Faulty"]}}})");
    EXPECT_TRUE(ui->GetWindow("Faulty"));
}

TEST_F(FaultyWindowTest, OthersShowAfterItsShowOrHideFailed) {
    MakeGroup({"A", "B"});
    auto& other = Make<StandardWindow>("Other");
    auto failures = 0;
    auto fail = [&] { ++failures; };
    FaultyWindow::onShow = Fail;
    ui->GetWindow("A")->Show({}, fail);
    Finish();
    EXPECT_EQ(failures, 1);
    other.Show();
    Finish();
    EXPECT_TRUE(other.IsVisible());

    FaultyWindow::onShow = nullptr;
    ui->GetWindow("B")->Show();
    Finish();
    EXPECT_TRUE(ui->GetWindow("B")->IsVisible());
    FaultyWindow::onHide = Fail;
    ui->GetWindow("B")->Hide({}, fail);
    Finish();
    EXPECT_EQ(failures, 2);
    EXPECT_TRUE(ui->GetWindow("B")->IsHidden());
    EXPECT_TRUE(other.IsVisible()) << "it was below";
}

/// A listener may react to the window before the window's own code fails.
TEST_F(FaultyWindowTest, WhatWasAskedOfItDuringAFailedStepIsDone) {
    MakeGroup({"A"});
    auto window = ui->GetWindow("A");
    window->ShowWithoutTransition();
    ASSERT_TRUE(window->IsVisible());
    auto shows = 0, failures = 0;
    FaultyWindow::onHide = [&](FaultyWindow& hiding) {
        hiding.ShowWithoutTransition([&] { ++shows; }, [&] { ++failures; });
        throw std::runtime_error("the author's fault");
    };
    window->Hide();
    Finish();
    EXPECT_TRUE(window->IsVisible());
    EXPECT_EQ(shows, 1);
    EXPECT_EQ(failures, 0);
}

/// Windows are destroyed while the window manager goes through all of them.
TEST_F(FaultyWindowTest, WindowsMayDestroyEachOther) {
    auto destroyOthers = [this](FaultyWindow& window) {
        for (auto other : ui->GetWindows()) {
            if (other != &window) other->Owner().Destroy();
        }
    };
    FaultyWindow::onInitialize = destroyOthers;
    MakeGroup({"A", "B", "C"});
    Finish();
    EXPECT_TRUE(ui->GetWindows().empty());

    FaultyWindow::onInitialize = nullptr;
    MakeGroup({"D", "E", "F"});
    FaultyWindow::onDeinitialize = destroyOthers;
    ui->UnregisterWindow(ui->GetWindow("E"));
    Finish();
    EXPECT_TRUE(ui->GetWindows().empty());
}

}  // namespace
}  // namespace Veltrane::UI
