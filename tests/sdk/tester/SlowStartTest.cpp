#include "sdk/core/ServiceAttributes.h"
#include "sdk/tester/TesterGUIDocumentHandler.h"
#include "tests/sdk/tester/OverlayFixture.h"

namespace Veltrane::TesterGUI {
namespace {

/// Starts before all others, and takes as long as the test wants.
class SlowService : public AsyncCoreService {
public:
    static void Describe(TypeBuilder<SlowService>& type) {
        type.With(RequiredServicesAttribute{}).With(ServiceInitializationConfigurationAttribute{true});
    }
    static inline std::function<void(bool)> report;

protected:
    void Initialize(std::function<void(bool)> callback) override { report = callback; }
    void Deinitialize(std::function<void()> callback) override { callback(); }
};

class SlowStartTest : public OverlayFixture {
protected:
    SlowStartTest() {
        TypeRegistry::Instance().Add<SlowService, AsyncCoreService>("Tests.SlowService");
        Core::Reset({&TypeOf<SlowService>(), &TypeOf<Host::IBehaviourHostService>(),
                     &TypeOf<Host::BehaviourHostService>(), &TypeOf<TesterGUIService>(),
                     &TypeOf<FpsCounterService>(), &TypeOf<TesterGUILauncherService>()});
        Core::Initialize();
    }
    ~SlowStartTest() override { SlowService::report = nullptr; }

    void CallEverything() {
        auto& overlay = Overlay();
        overlay.Show();
        EXPECT_FALSE(overlay.IsVisible());
        TesterGUIDocumentHandler::ShowStatic();
        EXPECT_FALSE(TesterGUIDocumentHandler::IsDocumentVisible());
        overlay.Hide();
        overlay.ShowFPSCounter();
        overlay.PlaceFPSMarker("early");
        overlay.SetFPSPosition({0, 0, 1, 1});
        overlay.HideFPSCounter();
        overlay.DisplayStatus("early");
        auto& counter = *Core::GetService<FpsCounterService>();
        counter.Show();
        EXPECT_FALSE(counter.IsVisible());
        counter.Reset();
        counter.GetAverageOfLastFrameTimes(3);
        Pass(3);
    }
};

TEST_F(SlowStartTest, TheOverlayIsShownOnceTheSdkRuns) {
    auto changes = 0;
    Overlay().OnVisibilityChanged.Add([&](bool) { ++changes; });
    CallEverything();
    SlowService::report(true);
    EXPECT_EQ(changes, 0);
    Overlay().Show();
    EXPECT_TRUE(Overlay().IsVisible());
    EXPECT_EQ(changes, 1);
}

TEST_F(SlowStartTest, AScenesOwnPanelWaitsForTheSdk) {
    World::Current().Create("Testers")->Add<TesterGUIDocumentHandler>()->showOnStart = true;
    Pass(3);
    EXPECT_FALSE(TesterGUIDocumentHandler::IsDocumentVisible());
    SlowService::report(true);
    EXPECT_TRUE(Overlay().IsVisible());
}

TEST_F(SlowStartTest, NorIsItShownAfterAFailedStart) {
    SlowService::report(false);
    ASSERT_FALSE(Core::IsInitialized());
    CallEverything();
}

}  // namespace
}  // namespace Veltrane::TesterGUI
