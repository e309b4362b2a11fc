#include <random>

#include "sdk/services/consent/VendorConsent.h"
#include "tests/sdk/services/ServicesTest.h"

namespace Veltrane {
namespace {

/// The SDK starts and stops while its vendors answer whenever they like: twice, too late, on any thread, or
/// not at all. Listeners meddle, too. Afterwards everything works as if nothing had been.
class RandomVendorsTest : public ServicesTest {
protected:
    using Listeners = std::vector<JavaRef>;

    int Pick(int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); }

    /// Remembers whoever listens to it. Breaks now and then.
    void AddPlugin(const char* name, std::initializer_list<const char*> methods, Listeners& listeners) {
        JavaProxy::Methods members;
        for (auto method : methods) {
            members[method] = [this, &listeners](const JavaArguments& arguments) -> JavaValue {
                if (Pick(100) < percentBroken) throw JavaError("broken");
                if (auto listener = arguments.empty() ? nullptr : std::get_if<JavaRef>(&arguments[0]))
                    listeners.push_back(*listener);
                return {};
            };
        }
        android.AddClass(name, std::move(members));
    }
    void Tell(const Listeners& listeners, const char* method, const JavaArguments& arguments = {}) {
        if (listeners.empty()) return;
        auto& listener = *listeners[listeners.size() - 1 - static_cast<size_t>(Pick(2)) % listeners.size()];
        auto call = [&] { listener.Call(method, arguments); };
        Pick(2) ? std::thread(call).join() : call();
    }
    static std::string Consents(bool isGranted) {
        return "{\"consents\":[" + Decision(Privacy::Templates::Analytics, isGranted) + "]}";
    }
    static void Stop() {
        if (Core::IsInitialized() && !Core::IsDeinitializing()) Core::ShutDown(true);
    }
    /// Called by listeners: does something random to the SDK.
    void Interfere() {
        auto choice = isCalm ? 3 : Pick(4);
        if (choice == 0) Stop();
        if (choice == 1) throw std::runtime_error("A listener has failed.");
        if (choice == 2) Fetch();
    }
    void Fetch() {
        auto service = Core::GetService<Firebase::IFirebaseRemoteConfigService>();
        if (!service) return;
        auto answer = [this, times = std::make_shared<int>(0)] {
            EXPECT_EQ(++*times, 1);
            Interfere();
        };
        service->FetchRemoteConfig([answer](auto&) { answer(); }, answer);
    }
    void Meddle() {
        std::function<void()> deeds[] = {
            [] { Core::Initialize(); },
            [] { Stop(); },
            [this] { app.Advance(Pick(10) ? 20ms : 61s); },
            [this] { Tell(consents, "ResponseReceived", {Consents(Pick(2))}); },
            [this] { Tell(consents, "ResponseFailed", {"no network"}); },
            [this] { Tell(identifiers, "AdvertisingIdInfoReceived", {Pick(2) == 0, "id", {}}); },
            [this] { Tell(remotes, "InitializeSucceeded"); },
            [this] { Tell(remotes, "FetchSucceeded", {Delivery(Pick(2), {{"a", "1"}})}); },
            [this] { Tell(remotes, "FetchFailed"); },
            [this] { Tell(remotes, "UpdateValues", {Delivery(false, {{"a", "2"}}, {"b"})}); },
            [this] { network.ready(); },
            [this] { std::thread([&] { attribution.ConversionDataSuccess.Raise("{}"); }).join(); },
            [this] { Fetch(); },
            [this] {
                auto service = Core::GetService<Privacy::IConsentService>();
                if (!service) return;
                service->ConsentChanged.Add([this](Privacy::ConsentType) { Interfere(); });
                service->AskForConsentAsync(static_cast<Privacy::ConsentType>(Pick(4))).Detach();
            },
            [] {
                if (auto service = Core::GetService<Facebook::IFacebookService>()) service->LogEvent("x");
            },
        };
        deeds[Pick(std::size(deeds))]();
    }

    std::mt19937 random;
    int percentBroken = 0;
    bool isCalm = false;
    Listeners consents, identifiers, remotes;
};

TEST_F(RandomVendorsTest, TheSdkWorksWhateverTheyDid) {
    AddPlugin(Privacy::UsercentricsConsentView::JavaProxyClassName, {"showFirstLayerIfNeeded"}, consents);
    AddPlugin(AdvertisingId::AndroidAdvertisingIdService::NativeClassName, {"fetchAdvertisingIdInfo"},
              identifiers);
    AddPlugin(Firebase::AndroidFirebaseRemoteConfig::FirebaseRemoteConfigJavaClass,
              {"setHostProxyListener", "initialize", "fetch"}, remotes);
    auto facade = R"({"servicesFacade":{"initializeCoreAutomatically":false,"waitForRemoteConfig":true,
        "remoteConfigHandlerTypeName":"Veltrane.Firebase.FirebaseRemoteConfigHandler",
        "ignoredInitializationFailureTypes":["Veltrane.Firebase.FirebaseRemoteConfigService"]},)";
    Resources::Current().Provide("Core/config", facade + std::string(Asking) + "}");
    for (unsigned seed = 0; seed < 15; ++seed) {
        SCOPED_TRACE(seed);
        random.seed(seed);
        percentBroken = Pick(2) * 30;
        isCalm = false;
        for (int times = 0; times < 60; ++times) Meddle();

        percentBroken = 0;
        isCalm = true;
        app.Advance(122s);  // longer than any time limit
        ASSERT_FALSE(Core::IsInitializing());
        Stop();
        app.Advance(20ms);
        Core::Initialize();
        app.Advance(0s);
        Answer(remotes.back(), "InitializeSucceeded");
        Answer(remotes.back(), "FetchSucceeded", {Delivery(true, {{"seed", std::to_string(seed)}})});
        ASSERT_TRUE(Core::IsInitialized());
        EXPECT_EQ(Core::GetService<Firebase::IFirebaseRemoteConfigService>()->RemoteConfig(),
                  (Firebase::RemoteValues{{"seed", std::to_string(seed)}}));
        Answer(consents.back(), "ResponseReceived", {Consents(seed % 2)});
        Answer(identifiers.back(), "AdvertisingIdInfoReceived", {false, "id", {}});
        app.Advance(0s);
        EXPECT_EQ(Privacy::StatusOf(Privacy::Templates::Analytics),
                  seed % 2 ? Privacy::ConsentStatus::Granted : Privacy::ConsentStatus::Denied);
    }
}

}  // namespace
}  // namespace Veltrane
