#include <chrono>
#include <gmock/gmock.h>

#include "platform/app/App.h"
#include "platform/canvas/Button.h"
#include "platform/core/EngineLog.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/ConnectSdk.h"
#include "sdk/ads/mediation/MediationUtils.h"
#include "sdk/config/ConfigTools.h"
#include "sdk/core/Core.h"
#include "sdk/core/TesterContract.h"
#include "sdk/tester/BuiltInFoldouts.h"
#include "sdk/ui/CoverPage.h"
#include "sdk/ui/IUIService.h"
#include "sdk/vendors/Vendors.h"
#include "tests/program/LemonadeStand.h"
#include "tests/support/FilledSection.h"
#include "tests/support/TestFolder.h"

using namespace platform;
using namespace std::chrono_literals;
using Veltrane::VendorBehaviour;
using Veltrane::UI::CoverPage;

namespace {

/// One run of the program. Creating another one with the same folder restarts it with the stored data.
class Program {
public:
    explicit Program(const TestFolder& folder, VendorBehaviour behaviour = VendorBehaviour::Usual)
        : vendors(behaviour), app(SetupIn(folder)) {
        Core::Reset();
        Veltrane::Advertisements::Mediation::MediationUtils::Reset();
        Veltrane::ConnectSdk(app, VELTRANE_CONFIG_HASH);
        Lemonade::RegisterLemonadeTypes(TypeRegistry::Instance());
        EXPECT_TRUE(app.Start("Stand"));
        Pass(2s);
    }
    ~Program() { Core::Reset(); }

    void Pass(std::chrono::milliseconds duration) {
        constexpr auto Frame = 20ms;
        for (; duration > 0ms; duration -= Frame) {
            time->Advance(Frame);
            app.BeginFrame();
            app.EndFrame();
            MainThread::Current().WaitForBackground();  // vendors answer on threads of their own
        }
    }
    void Press(const char* button) {
        World::Current().FindByName(button)->Find<Button>()->OnSubmit();
        Pass(1s);
    }

    /// Ends the program as a player does, so that the SDK saves its data.
    void Quit() {
        app.Quit();
        Pass(20ms);
    }

private:
    AppSetup SetupIn(const TestFolder& folder) {
        AppSetup setup({.name = "Lemonade",
                        .maker = "Lemonade stands",
                        .packageId = "com.example.lemonade",
                        .version = "1.0"});
        auto manual = std::make_unique<ManualTime>();
        time = manual.get();
        setup.time = std::move(manual);
        setup.randomSeed = 1;
        setup.device = {};
        setup.assets = PROGRAM_ASSETS;
        setup.roots = {folder / "data", folder / "persistent", folder / "cache", folder / "streaming"};
        setup.storageFile = folder / "storage";
        return setup;
    }

    Veltrane::Vendors vendors;
    ManualTime* time = nullptr;
    App app;
};

class ProgramTest : public testing::Test {
protected:
    ~ProgramTest() override {
        EXPECT_THAT(log.Texts(LogLevel::Error), testing::IsEmpty());
        auto isMissingText = testing::HasSubstr("not found in localization data");
        EXPECT_THAT(log.Texts(LogLevel::Warning), testing::Each(testing::Not(isMissingText)));
    }

    TestFolder folder;
    LogCapture log;
};

TEST_F(ProgramTest, AVideoPaysAndTheMoneyIsThereAfterANewStart) {
    {
        Program program(folder);
        ASSERT_TRUE(Core::IsInitialized());
        program.Press("Agree");  // on the page that asks for consent: without an answer, no video is shown
        program.Press("Sell");
        EXPECT_EQ(Core::Stand->Coins(), 2);

        program.Press("Video");
        program.Press("Video");  // impatiently, while it loads
        program.Pass(5s);
        auto page = World::Current().FindAny<CoverPage>();
        ASSERT_TRUE(page) << "no video";
        program.Pass(40s);
        page->At<Button>("Close/Key").OnSubmit();
        program.Pass(1s);
        EXPECT_EQ(Core::Stand->Coins(), 2 + 50);
    }
    Program again(folder);
    EXPECT_EQ(Core::Stand->Coins(), 2 + 50);
}

TEST_F(ProgramTest, TheTestersOverlayClearsTheMoney) {
    auto sellAndClear = [](Program& program) {
        program.Press("Agree");
        program.Press("Sell");
        Veltrane::TesterGUI::CleanupFoldout section;
        FilledSection(section).Press("Clear stored values");
        EXPECT_EQ(Core::Stand->Coins(), 0);
    };
    {
        Program program(folder);
        sellAndClear(program);
        program.Quit();
    }
    {
        Program program(folder);
        EXPECT_EQ(Core::Stand->Coins(), 0) << "saved again at the end";
        sellAndClear(program);
        program.Press("Sell");
    }
    Program again(folder);
    EXPECT_EQ(Core::Stand->Coins(), 2) << "earned after clearing";
}

TEST_F(ProgramTest, EachKindOfWindowOpens) {
    Program program(folder);
    program.Press("Agree");
    for (std::string key : {"Stand", "Recipes", "Fruit", "Sign", "Loading", "Activity", "MessageDialog"}) {
        auto window = Core::UI->GetWindow(key);
        ASSERT_TRUE(window) << key;
        auto wasShown = false;
        auto shown = Core::UI->WindowShown().Add([&](auto&) { wasShown = true; });
        if (!window->IsVisible()) window->Show();
        program.Pass(1s);
        EXPECT_TRUE(wasShown || window->IsVisible()) << key;
        shown.Disconnect();
        if (key != "Stand") window->Hide();
        program.Pass(1s);
    }
}

TEST_F(ProgramTest, TheTestersOverlayOpens) {
    Program program(folder);
    program.Press("Agree");
    auto overlay = Core::GetService<Veltrane::TesterGUI::ITesterGUIService>();
    ASSERT_TRUE(overlay);
    overlay->Show();
    EXPECT_TRUE(overlay->IsVisible());
}

/// The keyboard works the windows, as in the game.
TEST_F(ProgramTest, EnterPressesTheMainButton) {
    Program program(folder);
    program.Press("Agree");
    Input::Current().Tap(Key::Enter);
    program.Pass(1s);
    EXPECT_EQ(Core::Stand->Coins(), 2);
}

/// Some players kill the program instead of answering. That must not look as if a patch had crashed it.
TEST_F(ProgramTest, TheQuestionForConsentPausesTheTrialOfAPatch) {
    Program program(folder);
    program.Pass(1s);
    EXPECT_TRUE(Veltrane::ConfigTools::IsTrialPaused());
    program.Press("Agree");
    EXPECT_FALSE(Veltrane::ConfigTools::IsTrialPaused());
}

TEST_F(ProgramTest, RunsAlsoWhenAllVendorsFail) {
    {
        Program program(folder, VendorBehaviour::Failing);
        ASSERT_TRUE(Core::IsInitialized());
        program.Press("Sell");
        EXPECT_EQ(Core::Stand->Coins(), 2);
    }
    log.Clear();  // the vendors' errors
}

}  // namespace
