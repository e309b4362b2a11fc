#include "sdk/vendors/SimulatedPlugins.h"

#include "platform/core/MainThread.h"
#include "platform/device/Device.h"
#include "platform/resources/Resources.h"
#include "platform/scene/World.h"
#include "sdk/ads/mediation/UserJourneyService.h"
#include "sdk/core/Core.h"
#include "sdk/json/Json.h"
#include "sdk/services/analytics/AndroidFirebase.h"
#include "sdk/services/consent/AdvertisingIdService.h"
#include "sdk/services/consent/UsercentricsConsentView.h"
#include "sdk/services/messages/AndroidFirebaseCrashlyticsService.h"
#include "sdk/services/messages/AndroidFirebaseInAppMessagingService.h"
#include "sdk/services/messages/AndroidFirebaseMessagingService.h"
#include "sdk/services/permissions/AndroidNativePermissionsService.h"
#include "sdk/services/remote/AndroidFirebaseRemoteConfig.h"

namespace Veltrane {

namespace {

JavaRef ListenerIn(const JavaArguments& arguments) { return std::get<JavaRef>(arguments.at(0)); }

/// Creates the Java object that the plug-in returns after fetching remote values. It lists all values of the
/// JSON text as changed.
JavaRef ValuesIn(const std::string& json) {
    auto values = Serialization::Json::GetPropertyTreeFromJson(json);
    std::vector<JavaValue> entries;
    for (auto [key, value] : values->Properties()) {
        entries.push_back(std::make_shared<JavaProxy>(
            "Entry", JavaProxy::Methods(),
            JavaProxy::Fields{{"key", key}, {"value", value->Value().value_or("")}}));
    }
    auto list = JavaProxy::ListOf(std::move(entries));
    return std::make_shared<JavaProxy>(
        "FetchData",
        JavaProxy::Methods{{"getChangedEntries", [list](auto&) -> JavaValue { return list; }},
                           {"getRemovedEntries", [](auto&) { return JavaValue(); }}},
        JavaProxy::Fields{{"fetched", true}});
}

}  // namespace

SimulatedPlugins::SimulatedPlugins(VendorBehaviour behaviour) : behaviour(behaviour) {
    if (behaviour != VendorBehaviour::Failing) AddPlugins();  // otherwise, all plug-ins are missing
}

void SimulatedPlugins::AddPlugins() {
    using Journey = Advertisements::Mediation::AndroidMediationUserJourneyService;
    AddConsent();
    AddAdvertisingId();
    AddAnalytics();
    AddRemoteValues();
    AddMessages();
    // `pages` copies both values, so a later change to them here wouldn't reach it. The methods
    // added above read the members at each call.
    pages.AddTo(*this, behaviour, hasPlayer);
    AddClass(Native::Permissions::AndroidNativePermissionsService::RequesterClass);
    // The advertisement services call these classes, but need no results. So they have no methods here.
    for (auto name : {Journey::CompanionClass, Journey::ConfigurationClass, "com.facebook.ads.AdSettings",
                      "java.lang.String", "java.lang.reflect.Array"}) {
        AddClass(name);
    }
}

void SimulatedPlugins::Later(std::function<void()> call) {
    constexpr float Seconds = 1, SecondsWhenSlow = 30;
    // Comes before the check for Silent and the delay, so without a player the call is made at
    // once, whatever the behaviour is.
    if (!hasPlayer) return call();
    if (behaviour == VendorBehaviour::Silent) return;
    MainThread::Current().PostAfter(behaviour == VendorBehaviour::Slow ? SecondsWhenSlow : Seconds,
                                    [call = std::move(call), alive = std::weak_ptr(lifetime)] {
                                        if (!alive.expired()) call();
                                    });
}

void SimulatedPlugins::Answer(JavaRef listener, const char* method, JavaArguments arguments) {
    // Keeps copies, because the method that asked may have returned before the listener is called.
    // `method` stays a pointer, so pass a string literal.
    auto answer = [listener = std::move(listener), method, arguments = std::move(arguments)] {
        listener->Call(method, arguments);
    };
    if (!hasPlayer) return answer();
    MainThread::Current().RunInBackground(answer);
}

/// Calls `open`, which opens a page, when the SDK has started, because the page needs its translations. If
/// the SDK restarts before that, `open` is never called: the SDK repeats its requests.
void SimulatedPlugins::OpenWhenStarted(std::function<void()> open) {
    restart = Core::WillDeinitialize.Add([this] {
        // A request compares this number with the one it saw when it was made: if it saw 0 and
        // finds 1 after the delay, it gives up. Pages that already wait in `early` are removed
        // below.
        ++restarts;
        early.clear();
        consent.ForgetRequests();
    });
    Later([this, open = std::move(open), before = restarts] {
        if (restarts != before) return;
        if (Core::IsInitialized()) return open();
        early.push_back(open);
        started = Core::InitializationSucceeded.Add([this] {
            // `early` is emptied before the loop, so a page is opened once, and a request that is
            // added meanwhile doesn't change the list that is being read.
            for (auto& openNow : std::exchange(early, {})) openNow();
        });
    });
}

void SimulatedPlugins::AddConsent() {
    using Privacy::UsercentricsConsentView;
    auto answerTo = [this](JavaRef listener) {
        // Binds the answer to the listener of one call, so the consent pages just pass on JSON and
        // two requests don't mix up their listeners.
        return [this, listener](const std::string& json) { Answer(listener, "ResponseReceived", {json}); };
    };
    JavaProxy::Methods methods;
    methods["showFirstLayerIfNeeded"] = [=, this](const JavaArguments& arguments) -> JavaValue {
        auto answered = answerTo(ListenerIn(arguments));
        if (!hasPlayer) {
            answered(ConsentPages::AnswerForAll(true));
        } else {
            auto isForced = std::get<bool>(arguments.at(3));
            OpenWhenStarted([this, isForced, answered] { consent.Ask(isForced, answered); });
        }
        return {};
    };
    methods["showSecondLayer"] = [=, this](const JavaArguments& arguments) -> JavaValue {
        auto answered = answerTo(ListenerIn(arguments));
        if (!hasPlayer) {
            answered(ConsentPages::AnswerForAll(true));
        } else if (behaviour != VendorBehaviour::Silent) {
            // Silent is checked here because this page opens without Later(), which drops the
            // request for the first layer.
            consent.ShowDetails(answered);
        }
        return {};
    };
    AddClass(UsercentricsConsentView::JavaProxyClassName, std::move(methods));
}

void SimulatedPlugins::AddAdvertisingId() {
    using AdvertisingId::AndroidAdvertisingIdService;
    auto fetch = [this](const JavaArguments& arguments) -> JavaValue {
        Later([this, listener = ListenerIn(arguments)] {
            Answer(listener, "AdvertisingIdInfoReceived", {false, Device::Current().facts.deviceId, {}});
        });
        return {};
    };
    AddClass(AndroidAdvertisingIdService::NativeClassName, {{"fetchAdvertisingIdInfo", fetch}});
}

void SimulatedPlugins::AddAnalytics() {
    using Firebase::AndroidFirebase;
    // A box that both methods share: one puts the listener in, and the other reads it when the
    // answer is due, so the listener that was set last gets it. One must be set by then.
    auto listener = std::make_shared<JavaRef>();
    auto listen = [listener](const JavaArguments& arguments) -> JavaValue {
        *listener = ListenerIn(arguments);
        return {};
    };
    auto tellId = [this, listener](auto&) -> JavaValue {
        Later([this, listener] { Answer(*listener, "AppInstanceIdReceived", {"simulated"}); });
        return {};
    };
    AddClass(AndroidFirebase::FirebaseAnalyticsJavaClass,
             {{"setHostProxyListener", listen}, {"getAppInstanceId", tellId}});
    AddClass("android.os.Bundle");
}

void SimulatedPlugins::AddRemoteValues() {
    using Firebase::AndroidFirebaseRemoteConfig;
    // Shared by three methods, like the box in AddAnalytics(). Each request has its own timer, so
    // `fetch` doesn't wait for "InitializeSucceeded".
    auto listener = std::make_shared<JavaRef>();
    auto listen = [listener](const JavaArguments& arguments) -> JavaValue {
        *listener = ListenerIn(arguments);
        return {};
    };
    auto initialize = [this, listener](auto&) -> JavaValue {
        Later([this, listener] { Answer(*listener, "InitializeSucceeded"); });
        return {};
    };
    auto fetch = [this, listener](auto&) -> JavaValue {
        Later([this, listener] {
            // The sample file counts only with a player. Without a player or without the file, the
            // text with the single key CORE_CONFIG_DIFF is used, so the fetch still succeeds.
            auto samples = Resources::Current().LoadText("Vendors/remote-values");
            Answer(*listener, "FetchSucceeded",
                   {ValuesIn(hasPlayer && samples ? *samples : R"({"CORE_CONFIG_DIFF":""})")});
        });
        return {};
    };
    AddClass(AndroidFirebaseRemoteConfig::FirebaseRemoteConfigJavaClass,
             {{"setHostProxyListener", listen}, {"initialize", initialize}, {"fetch", fetch}});
}

void SimulatedPlugins::AddMessages() {
    using Push = Firebase::AndroidFirebaseMessagingService;
    using InApp = Firebase::AndroidFirebaseInAppMessagingService;
    constexpr auto Receiver = "PushMessages";
    auto fetchToken = [this](auto&) -> JavaValue {
        Later([] {
            // The token goes to a component in the scene instead of a Java listener. The object is
            // looked up after the delay, so it may be created after the request. If it is missing
            // then, the token is dropped.
            auto receiver = World::Current().FindByName(Receiver);
            auto component =
                receiver ? receiver->Find<Firebase::AndroidFirebaseMessagingComponent>() : nullptr;
            if (component) component->CallByName("OnTokenFetchSucceeded", Value("simulated"));
        });
        return {};
    };
    // The class offers as a field the name that fetchToken searches for. Both come from one
    // constant, so they can't differ.
    AddClass(Push::JavaClassName, {{"fetchToken", fetchToken}}, {{Push::ReceiverNameField, Receiver}});
    AddClass(InApp::JavaClassName);
    AddClass(Firebase::AndroidFirebaseCrashlyticsService::FirebaseCrashlyticsJavaClass);
}

}  // namespace Veltrane
