#include "sdk/config/Config.h"
#include "sdk/services/consent/VendorConsent.h"
#include "tests/sdk/services/ServicesTest.h"

namespace Veltrane::Firebase {
namespace {

class RemoteConfigTest : public ServicesTest {
protected:
    IFirebaseRemoteConfigService& Service() { return *Core::GetService<IFirebaseRemoteConfigService>(); }
    /// Begins a start that waits for the values.
    void Await(const std::string& nodes = R"("usercentrics":{"settingsId":"old"})") {
        Resources::Current().Provide("Core/config",
                                     R"({"servicesFacade":{"initializeCoreAutomatically":false,
            "waitForRemoteConfig":true,"remoteConfigHandlerTypeName":"Veltrane.Firebase.FirebaseRemoteConfigHandler"},)" +
                                         nodes + "}");
        Core::Initialize();
    }
    void Fetch() {
        Service().FetchRemoteConfig(
            [this](const RemoteValues& values) {
                ++successes;
                received = &values;
            },
            [this] { ++failures; });
        app.Advance(0s);
    }
    long Fetches() { return std::ranges::count(calls, "FirebaseRemoteConfigWrapper.fetch()"); }
    void Deliver(bool isFetched, const Entries& entries) {
        Answer(remote, "FetchSucceeded", {Delivery(isFetched, entries)});
    }

    int successes = 0, failures = 0;
    const RemoteValues* received = nullptr;
};

TEST_F(RemoteConfigTest, ThePatchAmongTheFirstValuesChangesTheConfiguration) {
    Start(std::string(Asking) + R"(,"usercentrics":{"settingsId":"old"})");
    auto node = Core::Config->GetConfigNode<Privacy::Configuration::UsercentricsConfigNode>();
    Deliver(true, {{"CORE_CONFIG_DIFF", R"({"usercentrics":{"settingsId":"new"}})"}});
    EXPECT_EQ(node->settingsId, "new");
}

TEST_F(RemoteConfigTest, TheStartMayWaitForThePatch) {
    Await();
    Answer(remote, "InitializeSucceeded");
    app.Advance(0s);
    EXPECT_EQ(Fetches(), 1);
    EXPECT_FALSE(Core::IsInitialized());
    Deliver(true, {{"CORE_CONFIG_DIFF", R"({"usercentrics":{"settingsId":"new"}})"}});
    EXPECT_TRUE(Core::IsInitialized());
    EXPECT_EQ(Core::Config->GetConfigNode<Privacy::Configuration::UsercentricsConfigNode>()->settingsId,
              "new");
}

TEST_F(RemoteConfigTest, TheStartDoesNotWaitForEver) {
    Await();
    app.Advance(50s);
    EXPECT_FALSE(Core::IsInitialized());
    app.Advance(11s);
    EXPECT_TRUE(Core::IsInitialized());
    Answer(remote, "InitializeSucceeded");
    EXPECT_TRUE(Service().IsFetching());
}

/// The user is asked for his consent only after the start.
TEST_F(RemoteConfigTest, TheStartDoesNotWaitForValuesThatNeedConsent) {
    Await(R"("core_firebaseRemoteConfig":{"delayFetchUntilConsent":true})");
    EXPECT_TRUE(Core::IsInitialized());
}

TEST_F(RemoteConfigTest, AllWhoAskShareOneFetchAndOneMap) {
    Start();  // the start fetches the values, too
    for (int times = 0; times < 3; ++times) Fetch();
    auto awaited = Service().FetchRemoteConfigAsync();
    EXPECT_TRUE(Service().IsFetching());
    EXPECT_EQ(Fetches(), 1);
    Deliver(true, {{"a", "1"}, {"b", "2"}});
    EXPECT_EQ(successes, 3);
    EXPECT_EQ(received, &Service().RemoteConfig());
    EXPECT_TRUE(awaited.IsDone() && awaited.Result() == received);

    std::vector<std::string> keys;
    Service().RemoteConfigUpdated().Add([&](const RemoteValues&, auto& changed) { keys = changed; });
    Answer(remote, "UpdateValues", {Delivery(false, {{"a", "3"}, {"c", "4"}}, {"c", "b"})});
    EXPECT_EQ(*received, (RemoteValues{{"a", "3"}}));
    EXPECT_THAT(keys, ElementsAre("a", "c", "b"));

    Fetch();
    EXPECT_EQ(Fetches(), 2);
    Deliver(false, {});  // the fetch succeeds without new values
    EXPECT_EQ(successes, 4);
}

TEST_F(RemoteConfigTest, ACallbackMayFetchAgainWithoutSilencingTheOthers) {
    Start();
    Deliver(true, {{"a", "1"}});
    auto fetchAgain = [this] { Service().FetchRemoteConfig(nullptr, nullptr); };
    for (auto isAnswered : {true, false}) {
        Service().FetchRemoteConfig([&](auto&) { fetchAgain(); }, fetchAgain);
        Fetch();
        Fetch();
        if (isAnswered) {
            Deliver(false, {});
        } else {
            Answer(remote, "FetchFailed");
        }
        EXPECT_TRUE(Service().IsFetching());
        Deliver(false, {});
    }
    EXPECT_EQ(successes, 2);
    EXPECT_EQ(failures, 2);
}

TEST_F(RemoteConfigTest, AFailureOfAnyKindKeepsTheValues) {
    Start();
    Deliver(true, {{"a", "1"}});
    Fetch();
    Answer(remote, "FetchFailed");
    Fetch();
    Deliver(true, {});
    Fetch();
    Answer(remote, "FetchSucceeded", {std::make_shared<JavaProxy>("Unreadable")});
    Answer(remote, "UpdateValues", {std::make_shared<JavaProxy>("Unreadable")});
    EXPECT_EQ(failures, 3);
    Fetch();
    app.Advance(61s);  // the fetch gets no answer in time
    EXPECT_EQ(failures, 4);
    EXPECT_FALSE(Service().IsFetching());
    EXPECT_EQ(Service().RemoteConfig(), (RemoteValues{{"a", "1"}}));
}

TEST_F(RemoteConfigTest, MayWaitForTheConsentOfTheAnalytics) {
    Start(std::string(Asking) + R"(,"core_firebaseRemoteConfig":{"delayFetchUntilConsent":true})");
    Fetch();
    EXPECT_TRUE(Service().IsFetching());
    EXPECT_EQ(Fetches(), 0);
    AnswerConsent(Decision(Privacy::Templates::Analytics, true));
    AnswerIdentifier(false);
    app.Advance(0s);
    EXPECT_EQ(Fetches(), 1);
    Deliver(true, {{"a", "1"}});
    EXPECT_EQ(successes, 1);
}

TEST_F(RemoteConfigTest, APlugInThatGetsReadyWhileTheSdkIsStoppedServesTheNextStart) {
    Start();
    Core::Deinitialize();
    Answer(remote, "InitializeSucceeded");
    Core::Initialize();
    app.Advance(0s);
    Answer(remote, "InitializeSucceeded");
    Fetch();
    Deliver(true, {{"a", "1"}});
    EXPECT_EQ(successes, 1);
}

TEST_F(RemoteConfigTest, TheEndOfTheSdkCancelsTheFetch) {
    Start();
    Fetch();
    Core::ShutDown(true);
    Deliver(true, {{"a", "1"}});
    EXPECT_EQ(successes + failures, 0);
}

}  // namespace
}  // namespace Veltrane::Firebase
