#include "platform/android/Android.h"
#include "platform/canvas/Button.h"
#include "platform/input/Input.h"
#include "sdk/services/IConsentService.h"
#include "sdk/services/consent/UsercentricsConsentView.h"
#include "sdk/ui/CoverPage.h"
#include "tests/app/AppFixture.h"

using namespace platform;
using namespace std::chrono_literals;
using namespace Veltrane::Privacy;
using Veltrane::UI::CoverPage;

namespace {

constexpr const char* Statistics = "13eYwrtpI60W-T";
constexpr const char* Friends = "pft4DBR_p";

/// The first start of a player, with the real configuration and pages.
class ConsentPagesTest : public AppFixture {
protected:
    ConsentPagesTest() : AppFixture(Veltrane::VendorBehaviour::Usual) {
        app.Start("Waiting");
        Wait();
    }

    /// Lets time pass until the plug-ins have answered, which they do on threads of their own.
    void Wait() {
        for (int times = 0; times < 4; ++times) {
            app.Advance(1s);
            MainThread::Current().WaitForBackground();
        }
    }
    static CoverPage* Page() { return World::Current().FindAny<CoverPage>(); }
    void Press(const char* key) {
        Page()->At<Button>(key).Clicked.Raise();
        Wait();
    }
    static ConsentStatus StatusOf(const char* service) {
        return Core::GetService<IConsentService>()->GetConsentStatus(service);
    }
};

TEST_F(ConsentPagesTest, AsksOnceAndKeepsTheAnswer) {
    ASSERT_TRUE(Page());
    Press("Dialog/Refuse");
    EXPECT_FALSE(Page());
    EXPECT_EQ(StatusOf(Statistics), ConsentStatus::Denied);

    auto again = Core::GetService<IConsentService>()->AskForConsentAsync(ConsentType::Legal);
    Wait();
    EXPECT_TRUE(again.IsDone());
    EXPECT_FALSE(Page());
}

/// The SDK's own request and those of the program wait for the same page.
TEST_F(ConsentPagesTest, AnswersEachRequest) {
    auto consent = Core::GetService<IConsentService>();
    auto first = consent->AskForConsentAsync(ConsentType::Legal);
    auto second = consent->AskForConsentAsync(ConsentType::Legal);
    Wait();
    auto details = consent->OpenConsentManagementAsync();
    Press("Panel/Close");
    EXPECT_FALSE(details.IsDone()) << "there is no answer yet";
    Press("Dialog/Agree");
    EXPECT_FALSE(Page());
    EXPECT_TRUE(first.IsDone() && second.IsDone() && details.IsDone());
    EXPECT_TRUE(consent->DidAskForConsent(ConsentType::All)) << "the SDK hasn't gone on after its question";
}

TEST_F(ConsentPagesTest, AnswersTheSdkThatRunsAfterARestart) {
    Core::Deinitialize([] { Core::Initialize(); });
    Wait();
    ASSERT_TRUE(Page());
    Press("Dialog/Agree");
    EXPECT_FALSE(Page());
    EXPECT_EQ(StatusOf(Statistics), ConsentStatus::Granted);
}

/// While the details are open, the player may still change his stored answer. So the restarted SDK has to
/// wait until he closes them.
TEST_F(ConsentPagesTest, AnswersTheSdkThatHasRestartedBehindTheDetails) {
    Press("Dialog/Agree");
    for (auto [key, expected] : {std::pair("Panel/Close", ConsentStatus::Granted),
                                 {"Panel/Content/Refuse", ConsentStatus::Denied}}) {
        Core::GetService<IConsentService>()->OpenConsentManagementAsync().Detach();
        Core::Deinitialize([] { Core::Initialize(); });
        Wait();
        EXPECT_FALSE(Core::GetService<IConsentService>()->DidAskForConsent(ConsentType::Legal));
        Press(key);
        EXPECT_FALSE(Page());
        EXPECT_EQ(StatusOf(Statistics), expected);
    }
}

/// The first key press only shows which control is chosen.
TEST_F(ConsentPagesTest, KeysOfAKeyboardChooseAndAnswer) {
    for (auto key : {Key::Enter, Key::Right, Key::Right}) {
        Input::Current().Tap(key);
        Wait();
    }
    ASSERT_TRUE(Page());
    Input::Current().Tap(Key::Enter);
    Wait();
    EXPECT_FALSE(Page());
    EXPECT_EQ(StatusOf(Statistics), ConsentStatus::Granted);
}

TEST_F(ConsentPagesTest, EachServiceCanBeChosenAndChangedLater) {
    Press("Dialog/Details");
    Press("Panel/Content/List/Entries/Statistics/Toggle");
    Press("Panel/Close");  // back to the question
    Press("Dialog/Details");
    Press("Panel/Content/List/Entries/Friends/Toggle");
    Press("Panel/Content/Save");
    EXPECT_EQ(StatusOf(Statistics), ConsentStatus::Denied);
    EXPECT_EQ(StatusOf(Friends), ConsentStatus::Granted);

    Core::GetService<IConsentService>()->OpenConsentManagementAsync().Detach();
    Press("Panel/Content/List/Entries/Friends/Toggle");
    Press("Panel/Close");
    EXPECT_FALSE(Page());
    EXPECT_EQ(StatusOf(Friends), ConsentStatus::Granted);
}

/// If the plug-in is asked before the SDK runs, it opens its question once the SDK has started. The
/// question doesn't come again after a restart.
TEST(EarlyConsentTest, ComesOnce) {
    Veltrane::Vendors vendors{Veltrane::VendorBehaviour::Usual};
    TestApp app;
    auto pass = [&] {
        for (int i = 0; i < 4; ++i) {
            app.Advance(1s);
            MainThread::Current().WaitForBackground();
        }
    };
    ProvideAssets();
    Core::Reset();
    ConnectGame(app);
    auto config = *Resources::Current().LoadText("Core/config");
    constexpr std::string_view Automatic = "\"initializeCoreAutomatically\": true";
    config.replace(config.find(Automatic), Automatic.size(), "\"initializeCoreAutomatically\": false");
    Resources::Current().Provide("Core/config", config);

    constexpr auto Plugin = UsercentricsConsentView::JavaProxyClassName;
    auto listener = std::make_shared<JavaProxy>(
        "Listener", JavaProxy::Methods{{"ResponseReceived", [](auto&) { return JavaValue(); }}});
    auto isForced = true;
    Android::Current()
        .Class(Plugin)
        ->Get<JavaRef>("getInstance")
        ->Call("showFirstLayerIfNeeded", {listener, false, 0, isForced});
    pass();
    auto page = [] { return World::Current().FindAny<CoverPage>(); };
    EXPECT_FALSE(page());
    Core::Initialize();
    ASSERT_TRUE(page());
    pass();
    page()->At<Button>("Dialog/Agree").OnSubmit();
    pass();
    EXPECT_FALSE(page());
    Core::Deinitialize();
    Core::Initialize();
    pass();
    EXPECT_FALSE(page());
    Core::Reset();
}

}  // namespace
