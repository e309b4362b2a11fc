#include "sdk/services/consent/VendorConsent.h"
#include "tests/sdk/services/ServicesTest.h"

namespace Veltrane::Firebase {
namespace {

class FirebaseServiceTest : public ServicesTest {
protected:
    IFirebaseService& Service() { return *Core::GetService<IFirebaseService>(); }
};

TEST_F(FirebaseServiceTest, GivesEachParameterItsTypeAndLeavesOutTheOthers) {
    Start();
    calls.clear();
    Service().LogEvent("start", {{"bool", true},
                                 {"int", 5},
                                 {"long", int64_t(6)},
                                 {"float", 0.5f},
                                 {"double", 0.25},
                                 {"text", "x"},
                                 {"none", nullptr},
                                 {"unsigned", 7u}});
    EXPECT_THAT(calls, ElementsAre("Bundle.putBoolean(bool, true)", "Bundle.putInt(int, 5)",
                                   "Bundle.putLong(long, 6)", "Bundle.putFloat(float, 0.5)",
                                   "Bundle.putDouble(double, 0.25)", "Bundle.putString(text, x)",
                                   "Bundle.putString(none, )", "Analytics.logEvent(start, Bundle)"));
}

TEST_F(FirebaseServiceTest, SendsSomeEventsOncePerInstallation) {
    Start();
    for (int times = 0; times < 2; ++times) Service().LogEventOnce("x");
    EXPECT_EQ(std::ranges::count(calls, "Analytics.logEvent(x)"), 1);
    EXPECT_EQ(Storage::Current().GetInt("event_x_tracked"), 1);
}

TEST_F(FirebaseServiceTest, CutsLongPropertiesBetweenCharacters) {
    Start();
    calls.clear();
    std::string most(36, 'a');
    Service().SetUserPropertyString("p", most);
    Service().SetUserPropertyString("p", most + "b");
    Service().SetUserPropertyString("p", most.substr(1) + "\U0001F600");
    Service().SetUserPropertyString("p", std::nullopt);
    EXPECT_THAT(calls, ElementsAre("Analytics.setUserProperty(p, " + most + ")",
                                   "Analytics.setUserProperty(p, " + most + ")",
                                   "Analytics.setUserProperty(p, " + most.substr(1) + ")",
                                   "Analytics.setUserProperty(p, )"));
}

TEST_F(FirebaseServiceTest, FollowsTheUsersConsentAlsoAfterARestart) {
    for (auto isGranted : {true, false}) {
        calls.clear();
        Start();
        EXPECT_THAT(calls, Not(Contains(testing::StartsWith("Analytics.setConsent")))) << "not known yet";
        calls.clear();
        AnswerConsent(Decision(Privacy::Templates::Analytics, isGranted) + "," +
                      Decision(Privacy::Templates::PersonalisedAds, !isGranted));
        AnswerIdentifier(false);
        auto text = [](bool flag) { return std::string(flag ? "true)" : "false)"); };
        EXPECT_THAT(calls, Contains("Analytics.setConsent(" + text(isGranted)));
        EXPECT_THAT(calls, Contains("Analytics.setUserProperty(allow_personalized_ads, " + text(!isGranted)));
        EXPECT_THAT(calls, Contains("FCrashlytics.setCrashlyticsCollectionEnabled(" + text(isGranted)));
        EXPECT_THAT(calls, Contains("NativeFirebaseInAppMessaging.setAutomaticDataCollectionEnabled(" +
                                    text(isGranted)));
        EXPECT_EQ(dynamic_cast<Privacy::IConsentConsumer&>(Service()).HasConsent(), isGranted);
        Core::ShutDown(true);
        app.Advance(20ms);
    }
}

TEST_F(FirebaseServiceTest, KeepsAnIdentifierThatComesBeforeTheService) {
    Start();
    Core::ShutDown(true);
    Answer(analytics, "AppInstanceIdReceived", {"42"});
    Start();
    EXPECT_EQ(Service().AppInstanceId(), "42");
}

TEST_F(FirebaseServiceTest, AMissingPluginOnlyCostsItsEvents) {
    android.AddClass(AndroidFirebase::FirebaseAnalyticsJavaClass,
                     {{"getInstance", [](auto&) -> JavaValue { throw JavaError("broken"); }}});
    Resources::Current().Provide(
        "Core/config", R"({"servicesFacade":{"initializeCoreAutomatically":false,)"
                       R"("ignoredInitializationFailureTypes":["Veltrane.Firebase.FirebaseService"]}})");
    Core::Initialize();
    EXPECT_TRUE(Core::IsInitialized());
    calls.clear();
    Service().LogEvent("lost");
    Service().LogEventOnce("later");
    EXPECT_THAT(calls, IsEmpty());
    EXPECT_FALSE(Storage::Current().Has("event_later_tracked"));
}

}  // namespace
}  // namespace Veltrane::Firebase
