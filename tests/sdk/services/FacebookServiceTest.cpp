#include "sdk/services/consent/VendorConsent.h"
#include "tests/sdk/services/ServicesTest.h"

namespace Veltrane::Facebook {
namespace {

class FacebookServiceTest : public ServicesTest {
protected:
    IFacebookService& Service() { return *Core::GetService<IFacebookService>(); }
    void AnswerAll() {
        AnswerConsent(Decision(Privacy::Templates::SocialNetwork, false));
        AnswerIdentifier(true);
        app.Advance(0s);
    }
};

TEST_F(FacebookServiceTest, EventsWaitForTheKitAndPurchasesAreLost) {
    Start();
    Service().LogEvent("first");
    Service().LogPurchase(1, "EUR");
    Service().LogCompletedTutorial("t", false);
    Service().InitializeSdk();  // the game may start it before the user's consent
    Service().InitializeSdk();
    AnswerAll();
    bool isQueueSent = false;
    Service().SdkInitialized.Add(
        [&] { isQueueSent = network.calls.back() == "fb_mobile_tutorial_completion"; });
    network.ready();
    EXPECT_TRUE(isQueueSent);
    EXPECT_THAT(network.calls,
                ElementsAre("Initialize ", "SetAutomaticEvents off", "SetAdvertiserTracking off",
                            "ActivateApp", "first", "fb_mobile_tutorial_completion"));
}

TEST_F(FacebookServiceTest, StartsWhenTheIdentifiersConsentIsSettledAndOutlivesARestart) {
    Start();
    EXPECT_THAT(network.calls, IsEmpty());
    AnswerAll();
    EXPECT_THAT(network.calls, ElementsAre("Initialize "));
    Service().LogEvent("before");
    Core::ShutDown(true);
    app.Advance(20ms);
    network.ready();  // while the SDK is down
    Start();
    EXPECT_EQ(network.calls.back(), "before");
    EXPECT_EQ(std::ranges::count(network.calls, "Initialize "), 1);
}

TEST_F(FacebookServiceTest, TheKitHearsWhenTheUserChangesHisMind) {
    Start();
    AnswerAll();
    network.ready();
    AddPlugin(Privacy::UsercentricsConsentView::JavaProxyClassName, "showSecondLayer", consent);
    for (auto isGranted : {true, false}) {
        network.calls.clear();
        Core::GetService<Privacy::IConsentService>()->OpenConsentManagementAsync().Detach();
        AnswerConsent(Decision(Privacy::Templates::SocialNetwork, isGranted));
        if (isGranted) {
            EXPECT_THAT(network.calls, ElementsAre("SetDataProcessingOptions", "SetAutomaticEvents on"));
        } else {
            EXPECT_THAT(network.calls, ElementsAre("SetAutomaticEvents off"));
        }
    }
}

TEST_F(FacebookServiceTest, AGraphRequestMayCarryAPicture) {
    Start();
    WebForm form{.fields = {{"caption", "me"}}, .files = {{"source", "me.png", "image/png", {}}}};
    auto answers = 0;
    auto publish = [&] {
        Service().GraphApiCall("me/photos", HttpMethod::POST, form,
                               [&](auto& result) { answers += result.Cancelled; });
    };
    publish();
    EXPECT_EQ(answers, 0) << "too early";
    network.isInitialized = true;
    publish();
    EXPECT_EQ(answers, 1);
    EXPECT_THAT(network.calls, Contains("POST me/photos me.png"));
}

}  // namespace
}  // namespace Veltrane::Facebook
