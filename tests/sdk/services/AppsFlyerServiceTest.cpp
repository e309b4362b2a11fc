#include "tests/sdk/services/ServicesTest.h"

namespace Veltrane::Attribution::AppsFlyer {
namespace {

class AppsFlyerServiceTest : public ServicesTest {
protected:
    IAttributionService& Service() { return *Core::GetService<IAttributionService>(); }
    void AnswerAll() {
        AnswerConsent(Decision("a", false));
        AnswerIdentifier(true);
        app.Advance(0s);
    }
};

TEST_F(AppsFlyerServiceTest, StartsOnceAllWasAskedWhateverTheAnswer) {
    Start();
    Service().StartAttributionProvider();
    EXPECT_THAT(attribution.calls, ElementsAre("Initialize  com.veltrane.game", "SubscribeToDeepLinks"));
    Answer(analytics, "AppInstanceIdReceived", {"42"});
    int starts = 0;
    Service().AttributionProviderStarted.Add([&] { ++starts; });
    AnswerAll();
    Service().StartAttributionProvider();
    EXPECT_EQ(starts, 1);
    EXPECT_THAT(attribution.calls, ElementsAre("Initialize  com.veltrane.game", "SubscribeToDeepLinks",
                                               "SetCustomerUserId 42", "Start"));
    auto push = World::Current().FindByName("Push")->Find<Firebase::AndroidFirebaseMessagingComponent>();
    push->CallByName("OnTokenFetchSucceeded", "token");
    EXPECT_EQ(attribution.calls.back(), "SetUninstallToken token");
}

TEST_F(AppsFlyerServiceTest, TheGamesOwnUserIdIsPreferredAndMayBeWaitedFor) {
    for (auto isRequired : {false, true}) {
        attribution.calls.clear();
        Start(std::string(Asking) + R"(,"appsFlyer":{"startRequiresCustomUserId":)" +
              (isRequired ? "true}" : "false}"));
        Answer(analytics, "AppInstanceIdReceived", {"42"});
        if (isRequired) AnswerAll();
        EXPECT_THAT(attribution.calls, Not(Contains("Start")));
        Service().SetCustomUserId("me");
        if (!isRequired) AnswerAll();
        EXPECT_THAT(attribution.calls, ElementsAre("Initialize  com.veltrane.game", "SubscribeToDeepLinks",
                                                   "SetCustomerUserId me", "Start"));
        Core::Reset({&TypeOf<Privacy::ConsentService>(), &TypeOf<AppsFlyerService>(),
                     &TypeOf<Firebase::FirebaseService>(), &TypeOf<Metadata::ApplicationMetadataService>(),
                     &TypeOf<AdvertisingId::AndroidAdvertisingIdService>()});
    }
}

TEST_F(AppsFlyerServiceTest, KnowsAfterARestartWhatTheKitHasSaid) {
    attribution.reader = [](const std::string& json) {
        if (json == "?") throw std::runtime_error("unreadable");
        return AttributionKit::Data{{"media_source", json}};
    };
    Start();
    AnswerAll();
    int received = 0;
    Service().ConversionDataReceived.Add([&](auto&) { ++received; });
    for (std::string text : {"friends", "?"}) {
        std::thread([&] { attribution.ConversionDataSuccess.Raise(text); }).join();
        // Not received yet: events arrive on the main thread, in the next frame.
        EXPECT_EQ(received, text == "?" ? 1 : 0);
        app.Advance(0s);
    }
    EXPECT_EQ(received, 2);
    Core::ShutDown(true);
    app.Advance(20ms);
    Start();
    EXPECT_TRUE(Service().IsAttributionProviderStarted());
    EXPECT_EQ(Service().ConversionDataStatus(), ConversionStatus::Received);
    EXPECT_EQ(Service().ConversionData()->Find("media_source")->As<std::string>(), "friends");
}

TEST_F(AppsFlyerServiceTest, KeepsWhatTheKitSaysWhileTheSdkIsStopped) {
    attribution.reader = [](const std::string& json) { return AttributionKit::Data{{"media_source", json}}; };
    Start();
    Core::ShutDown(true);
    app.Advance(20ms);
    std::thread([&] {
        attribution.ConversionDataSuccess.Raise("friends");
        AttributionKit::DeepLink link;
        link.status = AttributionKit::DeepLink::Status::Found;
        attribution.DeepLinkReceived.Raise(link);
    }).join();
    app.Advance(20ms);
    Start();
    EXPECT_EQ(Service().DeepLinkDataStatus(), DeepLinkStatus::Found);
    EXPECT_EQ(Service().ConversionDataStatus(), ConversionStatus::Received);
    EXPECT_EQ(Service().ConversionData()->Find("media_source")->As<std::string>(), "friends");
}

TEST_F(AppsFlyerServiceTest, GivesTheKitATokenThatComesAfterARestart) {
    Start();
    AnswerAll();
    Core::ShutDown(true);
    app.Advance(20ms);
    Start();
    auto push = World::Current().FindByName("Push")->Find<Firebase::AndroidFirebaseMessagingComponent>();
    push->CallByName("OnTokenFetchSucceeded", "token");
    EXPECT_EQ(attribution.calls.back(), "SetUninstallToken token");
}

TEST_F(AppsFlyerServiceTest, TellsOfPurchasesOnlyWhatTheKitDoesNotSee) {
    Resources::Current().Provide("Core/BuildDefines/platformInfo", "3");
    for (auto store : {2, 3}) {
        Start(std::string(Asking) + R"(,"appsFlyer":{"storeVariant":)" + std::to_string(store) + "}");
        attribution.calls.clear();
        Service().TrackPurchase(1.5, "EUR", "gold");
        if (store == 2) {
            EXPECT_THAT(attribution.calls, IsEmpty());
        } else {
            EXPECT_THAT(attribution.calls, ElementsAre("af_purchase af_currency=EUR af_revenue=1.5 "
                                                       "af_quantity=1 af_content_id=gold"));
        }
        Core::Reset({&TypeOf<Privacy::ConsentService>(), &TypeOf<AppsFlyerService>(),
                     &TypeOf<Metadata::ApplicationMetadataService>(),
                     &TypeOf<AdvertisingId::AndroidAdvertisingIdService>()});
    }
}

TEST_F(AppsFlyerServiceTest, GivesRevenueTheKitsNumberForTheMediation) {
    Start();
    attribution.calls.clear();
    for (auto mediation :
         {AdRevenueMediation::PrimaryMediation, AdRevenueMediation::Direct, AdRevenueMediation::Other}) {
        Service().LogAdRevenue("net", mediation, 1, "USD", {});
    }
    EXPECT_THAT(attribution.calls, ElementsAre("LogAdRevenue net 2 USD", "LogAdRevenue net 14 USD"));
}

}  // namespace
}  // namespace Veltrane::Attribution::AppsFlyer
